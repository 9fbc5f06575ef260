#pragma once
// The rows of the settings screen. Each stands on a control of the kit, shows one setting by its name, and keeps what
// the player chooses until the screen applies or discards it. A setting that the player hasn't touched is never
// written, so one that a row can't show stays as it is.
//
//   { "template": "UI/SettingToggle", "CheckboxControl": { "setting": "VSync" } }

#include "assets/LocalizationProvider.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "input/routing/AContextableComponent.h"
#include "save/SettingsManager.h"
#include "ui/kit/CToggle.h"

namespace Screens {

using Engine::OptionalRef;
using Engine::Ref;

class BaseControl : public InputRouting::AContextableComponent,
                    public InputRouting::IComponent<InputRouting::InputData> {
 public:
  using Value = Save::SettingsManager::Value;

  const std::string& GetSetting() const { return setting; }
  const std::string& GetCondition() const { return disableIf; }
  bool IsPreviewed() const { return preview; }
  virtual bool CanShow(const Value& value) const = 0;  // else the setting is of another type
  const Value& GetValue() const { return _value; }     // as the row shows it
  bool IsChanged() const { return _value != _savedValue; }
  Engine::Event<> Changed;

  void Awake() override;
  // Left and right change the value and leave the selection where it is.
  bool On(InputRouting::InputData& input) override;

 protected:
  virtual void Show() = 0;
  virtual void Step(int by) = 0;                   // 1 or -1
  virtual bool IsOffered() const { return true; }  // else the row is hidden
  void Choose(Value value);                        // by the player's hand
  void Refresh();

 private:
  void Reload();
  void Apply();
  void Discard();

  std::string setting;
  bool preview = false;                          // takes effect at once, though it isn't kept yet
  bool disableInProd = false;                    // never shown, and its setting stays as it is
  std::string disableIf;                         // hidden while that setting is on
  OptionalRef<Engine::Button> setDefaultButton;  // for all rows of the page in sight, also hidden ones

  Value _value, _savedValue;
  EDITOR(BaseControl, AContextableComponent, setting, preview, disableInProd, disableIf, setDefaultButton)
};

// On or off; stands on a toggle.
class CheckboxControl : public BaseControl {
 public:
  bool CanShow(const Value& value) const override { return std::holds_alternative<bool>(value); }
  void Awake() override;

 protected:
  void Show() override;
  void Step(int by) override;

 private:
  Ref<::UI::CToggle> _toggle;
  EDITOR(CheckboxControl, BaseControl)
};

// Whether the picture fills a display that it would else leave a rim on. Other displays have no use for it.
class StretchControl final : public CheckboxControl {
 public:
  void Awake() override;

 private:
  bool IsOffered() const override;

  Ref<CheckboxControl> _fullScreen;
  EDITOR(StretchControl, CheckboxControl, _fullScreen)
};

// A number between two others, pulled along the "bar" of its row and written into its "value" in percent. With a
// `sample` the player hears what he sets, once for each tenth of the way.
class SliderControl final : public BaseControl {
 public:
  // By a part of the whole way.
  void Increase(float diff);
  void Decrease(float diff) { Increase(-diff); }
  bool CanShow(const Value& value) const override { return std::holds_alternative<float>(value); }

  void Awake() override;

 private:
  void Show() override;
  void Step(int by) override;

  float min = 0, max = 1;
  std::string sample;  // a group of sounds
  Ref<Engine::Slider> _slider;
  Ref<Engine::Text> _valueText;
  bool _isShowing = false;  // the slider moves by itself
  EDITOR(SliderControl, BaseControl, min, max, sample)
  BINDABLE(SliderControl, BaseControl, Increase, Decrease)
};

// One value of a list. A click, or the arrow "next", leads to the next one, "previous" and the right button back.
class TextSwitchControl : public BaseControl, public Engine::IPointerHandler {
 public:
  void Awake() override;
  bool OnPointerClick(const Engine::PointerEvent& event) override;

 protected:
  void Show() override;
  void Step(int by) override;
  virtual std::vector<Value> FindValues() const = 0;
  virtual std::string TextOf(const Value& value) const = 0;  // also of one that isn't offered

 private:
  Ref<Engine::Text> _valueText;
  EDITOR(TextSwitchControl, BaseControl)
};

// Each language by the name that its speakers give it.
class LanguageControl final : public TextSwitchControl {
 public:
  bool CanShow(const Value& value) const override { return std::holds_alternative<std::string>(value); }
  void Awake() override;

 private:
  std::vector<Value> FindValues() const override;
  std::string TextOf(const Value& value) const override;

  std::vector<DataAccess::LocalizationProvider::Language> _languages;
  EDITOR(LanguageControl, TextSwitchControl)
};

// The sizes that fit the display, the largest first. Not offered in full screen.
class WindowSizeControl final : public TextSwitchControl {
 public:
  bool CanShow(const Value& value) const override { return std::holds_alternative<std::array<int32_t, 2>>(value); }
  void Awake() override;

 private:
  std::vector<Value> FindValues() const override;
  std::string TextOf(const Value& value) const override;
  bool IsOffered() const override;

  Ref<CheckboxControl> _fullScreen;
  EDITOR(WindowSizeControl, TextSwitchControl, _fullScreen)
};

// Frames a second; 0: as many as there are.
class FrameRateControl final : public TextSwitchControl {
  bool CanShow(const Value& value) const override { return std::holds_alternative<float>(value); }
  std::vector<Value> FindValues() const override;
  std::string TextOf(const Value& value) const override;

  std::vector<float> values;
  EDITOR(FrameRateControl, TextSwitchControl, values)
};

}  // namespace Screens
