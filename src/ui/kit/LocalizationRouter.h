#pragma once
// Tells a part of a screen that the player has chosen another language. Texts hear of it by themselves; this is for
// what takes its size from them.

#include "input/routing/AContextableComponent.h"

namespace UI {

struct LocalizationData {
  std::string language;  // "ko-KR"
  bool isAsian;
};

class LocalizationRouter final : public InputRouting::AContextableComponent {
 public:
  void Awake() override;

 private:
  Engine::Routine Publish(LocalizationData data) const;

  InputRouting::PublishMode _publishMode = InputRouting::PublishMode::PublishLocal;
  int _framesDelay = 0;  // until the texts have their new sizes

  EDITOR(LocalizationRouter, AContextableComponent, _publishMode, _framesDelay)
};

}  // namespace UI
