#pragma once
// Weighted choice: an element comes up as often as its share of all weights. Elements can be disabled and enabled
// again. A list with a factor is dynamic: once it has been drawn from, it forgets the given weights, and each pick that
// an element is ahead of the others divides its weight by the factor. Runs save such lists with their state.

#include <algorithm>
#include <climits>
#include <cmath>
#include <vector>

#include "core/RND.h"

namespace Core {

template <class T>
struct WeightedThing {
  SAVED(List, 5)
  T element{};
  float weight = 1;  // 0 while disabled
  float csum = 0;    // of the weights up to and including this one
  int32_t pickCount = 0;
  bool disabled = false;
  float originalWeight = 1;
};

template <class T>
struct WeightedList {
  SAVED(Tuple, 2)
  float factor = 0;
  std::vector<WeightedThing<T>> elements;
  int32_t minCount = 0;  // the fewest picks of an enabled element, when last looked at

  static float One(const T&) { return 1; }

  template <class Source, class GetWeight = float (*)(const T&)>
  void Init(const Source& source, GetWeight getWeight = One) {
    elements.clear();
    for (const T& element : source)
      elements.push_back({.element = element, .originalWeight = static_cast<float>(getWeight(element))});
    Weigh([](const WeightedThing<T>& thing) { return thing.originalWeight; });
  }

  int Count() const { return static_cast<int>(elements.size()); }
  float TotalSum() const { return elements.empty() ? 0 : elements.back().csum; }
  bool HasAvailableElements() const { return TotalSum() > 0; }

  // There must be available elements. A dynamic list counts the pick.
  T GetElement(RND& rnd) {
    WeightedThing<T>& thing = elements.at(GetRandomIndex(rnd));
    const T element = thing.element;
    if (factor != 0) {
      ++thing.pickCount;
      AdjustWeights();
    }
    return element;
  }

  // 0 for an empty list.
  size_t GetRandomIndex(RND& rnd) const {
    const float target = rnd.Value() * TotalSum();
    size_t low = 0, high = elements.empty() ? 0 : elements.size() - 1;
    while (low < high) {
      const size_t middle = (low + high) / 2;
      const WeightedThing<T>& thing = elements[middle];
      if (thing.csum < target) {
        low = middle + 1;
      } else if (thing.csum - thing.weight > target && middle > low) {
        high = middle - 1;
      } else {
        low = high = middle;
      }
    }
    // A draw on the very edge may end at an element without weight: its neighbour has the same edge.
    size_t index = low;
    while (index < elements.size() && elements[index].weight == 0) ++index;
    if (index < elements.size()) return index;
    while (low > 0 && elements[low].weight == 0) --low;
    return low;
  }

  void Enable(const T& element) { SetDisabled(element, false); }
  void Disable(const T& element) { SetDisabled(element, true); }
  // An element that comes back doesn't catch up on the picks it missed.
  void SetDisabled(const T& element, bool value) {
    for (WeightedThing<T>& thing : elements) {
      if (!(thing.element == element)) continue;
      if (thing.disabled && !value) thing.pickCount = std::max(thing.pickCount, minCount);
      thing.disabled = value;
    }
    AdjustWeights();
  }

  // Takes effect with the next draw after an adjustment.
  void UpdatePickCount(const T& element, int value) {
    for (WeightedThing<T>& thing : elements)
      if (thing.element == element) thing.pickCount += value;
  }

  void AdjustWeights() {
    if (factor == 0) return Weigh([](const WeightedThing<T>& thing) { return thing.originalWeight; });
    const int32_t fewest = FewestPicks();
    Weigh([&](const WeightedThing<T>& thing) {
      return 1 / std::pow(factor, static_cast<float>(thing.pickCount - fewest));
    });
    if (fewest != INT_MAX) minCount = fewest;
  }

  void AfterReading() {
    const int32_t fewest = FewestPicks();
    minCount = fewest != INT_MAX ? fewest : 0;
  }

 private:
  int32_t FewestPicks() const {
    int32_t fewest = INT_MAX;
    for (const WeightedThing<T>& thing : elements)
      if (!thing.disabled) fewest = std::min(fewest, thing.pickCount);
    return fewest;
  }
  template <class GetWeight>
  void Weigh(GetWeight&& getWeight) {
    float sum = 0;
    for (WeightedThing<T>& thing : elements) {
      thing.weight = thing.disabled ? 0 : getWeight(thing);
      thing.csum = sum += thing.weight;
    }
  }
};

// Draws from a list that may be another one each time; `picks` (element: how often) remembers them. Each pick that an
// element is ahead of the others divides its weight by the factor.
template <class T, class Picks>
T GetElementUsingHistory(const std::vector<T>& list, Picks& picks, float factor, RND& rnd) {
  WeightedList<T> weighted{.factor = factor};
  weighted.Init(list);
  for (WeightedThing<T>& thing : weighted.elements) thing.pickCount = picks[thing.element];
  weighted.AdjustWeights();
  const T picked = weighted.GetElement(rnd);
  ++picks[picked];
  return picked;
}

}  // namespace Core
