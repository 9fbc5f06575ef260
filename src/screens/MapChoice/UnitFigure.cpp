#include "screens/MapChoice/UnitFigure.h"

#include "assets/Looks.h"
#include "core/ImageExtensions.h"
#include "engine/loop/Clock.h"

namespace Screens {

void UnitFigure::Show(const Database::Unit& unit) {
  _idle = DataAccess::clipsOf(unit).TryGetValue("idle");
  Update();
}

void UnitFigure::Update() {
  if (!_idle) return;
  const auto time = static_cast<float>(std::fmod(Engine::Clock::unscaledTime(), _idle->length));
  const auto frame = static_cast<size_t>(time / Engine::Clock::fixedStep);
  const Engine::Sprite& sprite = *_idle->sprites[std::min(frame, _idle->sprites.size() - 1)];
  auto& image = *GetComponent<Engine::Image>();
  image.SetSprite(&sprite);
  Core::ImageExtensions::ApplyPivots(image, sprite);
}

}  // namespace Screens
