#include "input/devices/ResolutionSystem.h"

#include "data/Messages.h"
#include "engine/device/Screen.h"
#include "worlds/WorldManager.h"

namespace Systems::Input {

ResolutionSystem::ResolutionSystem(World& input)
    : AComponentSystem(input),
      _settings(Managers::WorldManager::Get<Data::Components::Settings>(Global::Worlds::ROOT)) {}

namespace {

int scaleOf(glm::ivec2 screen) {
  const glm::ivec2 fits = screen / REFERENCE_SIZE;
  return std::max(std::min(fits.x, fits.y), 1);
}

}  // namespace

Window ResolutionSystem::Measure(glm::ivec2 screen) {
  const int scale = scaleOf(screen);
  return {.width = screen.x,
          .height = screen.y,
          .uiScale = scale,
          .pixelWidth = screen.x / scale,
          .pixelHeight = screen.y / scale,
          .orthoSize = static_cast<float>(screen.y) / static_cast<float>(2 * scale)};
}

bool ResolutionSystem::LeavesRim(glm::ivec2 screen) {
  const glm::ivec2 cut = screen % scaleOf(screen);
  return cut.x > 0 && cut.y > 0;
}

void ResolutionSystem::Update(float, Window& window) {
  const glm::ivec2 whole = Engine::Screen::windowSize();
  if (whole.x < 1 || whole.y < 1) return;  // minimised
  // A picture of whole reference pixels takes the place of one that cuts them on all sides.
  const bool isStretched = _settings.Stretch && _settings.FullScreen && LeavesRim(whole);
  Engine::Screen::setPictureSize(isStretched ? whole - whole % scaleOf(whole) : whole);
  const glm::ivec2 screen = Engine::Screen::size();
  if (window.width == screen.x && window.height == screen.y) return;
  window = Measure(screen);
  _world.Publish(Data::Messages::ResolutionChangedMessage{window});
}

}  // namespace Systems::Input
