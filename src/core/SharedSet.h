#pragma once
// A small set that copies of a component share: whoever holds one sees what the others add. `Clone()` makes an
// independent one. Sets come from a pool and go back to it with their last holder. Members are kept in order.

#include <algorithm>
#include <span>
#include <vector>

#include "engine/ValueType.h"

namespace Core {

template <class T>
class SharedSet {
 public:
  SharedSet() = default;  // none: empty until something is added, then a set of its own
  SharedSet(const SharedSet& other) : _block(other._block) {
    if (_block) ++_block->holders;
  }
  SharedSet(SharedSet&& other) noexcept : _block(std::exchange(other._block, nullptr)) {}
  SharedSet& operator=(SharedSet other) noexcept {
    std::swap(_block, other._block);
    return *this;
  }
  ~SharedSet() { Release(); }

  // An empty set that later copies will share.
  static SharedSet Claim() {
    SharedSet set;
    set.Need();
    return set;
  }
  SharedSet Clone() const {
    if (!_block) return {};
    SharedSet copy = Claim();
    copy._block->members = _block->members;
    return copy;
  }

  bool Add(const T& member) {
    auto& members = Need().members;
    const auto place = std::lower_bound(members.begin(), members.end(), member);
    if (place != members.end() && *place == member) return false;
    members.insert(place, member);
    return true;
  }
  bool Remove(const T& member) {
    if (!Contains(member)) return false;
    auto& members = _block->members;
    members.erase(std::lower_bound(members.begin(), members.end(), member));
    return true;
  }
  bool Contains(const T& member) const {
    return _block && std::binary_search(_block->members.begin(), _block->members.end(), member);
  }
  void Clear() {
    if (_block) _block->members.clear();
  }
  int Count() const { return static_cast<int>(Members().size()); }
  std::span<const T> Members() const { return _block ? std::span<const T>(_block->members) : std::span<const T>(); }
  bool IsNone() const { return !_block; }
  bool IsSameAs(const SharedSet& other) const { return _block == other._block; }

  static void DescribeValue(Engine::ValueType& type) {
    type.kind = Engine::ValueKind::List;
    type.element = &Engine::valueType<T>();
    type.count = [](const void* set) { return static_cast<const SharedSet*>(set)->Members().size(); };
    type.at = [](const void* set, size_t index) -> const void* {
      return &static_cast<const SharedSet*>(set)->Members()[index];
    };
    type.resize = [](void* set, size_t count) -> void* {
      auto& members = static_cast<SharedSet*>(set)->Need().members;
      members.resize(count);
      return members.data();
    };
    type.isNone = [](const void* set) { return static_cast<const SharedSet*>(set)->IsNone(); };
    type.afterReading = [](void* set) {
      auto& members = static_cast<SharedSet*>(set)->Need().members;
      std::sort(members.begin(), members.end());
      members.erase(std::unique(members.begin(), members.end()), members.end());
    };
  }

 private:
  struct Block {
    std::vector<T> members;
    int holders = 1;
  };

  Block& Need() {
    if (!_block) {
      if (_free.empty()) {
        _block = new Block;
      } else {
        _block = _free.back().release();
        _free.pop_back();
        _block->holders = 1;
      }
    }
    return *_block;
  }
  void Release() {
    Block* block = std::exchange(_block, nullptr);
    if (!block || --block->holders > 0) return;
    block->members.clear();
    _free.emplace_back(block);
  }

  static inline thread_local std::vector<std::unique_ptr<Block>> _free;
  Block* _block = nullptr;
};

}  // namespace Core
