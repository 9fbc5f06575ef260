#include "screens/Loading/LoadScreen.h"

#include "engine/device/Devices.h"

namespace Screens {

using Engine::Tween;

void LoadScreen::Start() {
  _anim->GetObject().SetActive(false);
  _anim->SetEnabled(false);
  _seq = Tween::Sequence(this).SetUnscaled();
  for (const Engine::Sprite* logo : {_firstLogo, _secondLogo}) {
    if (!logo) continue;
    _seq.AppendCallback([this, logo] { Show(logo); });
    Fade(1, 0.5f);
    _seq.AppendInterval(0.5f);
    Fade(0, 0.9f);
    _seq.AppendInterval(0.1f);
  }
  _seq.AppendCallback([this] {
    _img->GetObject().SetActive(false);
    _anim->GetObject().SetActive(true);
    _anim->SetEnabled(true);
  });
  _seq.AppendInterval(_clip);
  _seq.OnComplete([this] { _finishedMandatoryPart = true; });
}

void LoadScreen::Show(const Engine::Sprite* logo) {
  _img->SetSprite(logo);
  _img->SetNativeSize();
  _img->colour.a = 0;
}

void LoadScreen::Fade(float to, float seconds) {
  _seq.Append(Tween::To<float>(
      this, [this] { return _img->colour.a; }, [this](float alpha) { _img->colour.a = alpha; }, to, seconds));
}

void LoadScreen::Skip() { _seq.Complete(true); }

void LoadScreen::Update() {
  const auto wentDown = [](const auto& key) { return Engine::Devices::wentDown(key.value); };
  if (!_finishedMandatoryPart && std::ranges::any_of(Engine::enumMembers<Engine::Key>, wentDown)) Skip();
}

Engine::Task<> LoadScreen::Finish() {
  while (!_finishedMandatoryPart) co_await Engine::nextFrame();
  GetObject().SetActive(false);
}

}  // namespace Screens
