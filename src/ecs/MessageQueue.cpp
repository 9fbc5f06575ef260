#include "ecs/MessageQueue.h"

namespace Norvec {

void MessageQueue::Publish(World& world) {
  const std::scoped_lock guard(_lock);
  try {
    while (_next < _order.size()) _order[_next++]->PublishNext(world);
  } catch (...) {
    Settle();
    throw;
  }
  Settle();
}

void MessageQueue::Settle() {
  _order.erase(_order.begin(), _order.begin() + _next);
  _next = 0;
  for (const auto& buffer : _buffers)
    if (buffer) buffer->Settle();
}

}  // namespace Norvec
