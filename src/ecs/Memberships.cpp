#include "ecs/Memberships.h"

namespace Norvec {

void ContainerSet::Put(int container, bool isIn) {
  const auto word = static_cast<size_t>(container / 64);
  if (word >= _words.size()) _words.resize(word + 1);
  const uint64_t bit = uint64_t{1} << (container % 64);
  _words[word] = isIn ? _words[word] | bit : _words[word] & ~bit;
}

int Memberships::Add(EntityContainer& container, const Gate& gate) {
  const auto free = std::ranges::find(_containers, nullptr, &Entry::container);
  const auto number = static_cast<int>(free - _containers.begin());
  if (free == _containers.end()) {
    if (_containers.size() == _width * 64) Widen();
    _containers.push_back({&container, gate});
  } else {
    *free = {&container, gate};
  }
  return number;
}

void Memberships::Remove(int container) {
  _containers[static_cast<size_t>(container)].container = nullptr;
  for (size_t entity = 0; entity * _width < _members.size(); ++entity) Put(container, static_cast<int>(entity), false);
}

void Memberships::MakeRoom(int entityId) {
  const size_t needed = (static_cast<size_t>(entityId) + 1) * _width;
  if (needed > _members.size()) _members.resize(needed);
}

void Memberships::Widen() {
  const std::vector<uint64_t> old = std::move(_members);
  _members.assign(old.size() * 2, 0);
  for (size_t i = 0; i < old.size(); ++i) _members[i / _width * _width * 2 + i % _width] = old[i];
  _width *= 2;
}

}  // namespace Norvec
