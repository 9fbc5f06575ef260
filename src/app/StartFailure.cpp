#include "app/StartFailure.h"

#include "engine/device/Devices.h"
#include "engine/loop/Loop.h"

namespace App {

using Engine::Key;

void StartFailure::Show(std::string_view mistake) {
  _text->SetText(mistake);
  GetObject().SetActive(true);
}

void StartFailure::Retry() {
  GetObject().SetActive(false);
  Retried();
}

void StartFailure::Leave() { Engine::Loop::Get().Quit(); }

void StartFailure::Update() {
  using Engine::Devices::wentDown;
  if (wentDown(Key::Enter) || wentDown(Key::PadA)) return Retry();
  if (wentDown(Key::Escape) || wentDown(Key::PadB)) Leave();
}

}  // namespace App
