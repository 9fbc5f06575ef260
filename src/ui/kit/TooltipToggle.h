#pragma once
// Several things under one tooltip: each tells whoever explains them that the pointer is on it, by its option. Take it
// for a row of signs too small for tooltips of their own.

#include "engine/scene/Component.h"
#include "input/routing/Pointer.h"

namespace UI {

template <class T>
class TooltipToggle : public Engine::Component, public ScenoComponents::IOverHandler {
 public:
  class IToggleConsumer {
   public:
    virtual void ToggleTooltip(T option) = 0;

   protected:
    ~IToggleConsumer() = default;
  };

  bool OverridesUI() const override { return true; }
  bool OnOver(ScenoComponents::InputState&) override {
    GetConsumer().ToggleTooltip(_option);
    return true;
  }

 protected:
  virtual IToggleConsumer& GetConsumer() = 0;

 private:
  T _option{};
  EDITOR(TooltipToggle, Component, _option)
};

}  // namespace UI
