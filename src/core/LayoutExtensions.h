#pragma once
// Questions about what a layout has made of an object's children, for whoever moves through the interface by keys.

#include <optional>
#include <vector>

#include "engine/canvas/Layout.h"

namespace Core {

using SceneObjects = std::vector<Engine::SceneObject*>;

// In order; those whose own flag is on, whatever stands above them.
SceneObjects GetActiveChildren(const Engine::SceneObject& object);

// Activates the objects of the first components and deactivates all others.
template <class Components>
void EnableSceneObjects(const Components& components, int count) {
  for (const auto& component : components) component->GetObject().SetActive(count-- > 0);
}

namespace LayoutExtensions {

// Whether a layout around the object arranges it.
bool LayoutElementPredicate(const Engine::SceneObject& object);

// A grid with fixed columns or rows; none for any other layout.
const Engine::GridLayout* FindGrid(const Engine::SceneObject& object);

// Cells of such a grid, which fills one column after the other. Negative numbers count from its end.
struct GridCell {
  int row, column;
  bool operator==(const GridCell&) const = default;
};
Engine::SceneObject* TryGetItem(const Engine::GridLayout& grid, GridCell cell);
std::optional<GridCell> TryCalculatePosition(const Engine::GridLayout& grid, const Engine::SceneObject& item);

// The width that the object's children ask for, one beside the other.
float CalculatePreferredWidth(const Engine::SceneObject& object);

}  // namespace LayoutExtensions
}  // namespace Core
