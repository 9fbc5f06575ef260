#pragma once
// Explains its object to whoever rests on it: the pointer after a moment, keys and pads at once. It says so on the
// input world; a screen shows the tooltip.
//
//   { "template": "UI/Button", "TooltipTrigger": {}, "LocalizedTooltip": { "_key": "Shop.Reroll.Tooltip" } }

#include "data/Messages.h"
#include "data/Tooltips.h"
#include "ecs/World.h"
#include "engine/canvas/Rect.h"
#include "input/routing/AContextableComponent.h"
#include "input/routing/Pointer.h"
#include "ui/kit/Contracts.h"

namespace UI {

using Data::Components::Visuals::Tooltip;
using Engine::OptionalRef;
using Engine::Ref;

// What a tooltip must not cover, as left, bottom, right and top in fractions of the screen.
struct Surroundings {
  glm::vec4 area{0};              // it stands beside this one,
  std::vector<glm::vec4> others;  // and where there is room for that, on none of these
};
struct ShowTooltipBesideMessage {
  Data::Messages::ShowTooltipMessage shown;
  Surroundings around;
};

// Whatever is explained in there stays in sight: its tooltips stand beside this rectangle, or beside another one.
class ExplainedBeside final : public Engine::Component {
 public:
  Surroundings GetSurroundings() const;

 private:
  OptionalRef<Engine::Rect> _area;         // else its own
  std::vector<Ref<Engine::Rect>> _others;  // such as the way back
  EDITOR(ExplainedBeside, Component, _area, _others)
};

class TooltipTrigger final
    : public InputRouting::AContextableComponent,
      public InputRouting::IComponent<InputRouting::ScreenActivationData, InputRouting::SourceChangedData>,
      public InputRouting::IOverHandler,
      public InputRouting::IEnterHandler,
      public InputRouting::IExitHandler,
      public IFocusable {
 public:
  // Without one, or while it is not active, there is nothing to explain.
  void SetModel(std::shared_ptr<Tooltip> model) { _model = std::move(model); }
  const std::shared_ptr<Tooltip>& GetModel() const { return _model; }
  void SetActive(bool value);

  // To keys and pads that stand on it, in the next frame; false when none does.
  bool TryShowTooltip();
  void Focus() override;
  void Unfocus() override;

  bool OverridesUI() const override { return true; }
  bool IsExclusive() const override { return true; }
  bool OnOver(InputRouting::InputState& state) override;
  void OnEnter(InputRouting::InputState& state) override;
  void OnExit(InputRouting::InputState&) override { Hide(); }

  void OnDisable() override { Unfocus(); }
  void OnEnterContext() override { TryShowTooltip(); }
  void OnExitContext() override { Unfocus(); }
  bool OnBecameActive() override;
  bool OnBecameInactive() override;
  bool On(InputRouting::ScreenActivationData& screen) override;
  bool On(InputRouting::SourceChangedData& source) override;

 private:
  void Show(glm::vec2 position);
  void Hide();
  glm::vec2 GetAnchor() const;
  Engine::Routine FollowAnchor();

  Global::UI::TooltipType type = Global::UI::TooltipType::None;  // None: as the model says
  float _wait = 0.4f;                                            // seconds that a pointer rests
  Global::UI::RelativePosition _relativePosition = Global::UI::RelativePosition::Default;

  std::shared_ptr<Tooltip> _model;
  float _elapsed = 0;
  bool _shown = false;
  Engine::RoutineHandle _pending, _following;

  EDITOR(TooltipTrigger, AContextableComponent, type, _wait, _relativePosition)
  BINDABLE(TooltipTrigger, AContextableComponent, SetActive)
};

// Gives a trigger a model that somebody else fills in: take it for what only code can explain.
class TooltipModelProvider final : public Engine::Component {
 public:
  void Awake() override;

 private:
  Ref<TooltipTrigger> _trigger;
  EDITOR(TooltipModelProvider, Component, _trigger)
};

// Gives a trigger a translated text.
class LocalizedTooltip final : public Engine::Component {
 public:
  void Set(std::string_view key);  // empty: there is nothing to say
  void SetVar(std::string_view name, const Core::TextValue& value);

  void Start() override { GetModel(); }

 private:
  Tooltip& GetModel();

  std::string _key;
  OptionalRef<TooltipTrigger> _trigger;  // else the one on its object
  std::shared_ptr<Tooltip> _model;

  EDITOR(LocalizedTooltip, Component, _key, _trigger)
  BINDABLE(LocalizedTooltip, Component, Set)
};

}  // namespace UI
