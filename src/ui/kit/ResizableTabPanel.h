#pragma once
// Tabs side by side, of which the selected one takes the room that all of them leave. It stands on their row.

#include "engine/canvas/Layout.h"
#include "engine/loop/Tween.h"
#include "input/routing/AContextableComponent.h"

namespace UI {

class ResizableTabPanel final
    : public InputRouting::AContextableComponent,
      public InputRouting::IComponent<InputRouting::BecomeActiveData, InputRouting::SourceChangedData,
                                      InputRouting::ScreenActivationData> {
 public:
  // All tabs as they were at first, and in the next frame the selected one with its room.
  void ResetPanel();

  void Awake() override;
  bool On(InputRouting::BecomeActiveData& selection) override;
  bool On(InputRouting::SourceChangedData& source) override;
  bool On(InputRouting::ScreenActivationData& screen) override;

 private:
  struct Tab {
    Engine::Ref<Engine::Rect> rect;
    float width;  // without the free room
  };
  float FindEmptySpace() const;
  void Spread();

  float _resizeTime = 0.15f;  // seconds
  std::vector<Tab> _tabs;
  size_t _active = 0;
  Engine::Tween _resizing;
  Engine::RoutineHandle _recalculation;

  EDITOR(ResizableTabPanel, AContextableComponent, _resizeTime)
};

}  // namespace UI
