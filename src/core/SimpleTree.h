#pragma once
// A value with others below it. Take it for menus in menus, and whatever else has no object of a scene to stand for it.

#include <memory>
#include <vector>

namespace Core {

template <class T>
class SimpleTree {
 public:
  explicit SimpleTree(T value) : Value(std::move(value)) {}

  SimpleTree& Add(T value) {
    children.push_back(std::make_unique<SimpleTree>(std::move(value)));
    children.back()->parent = this;
    return *children.back();
  }
  // The first whose value passes the test, each before those below it; null when none does.
  template <class Test>
  SimpleTree* Find(const Test& test) {
    if (test(Value)) return this;
    for (const auto& child : children)
      if (SimpleTree* found = child->Find(test)) return found;
    return nullptr;
  }

  const T Value;
  SimpleTree* parent = nullptr;
  std::vector<std::unique_ptr<SimpleTree>> children;
};

}  // namespace Core
