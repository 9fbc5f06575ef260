#pragma once
// A canvas lays a screen of the interface over the world's picture. Its rectangle covers the screen, in units of its
// scale factor; in the world one unit is one pixel, counted from the screen's lower left. What stands below it is drawn
// in the order of the objects, parents first, and hit in the opposite order. Canvases with a higher `order` lie above.
//
//   { "name": "menu", "Canvas": { "order": 10 }, "CanvasScaler": {}, "CanvasRaycaster": {}, "children": […] }

#include <span>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Rect.h"

namespace Engine {

class CanvasGroup;
class RectMask;

// Switched off, it shows and hits nothing, while its objects live on. One inside of another only switches its part.
class Canvas final : public Component {
 public:
  int GetOrder() const { return order; }
  void SetOrder(int value);
  float GetScaleFactor() const { return _scaleFactor; }  // screen pixels a unit
  void SetScaleFactor(float factor);                     // only above 0
  bool IsRoot() const;

  // The outermost canvas around an object, switched off or not.
  static Canvas* RootOf(const SceneObject& object);
  // The enabled outermost ones, the lowest first.
  static std::span<Canvas* const> GetEnabled();
  static void drawAll(Painter& painter);

  // The uppermost one that can be hit at a point of the screen.
  static Graphic* findGraphic(glm::vec2 point);
  // Where an object stands in the drawing order of all canvases: of two, the larger lies above. Those on no canvas lie
  // below all others.
  static uint64_t orderOf(const SceneObject& object);

  // Something below a canvas appeared, went, or changed its place in the order.
  static void onChanged(const SceneObject& object);

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;

 private:
  struct Item {
    Graphic* graphic;
    const Rect* rect;
    int mask, group;  // -1: none
    bool isHit;
  };
  struct Mask {
    RectMask* mask;
    int outer;
    glm::vec4 area;  // left, bottom, right, top on the screen
  };
  struct Group {
    CanvasGroup* group;
    int outer;
    float alpha;
  };

  void Fit();
  void Draw(Painter& painter);
  void List();
  void List(SceneObject& object, int mask, int group, bool isHit);
  void UpdateMasks();
  void UpdateGroups();
  float AlphaOf(const Item& item) const { return item.group < 0 ? 1 : _groups[static_cast<size_t>(item.group)].alpha; }

  int order = 0;
  float _scaleFactor = 1;

  // What there is to draw, in order; made anew after something changed, so none of it outlives its component.
  std::vector<Item> _items;
  std::vector<Mask> _masks;
  std::vector<Group> _groups;
  uint32_t _objects = 0;
  bool _isListed = false;

  EDITOR(Canvas, Component, order)
};

// Gives its canvas a scale factor: the one that code sets, and until then a whole one with which so many units fit
// across the screen.
class CanvasScaler : public Component {
 public:
  float GetScaleFactor() const { return _scaleFactor; }
  void SetScaleFactor(float factor);  // only above 0

  void OnEnable() override;
  void OnDisable() override { _resized.Dispose(); }

 private:
  void Apply();

  int unitsAcross = 640;
  float _scaleFactor = 1;
  bool _isSet = false;
  Subscription _resized;
  EDITOR(CanvasScaler, Component, unitsAcross)
};

// Lets the pointer hit what stands below it; without an enabled one a canvas is only looked at.
class CanvasRaycaster final : public Component {
 public:
  void OnEnable() override { Canvas::onChanged(GetObject()); }
  void OnDisable() override { Canvas::onChanged(GetObject()); }
  EDITOR(CanvasRaycaster, Component)
};

// Fades all that stands on and below its object. What has faded away is not hit.
class CanvasGroup final : public Component {
 public:
  float alpha = 1;

  void OnEnable() override { Canvas::onChanged(GetObject()); }
  void OnDisable() override { Canvas::onChanged(GetObject()); }
  EDITOR(CanvasGroup, Component, alpha)
};

// Shows and hits what stands below its object only inside of the object's rectangle, less the padding on each side.
class RectMask final : public Component {
 public:
  glm::vec4 padding{0};  // left, bottom, right, top

  void OnEnable() override { Canvas::onChanged(GetObject()); }
  void OnDisable() override { Canvas::onChanged(GetObject()); }
  EDITOR(RectMask, Component, padding)
};

}  // namespace Engine
