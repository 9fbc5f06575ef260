#include "ui/kit/LocalizedText.h"

#include "core/TextUtils.h"
#include "data/Messages.h"
#include "engine/scene/Needs.h"
#include "worlds/WorldManager.h"

namespace UI {

static const Engine::Needs::Of<LocalizedText> needsOfLocalizedText([](const Engine::Needs& needs) {
  if (needs.LacksField("_tmp")) needs.Beside<Engine::Text>();
});

void LocalizedText::Start() {
  if (!_tmp) _tmp = TryGetComponent<Engine::Text>();
  if (Norvec::World* root = Managers::WorldManager::GetWorld(Global::Worlds::ROOT))
    Keep(root->Subscribe<Data::Messages::SetLanguage>([this](auto&) {
      if (IsEnabled()) Render();
    }));
  if (!_key.empty()) Render();
}

void LocalizedText::OnEnable() {
  if (!_key.empty()) Render();
}

void LocalizedText::Set(std::string_view key) {
  if (key == _key && !_dirty) return;
  _key = key;
  Render();
}

void LocalizedText::SetVar(std::string_view name, const Core::TextValue& value) {
  if (!_vars) _vars = std::make_shared<Core::TextVariables>();
  const auto known = _vars->find(name);
  if (known != _vars->end() && known->second == value) return;
  _vars->insert_or_assign(std::string(name), value);
  _dirty = true;
}

void LocalizedText::SetVars(std::shared_ptr<Core::TextVariables> vars) {
  _vars = std::move(vars);
  _dirty = true;
}

void LocalizedText::Render() {
  if (_tmp) _tmp->SetText(Core::TextUtils::HandleKey(_key, _vars.get()));
}

}  // namespace UI
