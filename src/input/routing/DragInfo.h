#pragma once
// A drag of one kind of thing with the pointer: it begins when the pointer has moved far enough, and ends on a place
// that takes such things, or nowhere.

#include "data/Input.h"
#include "data/Messages.h"
#include "input/routing/Pointer.h"
#include "worlds/WorldManager.h"

namespace InputRouting {

// Takes what is dropped on it, or refuses.
template <class T>
class IDropTarget : public virtual IDropHandler {
 public:
  virtual bool Drop(T& dragged) = 0;
};

template <class T>
class DragInfo final : public IDragInfo {
 public:
  // The distance in interface pixels, since a finger slips further on a fine screen.
  DragInfo(T& dragged, float minDistance) : _dragged(&dragged), _minDistance(minDistance) {}

  void Init(InputState& state) override {
    _start = state.viewportMousePos;
    _visualizer = nullptr;
    _stage = Stage::Waiting;
  }

  bool HasStarted(InputState& state) override {
    if (_stage != Stage::Waiting || !_dragged) return _stage == Stage::Dragging;
    const auto& window = Managers::WorldManager::Get<Data::Components::Window>(Global::Worlds::INPUT);
    const glm::vec2 way = (state.viewportMousePos - _start) * glm::vec2(window.pixelWidth, window.pixelHeight);
    if (glm::length(way) < _minDistance) return false;
    _stage = Stage::Dragging;
    _visualizer = _dragged->Begin();
    return true;
  }

  void Drag(InputState& state) override {
    if (_stage == Stage::Dragging && _visualizer) _visualizer->Drag(state);
  }

  // What it is dropped on may end the drag by itself.
  bool Drop(IDropHandler& target, InputState&) override {
    auto* taker = dynamic_cast<IDropTarget<T>*>(&target);
    if (_stage != Stage::Dragging || !_dragged || !taker || !taker->Drop(*_dragged)) return false;
    if (Finish() && _dragged) _dragged->End();
    if (Norvec::World* game = Managers::WorldManager::GetWorld(Global::Worlds::GAME))
      game->Publish(Data::Messages::ItemMovedMessage{});
    return true;
  }

  void Interrupt() override {
    if (!Finish()) return;
    if (_dragged) _dragged->Interrupt();
    OnInterrupt();
  }

 private:
  enum class Stage { Waiting, Dragging, Over };

  // True when something was being dragged.
  bool Finish() {
    const bool wasDragging = std::exchange(_stage, Stage::Over) == Stage::Dragging;
    if (wasDragging && _visualizer) _visualizer->Stop();
    return wasDragging;
  }

  Engine::Ref<T> _dragged;
  float _minDistance;
  glm::vec2 _start{0};
  Stage _stage = Stage::Over;
  Engine::Ref<IDragVisualizer> _visualizer;
};

}  // namespace InputRouting
