#pragma once
// Sizes and places that follow from contents. Groups put their children in rows, columns, lines and grids; a fitter
// sizes an object by what it holds. What changed is laid out once a frame, before drawing, together with whatever
// depends on it and nothing else; `Layout::rebuild` does it at once.
//
//   "ColumnLayout": { "padding": [4, 4, 4, 4], "spacing": 2, "widths": "Filled", "heights": "Preferred" }
//
// Children stand in the order of their objects. Inactive ones are left out, and those whose element says so.

#include "engine/canvas/Rect.h"

namespace Engine {

// Implemented by components whose contents have a size: texts, images, groups. Heights may depend on the width there
// is.
class IExtended {
 public:
  virtual ~IExtended() = default;
  virtual Extent GetExtent(int axis) const = 0;
};

// Says what its object needs in place of the object's contents. -1: as the contents say.
class LayoutElement : public Component {
 public:
  bool IsIgnored() const { return ignoreLayout; }
  glm::vec2 GetLeast() const { return {minWidth, minHeight}; }
  glm::vec2 GetPreferred() const { return {preferredWidth, preferredHeight}; }
  void SetIgnored(bool ignored) { Set(ignoreLayout, ignored); }
  void SetMinWidth(float width) { Set(minWidth, width); }
  void SetMinHeight(float height) { Set(minHeight, height); }
  void SetPreferredWidth(float width) { Set(preferredWidth, width); }
  void SetPreferredHeight(float height) { Set(preferredHeight, height); }

  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class T>
  void Set(T& field, T value) {
    if (std::exchange(field, value) != value) Tell();
  }
  void Tell();

  bool ignoreLayout = false;  // the group around it leaves it alone
  float minWidth = -1, minHeight = -1;
  float preferredWidth = -1, preferredHeight = -1;
  EDITOR(LayoutElement, Component, ignoreLayout, minWidth, minHeight, preferredWidth, preferredHeight)
};

// Anything that arranges the children of its object.
class LayoutGroup : public Component, public IExtended {
 public:
  // Left, bottom, right, top: what stays free around the children.
  glm::vec4 GetPadding() const { return padding; }

  // The steps of a layout, in order: both for the width, then both for the height. The layout takes them by itself.
  virtual void Measure(int axis) = 0;
  virtual void Arrange(int axis) = 0;
  Extent GetExtent(int axis) const override { return _extents[static_cast<size_t>(axis)]; }

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  std::vector<Rect*> GetItems() const;
  float PaddingAlong(int axis) const { return axis == 0 ? padding.x + padding.z : padding.y + padding.w; }
  // Where the contents begin, counted from the left or from the top, if they need that much.
  float GetStart(int axis, float length) const;
  void Tell();

  glm::vec4 padding{0};
  Anchor alignment = Anchor::UpperLeft;  // of the contents, where they leave room
  std::array<Extent, 2> _extents;

  EDITOR(LayoutGroup, Component, padding, alignment)
};

// What a row or column does with the sizes of its children: leaves them, gives them what they need, shares all the room
// there is, or gives to all what the largest needs.
ENUM(ChildSizes, Kept, Preferred, Filled, Equal)

class LinearLayout : public LayoutGroup {
 public:
  virtual bool IsRow() const = 0;
  float GetSpacing() const { return spacing; }
  void SetSpacing(float value);
  void SetSizes(int axis, ChildSizes mode);

  void Measure(int axis) override;
  void Arrange(int axis) override;

 private:
  struct Item {
    Rect* rect;
    Extent extent;
  };
  ChildSizes ModeAlong(int axis) const { return axis == 0 ? widths : heights; }
  std::vector<Item> MeasureItems(int axis) const;

  float spacing = 0;
  bool overlaps = false;  // where there isn't room for all, they move together, and each lies on the one before it
  ChildSizes widths = ChildSizes::Kept;
  ChildSizes heights = ChildSizes::Kept;
  EDITOR(LinearLayout, LayoutGroup, spacing, overlaps, widths, heights)
};

class RowLayout final : public LinearLayout {
 public:
  bool IsRow() const override { return true; }
  EDITOR(RowLayout, LinearLayout)
};

class ColumnLayout final : public LinearLayout {
 public:
  bool IsRow() const override { return false; }
  EDITOR(ColumnLayout, LinearLayout)
};

// Leaves its children where they hang, and is as large as they need: a button around its label.
class FrameLayout final : public LayoutGroup {
 public:
  void Measure(int axis) override;
  void Arrange(int) override {}
  EDITOR(FrameLayout, LayoutGroup)
};

// In lines from the top, as many children in each as there is room for, and all as large as they need. It needs no more
// width than its widest child.
class FlowLayout final : public LayoutGroup {
 public:
  void Measure(int axis) override;
  void Arrange(int axis) override;

 private:
  using Line = std::vector<Rect*>;
  std::vector<Line> GetLines() const;

  glm::vec2 spacing{0};
  EDITOR(FlowLayout, LayoutGroup, spacing)
};

// Which line fills first: rows, or columns.
ENUM(GridAxis, Horizontal, Vertical)
ENUM(GridConstraint, Flexible, FixedColumns, FixedRows)

class GridLayout final : public LayoutGroup {
 public:
  glm::vec2 GetCellSize() const { return cellSize; }
  glm::vec2 GetSpacing() const { return spacing; }
  GridConstraint GetConstraint() const { return constraint; }
  int GetConstraintCount() const { return constraintCount; }
  void SetConstraint(GridConstraint value, int count);

  void Measure(int axis) override;
  void Arrange(int axis) override;

 private:
  // Columns and rows that n children take in the room there is.
  glm::ivec2 GetCells(int n) const;
  int FitAlong(int axis) const;
  float LengthOf(int cells, int axis) const {
    return cells > 0 ? static_cast<float>(cells) * (cellSize[axis] + spacing[axis]) - spacing[axis] : 0;
  }

  glm::vec2 cellSize{100};
  glm::vec2 spacing{0};
  GridAxis startAxis = GridAxis::Horizontal;
  GridConstraint constraint = GridConstraint::Flexible;
  int constraintCount = 0;
  EDITOR(GridLayout, LayoutGroup, cellSize, spacing, startAxis, constraint, constraintCount)
};

ENUM(Fit, Kept, Least, Preferred)

// Sizes its object by its contents.
class SizeFitter final : public Component {
 public:
  Fit GetFit(int axis) const { return axis == 0 ? width : height; }

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Fit width = Fit::Kept;
  Fit height = Fit::Kept;
  EDITOR(SizeFitter, Component, width, height)
};

namespace Layout {

// Lays out now whatever waits for it, for all or with everything below one object anew.
void settle();
void rebuild(const SceneObject& object);
// Raised once a frame when everything has been laid out. What listeners change is still laid out in the same frame.
extern Event<> Settled;
void stepFrame();

// What an object needs, by its contents and its element.
Extent extentOf(Rect& rect, int axis);

// For those who make up an object's contents: something about its size has changed.
void onChanged(const SceneObject& object);
void onChildChanged(const Rect& child);
void onResized(Rect& rect, glm::bvec2 axes);  // raises the rectangle's event

}  // namespace Layout
}  // namespace Engine
