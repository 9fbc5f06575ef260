#include "input/routing/Hotkeys.h"

namespace ScenoComponents {

namespace {

int32_t actionOf(const IHotkey& hotkey) { return static_cast<int32_t>(hotkey.GetData().command); }

}  // namespace

// --- Hotkeys

bool Hotkey::IsActive() const {
  if (!GetObject().IsActiveInHierarchy() || (_dependsOn && !_dependsOn->IsInteractable())) return false;
  const UIContext* context = GetUIContext();
  return !context || (context->GetDevice() & _disableOnDevice) == Device::None;
}

void Hotkey::Relay(PressData press) {
  if (IContextable* element = IContextable::Of(GetInteractableContainer())) element->PublishDown(press);
}

void Hotkey::Reset() {
  SceneObject* container = GetInteractableContainer();
  if (IContextable* element = IContextable::Of(container)) element->PublishDown(ResetStateData{container});
}

// --- The router: whom it knows

void HotkeyRouter::Start() {
  _hasStarted = true;
  Collect();
}

// What lies above others comes first.
void HotkeyRouter::Collect() {
  if (!_hasStarted) return;
  _hotkeys.clear();
  const std::vector<IHotkey*> all = GetObject().GetComponentsInChildren<IHotkey>(true);
  for (size_t i = all.size(); i-- > 0;) Add(*all[i], false);
}

void HotkeyRouter::Add(IHotkey& hotkey, bool includeInactive) {
  const SceneObject* container = hotkey.GetInteractableContainer();
  if (!container || !IsWithinContext(*container, includeInactive)) return;
  if (std::ranges::find(_hotkeys, &hotkey) == _hotkeys.end()) _hotkeys.emplace_back(&hotkey);
}

void HotkeyRouter::On(Handleable<HierarchyChangedData>& routed) {
  const auto& [state, registree, forcedTriggering] = routed.data;
  if (!_hasStarted || !registree || !IsWithinContext(*registree, forcedTriggering)) return;
  const std::vector<IHotkey*> theirs = registree->GetComponents<IHotkey>();
  if (theirs.empty()) return;
  if (state == HierarchyChangedData::Removed) return Collect();
  for (IHotkey* hotkey : theirs) Add(*hotkey, forcedTriggering);
}

IHotkey* HotkeyRouter::Find(int32_t action, bool isLongPress) const {
  for (const Ref<IHotkey>& hotkey : _hotkeys)
    if (hotkey && actionOf(*hotkey) == action && hotkey->GetData().longPress == isLongPress && hotkey->IsActive())
      return hotkey.Get();
  return nullptr;
}

void HotkeyRouterRepeater::Collect() {
  HotkeyRouter::Collect();
  const SceneObject* above = GetObject().GetParent();
  if (!_parent && above) _parent = above->GetComponentInParent<HotkeyRouter>();
  if (_parent) _hotkeys.insert(_hotkeys.end(), _parent->_hotkeys.begin(), _parent->_hotkeys.end());
}

// --- What keys do

void HotkeyRouter::On(Handleable<InputData>& routed) {
  const auto& [action, state] = routed.data;
  routed.handled |= state == InputData::Pressed ? Press(action) : Release(action);
}

bool HotkeyRouter::Press(int32_t action) {
  const Ref<IHotkey> brief = Find(action, false), held = Find(action, true);
  if (!brief && !held) return false;
  LetGo();  // of another key
  _short = brief;
  _long = held;
  Press(brief ? *brief : *held);
  if (brief && held)
    _decision.Restart(
        this, [this] { return DecideOnLongPress(); }, Engine::Segment::RealTime);
  return true;
}

bool HotkeyRouter::Release(int32_t action) {
  const Ref<IHotkey> pressed = _short ? _short : _long;
  if (!pressed || actionOf(*pressed) != action) return false;
  if (!pressed->IsActive()) {
    LetGo();
    return false;
  }
  _decision.Stop();
  _short = _long = nullptr;
  Release(*pressed);
  return true;
}

void HotkeyRouter::On(Handleable<ResetStateData>& routed) {
  if (!routed.data.applicant) LetGo();
}

void HotkeyRouter::LetGo() {
  _decision.Stop();
  const Ref<IHotkey> pressed = _short ? _short : _long;
  _short = _long = nullptr;
  if (pressed) pressed->Reset();
}

Engine::Routine HotkeyRouter::DecideOnLongPress() {
  co_await Engine::Wait::seconds(_delayBeforeLongPressing);
  if (!_short || !_long) co_return;
  const Ref<IHotkey> brief = std::exchange(_short, nullptr);
  brief->Reset();
  if (_long) Press(*_long);
}

void HotkeyRouter::Press(IHotkey& hotkey) const {
  if (hotkey.GetInteract()) hotkey.Relay({InputData::Pressed});
}

void HotkeyRouter::Release(IHotkey& hotkey) const {
  if (hotkey.GetInteract()) {
    hotkey.Relay({InputData::Released});
  } else {
    PublishUp(BecomeActiveData{hotkey.GetInteractableContainer()});
  }
}

}  // namespace ScenoComponents
