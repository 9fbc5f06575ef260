#include "screens/Rewards/RewardOverlayScreen.h"

#include "engine/canvas/Palette.h"
#include "engine/device/Devices.h"
#include "ui/screens/UIScreenController.h"

namespace Screens {

using namespace Data::Messages;
using Engine::Ease;
using Global::UI::InteractableBits;

// --- One card

void Unlock::Awake() {
  Keep(animationHandler->OnCardCreate.Subscribe([this] { Appear(); }));
  Keep(animationHandler->OnGlowStart.Subscribe([this] { StartGlow(); }));
}

void Unlock::Render(const News& news) {
  GetObject().SetActive(true);
  if (news.skill) {
    card->Render(*news.skill);
    const auto& tooltip = card->GetTooltip();
    tooltip->Build();
    txtTitle->SetText(tooltip->text);
    txtDescription->SetText(tooltip->descriptionText);
  } else {
    card->Render(news.picture);
    txtTitle->SetText(news.title);
    txtDescription->SetText(news.text);
  }
  txtTitle->colour = Engine::Palette::colour(fmt::format("Quality{}", card->GetQuality()));
  card->GetObject().SetActive(false);
  txtTitle->colour.a = txtDescription->colour.a = 0;
  _glow->GetObject().SetActive(false);
}

void Unlock::Appear() {
  constexpr float TITLE = 0.4f, DESCRIPTION = 0.6f;  // seconds
  card->GetObject().SetActive(true);
  const auto fadeIn = [this](const Ref<Engine::Text>& text, float seconds) {
    return Tween::Value<float>(this, 0, 1, seconds, [text](float alpha) { text->colour.a = alpha; });
  };
  _seq = Tween::Sequence(this)
             .SetUnscaled()
             .Append(fadeIn(txtTitle, TITLE))
             .Join(fadeIn(txtDescription, DESCRIPTION))
             .OnComplete([this] { animationHandler->FinishAnimation(); });
}

void Unlock::StartGlow() {
  _glow->GetObject().SetActive(true);
  _glow->colour = txtTitle->colour;
  _glow->colour.a = 1;
}

void Unlock::SkipAnimation() {
  if (!card->GetObject().IsActive()) Appear();
  _seq.Complete();
  StartGlow();
}

// --- All of them

void RewardOverlayScreen::Setup() {
  BaseDisablableScreen::Setup();
  _confettiGenerator->Setup();
}

RewardsScreen& RewardOverlayScreen::GetResults() const {
  return dynamic_cast<RewardsScreen&>(*GetController().GetView(ScreenType::Rewards));
}

void RewardOverlayScreen::OnAfterActivation() {
  BaseDisablableScreen::OnAfterActivation();
  const auto& waiting = GetResults().GetNews();
  const auto views = tUnlocks->GetChildren();
  const auto end = std::ranges::find_if(waiting, [&](const News& news) { return !news.skill != !waiting[0].skill; });
  const size_t count = std::min(static_cast<size_t>(end - waiting.begin()), views.size());
  _deckHint->SetActive(count > 0 && waiting[0].skill);
  for (size_t i = 0; i < views.size(); ++i) {
    views[i]->SetActive(i < count);
    if (i < count) views[i]->GetComponent<Unlock>().Render(waiting[i]);
  }
  GetResults().Announced(count);
  Play(count);
  PlayFanfare("rewards_overlay");
}

void RewardOverlayScreen::Play(size_t count) {
  constexpr float FIRST = 0.07f, NEXT = 0.21f, LOOK = 1.5f, BUTTON = 1, FLASH = 0.05f, FIRE = 0.28f;  // seconds
  btn->SetInteractable(false, InteractableBits::Gameplay);
  _btnGroup->alpha = 0;
  _confettiGenerator->PlayAnimation();
  _seq = Tween::Sequence(this).SetUnscaled().AppendInterval(FIRST);
  for (size_t i = 0; i < count; ++i) {
    const Ref<Unlock> unlock = &tUnlocks->GetChild(i).GetComponent<Unlock>();
    _seq.AppendCallback([unlock] { unlock->PlayAnimation(); }).AppendInterval(NEXT);
  }
  const auto fires = Tween::Sequence(this)
                         .AppendInterval(FIRE)
                         .AppendCallback([this] { _bigFireEffects->Play("big"); })
                         .AppendInterval(FIRE)
                         .AppendCallback([this] { _smallFireEffects->Play("small"); });
  const auto light = [this](float alpha) { _flashLight->colour.a = alpha; };
  _seq.AppendInterval(LOOK)
      .Append(Tween::Value<float>(this, 0, 1, BUTTON, [this](float alpha) { _btnGroup->alpha = alpha; }))
      .Insert(NEXT, Tween::Value<float>(this, 0, 0.8f, FLASH, light).SetLoops(2, true))
      .Insert(0, fires)
      .OnComplete([this] { Finish(); });
}

void RewardOverlayScreen::EndFires() {
  _bigFireEffects->Stop();
  _smallFireEffects->Stop();
}

// What is held down belongs to the show, and collects nothing.
void RewardOverlayScreen::Finish() {
  Engine::Devices::cancelPresses();
  EndFires();
  _btnGroup->alpha = 1;
  btn->SetInteractable(true, InteractableBits::Gameplay);
  _inputRouter->SetSkipped();
  if (GetResults().GetNews().empty()) Publish(RewardsOverlayReadyMessage{});
}

void RewardOverlayScreen::SkipAnimation() {
  if (!_seq.IsActive()) return;
  _seq.Complete();
  for (SceneObject* view : tUnlocks->GetChildren())
    if (view->IsActive()) view->GetComponent<Unlock>().SkipAnimation();
  _confettiGenerator->SkipAnimation();
  // Nobody has read yet what was to come. But whoever presses on isn't held up by each page anew.
  _isNextPage ? Engine::Interface::renew() : Engine::Interface::surprise();
}

void RewardOverlayScreen::Collect() {
  Go(Command::Back);
  _isNextPage = !GetResults().GetNews().empty();
  if (_isNextPage) Go(Command::RewardOverlay);
}

void RewardOverlayScreen::Press(int32_t) {
  _wasOver = !_seq.IsActive();
  SkipAnimation();
}

// Escape collects, too, unless it has just ended the show.
bool RewardOverlayScreen::CanExecute(Command command) {
  if (command == Command::Escape && _wasOver) Collect();
  return command != Command::Escape;
}

void RewardOverlayScreen::OnBeforeDeactivation() {
  _seq.Kill();
  EndFires();
  BaseDisablableScreen::OnBeforeDeactivation();
}

bool RewardOverlayScreen::OnLeftDown(InputRouting::InputState&) {
  const bool isShowing = _seq.IsActive();
  SkipAnimation();
  return isShowing;
}

}  // namespace Screens
