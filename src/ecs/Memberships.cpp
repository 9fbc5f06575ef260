#include "ecs/Memberships.h"

namespace Norvec {

void ConcernedContainers::Add(int container, uint64_t Word::*way) {
  const int index = container / 64;
  auto word = std::ranges::lower_bound(_words, index, {}, &Word::index);
  if (word == _words.end() || word->index != index) word = _words.insert(word, {index});
  (*word).*way |= uint64_t{1} << (container % 64);
}

void ConcernedContainers::Remove(int container) {
  const auto word = std::ranges::find(_words, container / 64, &Word::index);
  if (word == _words.end()) return;
  const uint64_t others = ~(uint64_t{1} << (container % 64));
  word->entry &= others;
  word->exit &= others;
}

int Memberships::Add(EntityContainer& container, const Gates& gates) {
  const auto free = std::ranges::find(_containers, nullptr, &Entry::container);
  const auto number = static_cast<int>(free - _containers.begin());
  if (free == _containers.end()) {
    if (_containers.size() == _width * 64) Widen();
    _containers.push_back({&container, gates});
  } else {
    *free = {&container, gates};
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
