#pragma once
// A small set that copies of a component share: whoever holds one sees what the others add. `Clone()` makes an
// independent one. Sets come from a pool and go back to it with their last holder. Members are kept in order.

#include <algorithm>
#include <memory>
#include <mutex>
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

  // Of all threads: a save is read on one of them, and its sets are given back on another.
  struct Pool {
    std::mutex lock;
    std::vector<std::unique_ptr<Block>> free;
  };
  static Pool& pool() {
    static Pool& all = *new Pool;  // the last sets may go after the end of main
    return all;
  }

  static Block* Take() {
    Pool& all = pool();
    const std::scoped_lock guard(all.lock);
    if (all.free.empty()) {
      auto* block = new Block;
      block->members.reserve(8);  // few grow larger
      return block;
    }
    Block* block = all.free.back().release();
    all.free.pop_back();
    block->holders = 1;
    return block;
  }
  Block& Need() {
    if (!_block) _block = Take();
    return *_block;
  }
  void Release() {
    Block* block = std::exchange(_block, nullptr);
    if (!block || --block->holders > 0) return;
    block->members.clear();
    const std::scoped_lock guard(pool().lock);
    pool().free.emplace_back(block);
  }

  Block* _block = nullptr;
};

}  // namespace Core
