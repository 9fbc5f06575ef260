#include "ui/kit/NavigationLinks.h"

#include "engine/Errors.h"

namespace UI {

using Global::NavigationDirection;
using enum Global::NavigationDirection;
using InputRouting::INavigable;

namespace {

void link(NavigationLinks::Items items, NavigationDirection back, NavigationDirection on, bool stitch) {
  for (size_t i = 0; i < items.size(); ++i) {
    const bool isFirst = i == 0, isLast = i + 1 == items.size();
    items[i]->SetNavigable(back, !isFirst ? items[i - 1] : stitch ? items.back() : nullptr);
    items[i]->SetNavigable(on, !isLast ? items[i + 1] : stitch ? items.front() : nullptr);
  }
}

}  // namespace

void NavigationLinks::Clear(Items items) {
  for (INavigable* item : items)
    for (const NavigationDirection direction : {Up, Down, Left, Right}) item->SetNavigable(direction, nullptr);
}

void NavigationLinks::SetupHorizontal(Items items, bool stitch) { link(items, Left, Right, stitch); }
void NavigationLinks::SetupConsequential(Items items, bool stitch) { link(items, Prev, Next, stitch); }

void NavigationLinks::SetupGrid(Items items, Engine::GridConstraint constraint, int constraintCount,
                                Engine::GridAxis startAxis, bool stitch) {
  if (constraint == Engine::GridConstraint::Flexible)
    throw Engine::NotImplementedError("Only grids with fixed rows or columns have neighbours");
  if (items.empty() || constraintCount < 1) return;
  const size_t count = items.size(), fixed = static_cast<size_t>(constraintCount), others = (count + fixed - 1) / fixed;
  const bool isHorizontal = startAxis == Engine::GridAxis::Horizontal;
  const size_t length = isHorizontal == (constraint == Engine::GridConstraint::FixedColumns) ? fixed : others;
  const size_t lines = (count + length - 1) / length;
  const auto [back, on] = isHorizontal ? std::pair(Left, Right) : std::pair(Up, Down);
  const auto [before, after] = isHorizontal ? std::pair(Up, Down) : std::pair(Left, Right);

  Clear(items);
  for (size_t i = 0; i < count; ++i) {
    const size_t place = i % length;
    if (i > 0 && (place > 0 || stitch)) items[i]->SetNavigable(back, items[i - 1]);
    if (i + 1 < count && (place + 1 < length || stitch)) items[i]->SetNavigable(on, items[i + 1]);
    if (i >= length) items[i]->SetNavigable(before, items[i - length]);
    if (i + length < count) {
      items[i]->SetNavigable(after, items[i + length]);
    } else if (i / length + 2 == lines) {
      items[i]->SetNavigable(after, items.back());
    }
  }
}

}  // namespace UI
