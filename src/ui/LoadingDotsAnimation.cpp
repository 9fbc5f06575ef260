#include "ui/LoadingDotsAnimation.h"

#include "engine/scene/Needs.h"

namespace UI {

static const Engine::Needs::Of<LoadingDotsAnimation> needsOfLoadingDotsAnimation([](const Engine::Needs& needs) {
  needs.Beside<Engine::Text>();
});

void LoadingDotsAnimation::OnEnable() {
  _handle.Restart(
      this, [this] { return Run(); }, Engine::Segment::RealTime);
}

Engine::Routine LoadingDotsAnimation::Run() {
  for (int count = 0;; count = count < _maxCount ? count + 1 : 0) {
    GetComponent<Engine::Text>().SetText(std::string(static_cast<size_t>(count), '.'));
    co_await Engine::Wait::seconds(_moveTime);
  }
}

}  // namespace UI
