#pragma once
// Numbers of the player and of the run, which count to their new values.

#include "ecs/EntityContainers.h"
#include "hud/GlidingBar.h"
#include "ui/CountingText.h"

namespace Hud {

using Engine::Ref;

// The creature's level, and how far it is to the next one.
class PlayerExperience final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  Ref<UI::CountingText> _txt;
  Ref<GlidingBar> _bar;

  std::unique_ptr<Norvec::EntitySet> _players;
  int _level = 0;  // as it is shown; 0: a new run
  float _percent = 0;
  EDITOR(PlayerExperience, Component, _txt, _bar)
};

class ARunCounter : public Engine::Component {
 public:
  void OnEnable() override;
  void Start() override;
  void Update() override;

 private:
  virtual int Read(const Norvec::World& game) const = 0;

  Ref<UI::CountingText> _txt;
  Norvec::World* _game = nullptr;
  EDITOR(ARunCounter, Component, _txt)
};

// Coins that were collected in this run.
class GameCoins final : public ARunCounter {
  int Read(const Norvec::World& game) const override;
  EDITOR(GameCoins, ARunCounter)
};

// What the player can spend in the shop.
class PlayerTokens final : public ARunCounter {
  int Read(const Norvec::World& game) const override;
  EDITOR(PlayerTokens, ARunCounter)
};

// All experience of the run, for those who want to know: it is there while the setting says so.
class ExpCounter final : public ARunCounter {
 public:
  void Start() override;

 private:
  int Read(const Norvec::World& game) const override;
  EDITOR(ExpCounter, ARunCounter)
};

}  // namespace Hud
