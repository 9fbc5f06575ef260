/*
 * Treats the arranged children of a grid as one flat list and converts between list index and
 * cell. Both directions take their list from itemsOf and their line length from linesOf, so they
 * must keep counting the same children to stay inverse to each other. FindGrid picks out the grids
 * that itemsOf accepts without throwing. The width sum needs no grid and walks the children by
 * itself.
 */
#include "core/LayoutExtensions.h"

#include "core/TextUtils.h"
#include "engine/Log.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"

namespace Core {

using namespace Engine;

namespace {

SceneObjects itemsOf(const GridLayout& grid) {
  if (grid.GetConstraint() == GridConstraint::Flexible) throw NotImplementedError("A flexible grid has no fixed cells");
  SceneObjects items = GetActiveChildren(grid.GetObject());
  std::erase_if(items, [](const SceneObject* item) { return !LayoutExtensions::LayoutElementPredicate(*item); });
  return items;
}

// Rounds up: 5 items in lines of 2 give (5 + 1) / 2 = 3. The 0 for a length that isn't positive
// lets callers stop before they divide by the result.
int linesOf(int items, int length) { return length > 0 ? (items + length - 1) / length : 0; }

}  // namespace

SceneObjects GetActiveChildren(const SceneObject& object) {
  SceneObjects active;
  std::ranges::copy_if(object.GetChildren(), std::back_inserter(active), &SceneObject::IsActive);
  return active;
}

// An object without a LayoutElement counts as arranged.
bool LayoutExtensions::LayoutElementPredicate(const SceneObject& object) {
  const auto* element = object.TryGetComponent<LayoutElement>();
  return !element || !element->IsIgnored();
}

const GridLayout* LayoutExtensions::FindGrid(const SceneObject& object) {
  const auto* grid = object.TryGetComponent<GridLayout>();
  return grid && grid->GetConstraint() != GridConstraint::Flexible ? grid : nullptr;
}

SceneObject* LayoutExtensions::TryGetItem(const GridLayout& grid, GridCell cell) {
  const SceneObjects items = itemsOf(grid);
  const int count = static_cast<int>(items.size());
  // The block from the first cell to this one must fit into the items. A coordinate of -1 makes
  // the product 0, so it passes and is resolved below.
  if (count < (cell.row + 1) * (cell.column + 1)) return nullptr;

  const int fixed = grid.GetConstraintCount();
  const int others = linesOf(count, fixed);
  const bool hasFixedColumns = grid.GetConstraint() == GridConstraint::FixedColumns;
  if (others == 0 || (hasFixedColumns ? cell.column : cell.row) >= fixed) return nullptr;
  const int rows = hasFixedColumns ? others : fixed, columns = hasFixedColumns ? fixed : others;
  // With 5 items in 2 fixed columns there are 3 rows, so row -1 becomes 2. What is still negative
  // after this lies before the grid and throws.
  if (cell.row < 0) cell.row += rows;
  if (cell.column < 0) cell.column += columns;
  if (cell.row < 0 || cell.column < 0)
    throw ArgumentError(fmt::format("Invalid cell coordinates ({}; {}) when grid size is ({}; {})", cell.row,
                                    cell.column, fixed, others));
  // With fixed columns the items run down each column, with fixed rows along each row. Row 2,
  // column 1 of those 5 items gives 2 + 3 * 1 = 5; the limit below turns that empty cell into the
  // last item, 4.
  const int index = hasFixedColumns ? cell.row + rows * cell.column : cell.column + columns * cell.row;
  return items[static_cast<size_t>(std::min(index, count - 1))];
}

std::optional<LayoutExtensions::GridCell> LayoutExtensions::TryCalculatePosition(const GridLayout& grid,
                                                                                 const SceneObject& item) {
  const SceneObjects items = itemsOf(grid);
  const auto found = std::ranges::find(items, &item);
  const int length = linesOf(static_cast<int>(items.size()), grid.GetConstraintCount());
  if (found == items.end() || length == 0) return std::nullopt;
  const int index = static_cast<int>(found - items.begin());
  // Undoes the index of TryGetItem: item 4 of 5 in 2 fixed columns has line length 3, so row 4 % 3
  // = 1 and column 4 / 3 = 1.
  if (grid.GetConstraint() == GridConstraint::FixedColumns) return GridCell{index % length, index / length};
  return GridCell{index / length, index % length};
}

float LayoutExtensions::CalculatePreferredWidth(const SceneObject& object) {
  const auto* row = object.TryGetComponent<RowLayout>();
  float width = 0;
  for (const SceneObject* child : object.GetChildren()) {
    if (!LayoutElementPredicate(*child)) continue;
    if (row && child != object.GetChildren().front()) width += row->GetSpacing();
    const auto* element = child->TryGetComponent<LayoutElement>();
    // A least width above the preferred one wins; 0 means that the element names no width, and the
    // content is measured instead.
    const float wanted = element ? std::max(element->GetPreferred().x, element->GetLeast().x) : 0;
    if (wanted > 0) {
      width += wanted;
    } else if (const auto* image = child->TryGetComponent<Image>()) {
      // Extents are half sizes, hence the doubling. An image without a sprite adds nothing, and a
      // text beside it isn't measured.
      width += image->GetSprite() ? 2 * image->GetSprite()->GetExtents().x : 0;
    } else if (const auto* text = child->TryGetComponent<Text>();
               text && !TextUtils::GetTextBounds(*text, -4, 0, true).empty()) {
      width += 2 * TextUtils::GetTextBounds(*text, -4, 0, true).front().extents.x;
    } else {
      // A text without bounds ends here too; the child adds nothing and the sum goes on.
      Log::write(LogLevel::Error,
                 fmt::format("Not implemented logic for calculations on scene object[{}]", child->name), child->name);
    }
  }
  return width;
}

}  // namespace Core
