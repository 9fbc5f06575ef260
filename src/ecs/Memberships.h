#pragma once
// Which entities are in which containers of a world, one bit each. With it a change asks only those containers that it
// can concern, out of the hundreds that a game has.

#include <vector>

#include "ecs/ComponentType.h"

namespace Norvec {

class EntityContainer;

// A set of containers, by their numbers.
class ContainerSet {
 public:
  void Put(int container, bool isIn);
  size_t WordCount() const { return _words.size(); }
  uint64_t Word(size_t index) const { return index < _words.size() ? _words[index] : 0; }

 private:
  std::vector<uint64_t> _words;
};

class Memberships {
 public:
  // A test of 64 component types that tells most strangers apart: of those in the mask, an entity has just the wanted.
  struct Gate {
    int word = 0;
    uint64_t mask = 0, wanted = 0;
  };

  // Returns the container's number.
  int Add(EntityContainer& container, const Gate& gate);
  void Remove(int container);
  // Null when it has gone.
  EntityContainer* Find(int container) const { return _containers[container].container; }
  bool LetsPass(int container, const ComponentEnum& components) const {
    const Gate& gate = _containers[container].gate;
    return (components.Words()[gate.word] & gate.mask) == gate.wanted;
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
    Gate gate;
  };

  void Widen();

  std::vector<Entry> _containers;
  std::vector<uint64_t> _members;  // by entity, then by container
  size_t _width = 1;               // words an entity
};

}  // namespace Norvec
