#pragma once
// Which entities are in which containers of a world, one bit each. With it a change asks only those containers that it
// can concern, out of the hundreds that a game has.

#include <array>
#include <span>
#include <vector>

#include "ecs/ComponentType.h"

namespace Norvec {

class EntityContainer;

// The containers that some news may bring an entity into, or out of. Each kind of news concerns few of them, so only
// words with any are kept, in order.
class ConcernedContainers {
 public:
  struct Word {  // 64 containers
    int index;
    uint64_t entry = 0, exit = 0;
  };

  void Add(int container, uint64_t Word::*way);
  void Remove(int container);
  std::span<const Word> Words() const { return _words; }

 private:
  std::vector<Word> _words;
};

class Memberships {
 public:
  // A quick test of 64 component types: an entity passes if, of the types in `mask`, it has exactly those in `wanted`.
  // Most entities don't belong into a container, and each one that passes costs a look at the container, which lies
  // elsewhere in memory. Four gates are enough for nearly every query; those that turn away most come first.
  struct Gate {
    int word = 0;
    uint64_t mask = 0, wanted = 0;
  };
  using Gates = std::array<Gate, 4>;

  // Returns the container's number.
  int Add(EntityContainer& container, const Gates& gates);
  void Remove(int container);
  int Count() const { return static_cast<int>(_containers.size()); }
  // Null when it has gone.
  EntityContainer* Find(int container) const { return _containers[container].container; }
  bool LetsPass(int container, const ComponentEnum& components) const {
    for (const Gate& gate : _containers[container].gates)
      if ((components.Words()[gate.word] & gate.mask) != gate.wanted) return false;
    return true;
  }

  void MakeRoom(int entityId);
  bool Has(int container, int entityId) const { return WordOf(entityId, container / 64) >> (container % 64) & 1; }
  void Put(int container, int entityId, bool isIn) {
    uint64_t& word = _members[entityId * _width + container / 64];
    const uint64_t bit = uint64_t{1} << (container % 64);
    word = isIn ? word | bit : word & ~bit;
  }
  // The entity's membership in 64 containers.
  uint64_t WordOf(int entityId, size_t index) const { return _members[entityId * _width + index]; }

 private:
  struct Entry {
    EntityContainer* container;
    Gates gates;
  };

  void Widen();

  std::vector<Entry> _containers;
  std::vector<uint64_t> _members;  // by entity, then by container
  size_t _width = 1;               // words an entity
};

}  // namespace Norvec
