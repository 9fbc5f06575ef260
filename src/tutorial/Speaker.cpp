#include "tutorial/Speaker.h"

#include "core/RND.h"
#include "data/Messages.h"
#include "engine/loop/Clock.h"
#include "ui/Sounds.h"
#include "worlds/WorldManager.h"

namespace Tutorials {

void Speaker::Awake() {
  Keep(_face->Happened.Subscribe([this](const std::string& event) { OnClip(event); }));
}

void Speaker::FadeIn() {
  _face->Play("in", "idle");
  if (_shadow) _shadow->Play("in", "idle");
  UI::playSound("goose_spawn");
}

void Speaker::Talk() {
  _scare.Stop();
  _face->Play("talk", "idle");
  UI::playSound("goose_talk");
}

void Speaker::FadeOut() {
  _scare.Stop();
  _face->Play("out");
  if (_shadow) _shadow->Play("out");
  UI::playSound("goose_despawn");
}

void Speaker::OnClip(const std::string& event) {
  constexpr float CHANCE_TO_END = 0.65f;
  if (event == "in-0") return Talk();
  if (event == "talk-0" && Core::RND::Instance().Value() > CHANCE_TO_END) {
    _face->Play("talk", "idle");
    UI::playSound("goose_talk");
  } else if (event == "talk-0" || event == "creepy-idle-0") {
    ScheduleScare();
  }
}

void Speaker::ScheduleScare() {
  if (_scareAfter.x <= 0) return;
  _scare.Stop();
  _scare = Engine::Routine::CallAfter(
      this, Core::RND::Instance().Next(_scareAfter.x, std::max(_scareAfter.x, _scareAfter.y)),
      [this] {
        _face->Play("creepy-idle", "idle");
        UI::playSound("goose_creepy");
        Managers::WorldManager::GetWorld(Global::Worlds::INPUT)
            ->Publish(Data::Messages::TutorialSpeakerSpecialAnimationMessage{});
      },
      Engine::Segment::RealTime);
}

void Speaker::TalkAt(const Engine::SceneObject* place) {
  const bool wasHere = bool(_place);
  _place = place;
  if (place) {
    wasHere ? Talk() : FadeIn();
  } else if (wasHere) {
    FadeOut();
  }
}

void Speaker::LateUpdate() {
  constexpr float SPEED = 10;
  if (!_place) {
    _hasArrived = false;
    return;
  }
  const glm::vec3 goal = _place->transform.GetPosition(), now = GetTransform().GetPosition();
  const float part = _hasArrived ? 1 - std::exp(-SPEED * Engine::Clock::unscaledDeltaTime()) : 1;
  _hasArrived = true;
  GetTransform().SetPosition(glm::distance(now, goal) < 1 ? goal : glm::mix(now, goal, part));
  GetTransform().SetLocalScale(_place->transform.GetLocalScale());  // which may turn it round
}

}  // namespace Tutorials
