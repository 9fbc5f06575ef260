#include "data/Interactions.h"

namespace Data::Components::Interactions {
namespace {

std::mutex lock;  // a save is read on another thread
int lastId = 0;

}  // namespace

Interaction Interaction::Next() {
  const std::scoped_lock guard(lock);
  lastId = lastId == INT_MAX ? 1 : lastId + 1;
  return {lastId};
}

void Interaction::ContinueAfter(int id) {
  const std::scoped_lock guard(lock);
  lastId = std::max(lastId, id);
}

}  // namespace Data::Components::Interactions
