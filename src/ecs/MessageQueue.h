#pragma once
// Messages posted while entities are walked, or from worker threads, and published later in the order of posting.
// Posting is safe from any thread; while a queue is published, other threads that post wait for it to end.

#include <memory>
#include <mutex>
#include <vector>

#include "ecs/World.h"

namespace Norvec {

class MessageQueue {
 public:
  template <class M>
  void PostponePublish(const M& message) {
    const std::scoped_lock guard(_lock);
    const auto index = static_cast<size_t>(Detail::messageType<M>());
    if (index >= _buffers.size()) _buffers.resize(index + 1);
    if (!_buffers[index]) _buffers[index] = std::make_unique<Buffer<M>>();
    auto& buffer = static_cast<Buffer<M>&>(*_buffers[index]);
    if (buffer.published > 0) throw Engine::InvalidOperationError("Can't enqueue new elements through publishing");
    buffer.messages.push_back(message);
    _order.push_back(&buffer);
  }

  // Publishes everything posted, also what handlers post meanwhile (of a type that is not being published). When a
  // handler fails its error passes on, and the next call goes on with the message behind.
  void Publish(World& world);
  bool IsEmpty() const { return _order.empty(); }

 private:
  struct IBuffer {
    virtual ~IBuffer() = default;
    virtual void PublishNext(World& world) = 0;
    virtual void Settle() = 0;  // forgets what was published
  };
  template <class M>
  struct Buffer final : IBuffer {
    void PublishNext(World& world) override {
      const M message = messages[published++];
      world.Publish(message);
    }
    void Settle() override {
      messages.erase(messages.begin(), messages.begin() + published);
      published = 0;
    }
    std::vector<M> messages;
    int published = 0;
  };

  static inline std::recursive_mutex _lock;  // one for all queues

  std::vector<std::unique_ptr<IBuffer>> _buffers;  // by message type
  std::vector<IBuffer*> _order;                    // one entry a message
  size_t _next = 0;                                // in _order: the first message that was not published yet

  void Settle();
};

}  // namespace Norvec
