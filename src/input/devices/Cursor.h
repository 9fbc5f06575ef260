#pragma once
// The game's own cursor, an image in the interface. It takes the place of the system's, which shows to those who use a
// mouse where this one doesn't. While the player's creature is steered it is a crosshair.

#include "data/Messages.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"

namespace InputRouting {

using namespace Data;
using Global::UI::CursorType;

class Cursor final : public Engine::Component, public ICursor {
 public:
  void Start() override;
  void OnDestroy() override;

  CursorType GetCursorType() const override { return _cursorType; }
  void SetCursorType(CursorType type) override;
  glm::vec3 GetPosition() const override { return GetTransform().GetLocalPosition(); }
  void SetPosition(glm::vec3 position) override;
  glm::vec3 GetViewportPosition() const override { return _viewportPosition; }
  void SetViewportPosition(glm::vec3 position) override { _viewportPosition = position; }

 private:
  void SetPaused(bool isPaused);
  void Refresh();

  Engine::Ref<Engine::Image> _img;
  Engine::Ref<Engine::Rect> _rt;
  std::map<CursorType, const Engine::Sprite*> _sprites;

  CursorType _default = CursorType::Default, _cursorType = CursorType::None;
  bool _gameIsPaused = false, _isAway = false;  // beyond the screen's edge, where nobody sees it
  glm::vec3 _viewportPosition{0};
  std::vector<Norvec::Subscription> _subs;

  EDITOR(Cursor, Component, _img, _rt, _sprites)
};

}  // namespace InputRouting
