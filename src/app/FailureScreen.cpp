#include "app/FailureScreen.h"

#include "engine/device/Controls.h"
#include "engine/loop/Clock.h"

namespace App {

using Engine::Key;

namespace {

// The game must not hear of them, so it waits for their release.
constexpr Key CHOOSE[] = {Key::Enter, Key::Space, Key::PadA, Key::Escape, Key::PadB};

}  // namespace

Engine::Task<WayOn> FailureScreen::Ask(Failure failure) {
  while (GetObject().IsActive()) co_await Engine::nextFrame();
  Open(failure);
  co_await Engine::Wait::until([this] { return _answer && !std::ranges::any_of(CHOOSE, Engine::Devices::isDown); });
  Close();
  co_return *_answer;
}

void FailureScreen::Open(const Failure& failure) {
  _answer = std::nullopt;
  _what->SetText(failure.what);
  _why->SetText(failure.why);
  _advice->SetText(failure.advice);
  for (const auto& text : {_why, _advice}) text->GetObject().SetActive(!text->GetText().empty());
  _offered.clear();
  for (const auto& [button, isOffered] :
       {std::pair(_tryAgain, failure.canTryAgain), {_goOn, failure.canGoOn}, {_leave, true}}) {
    button->GetObject().SetActive(isOffered);
    if (isOffered) _offered.push_back(button);
  }
  GetObject().SetActive(true);
  Select(0);
  _timeScale = Engine::Clock::timeScale();
  Engine::Clock::setTimeScale(0);
  Engine::Controls::Get().SetMapsEnabled(false);
  Shown();
}

void FailureScreen::Close() {
  GetObject().SetActive(false);
  Engine::Clock::setTimeScale(_timeScale);
  Engine::Controls::Get().SetMapsEnabled(true);
}

void FailureScreen::Leave() { Engine::Loop::Get().Quit(); }

void FailureScreen::Select(size_t place) {
  _selected = place;
  _offered[place]->Select();
}

void FailureScreen::Update() {
  const auto wentDown = [](std::initializer_list<Key> keys) {
    return std::ranges::any_of(keys, Engine::Devices::wentDown);
  };
  if (wentDown({Key::Right, Key::D, Key::Tab, Key::PadRight})) Select((_selected + 1) % _offered.size());
  if (wentDown({Key::Left, Key::A, Key::PadLeft})) Select((_selected + _offered.size() - 1) % _offered.size());
  if (wentDown({Key::Enter, Key::Space, Key::PadA})) _offered[_selected]->Click();
  if (wentDown({Key::Escape, Key::PadB})) _goOn->GetObject().IsActive() ? GoOn() : Leave();
}

}  // namespace App
