#include "engine/scene/BoundEvent.h"

#include "engine/scene/SceneObject.h"

namespace Engine {
namespace {

// One name may stand for an operation with a value and for another one without.
const Operation* findOperation(const ComponentClass& type, std::string_view name, bool hasArgument,
                               const std::type_info* sent) {
  const auto fits = [&](const Operation& operation) {
    if (operation.name != name) return false;
    return operation.parameter ? hasArgument || (sent && *sent == *operation.parameter) : !hasArgument;
  };
  const auto found = std::ranges::find_if(type.operations, fits);
  return found == type.operations.end() ? type.FindOperation(name) : &*found;
}

// "@panel Apply", "@panel SettingsScreen.Apply", "@panel SetPage 3"
BoundCall readCall(const ContentValue& value, const std::type_info* sent) {
  const std::string_view text = value.AsText();
  const size_t space = text.find(' ');
  if (!text.starts_with('@') || space == text.npos) value.Fail("an operation is expected, as \"@object Operation\"");
  std::string_view name = text.substr(space + 1);
  std::optional<std::string_view> argument;
  if (const size_t end = name.find(' '); end != name.npos) {
    argument = name.substr(end + 1);
    name = name.substr(0, end);
  }

  // What comes without a value in content gets the one that is sent.
  const auto requireSent = [&](const std::type_info& wanted) {
    if (!argument && (!sent || *sent != wanted)) value.Fail(fmt::format("\"{}\" needs a value behind it", name));
  };

  BoundCall call{.object = &value.FindObject(text.substr(1, space - 1))};
  if (name == "SetActive") {
    requireSent(typeid(bool));
    if (argument) call.value = Detail::parseFlag(value, *argument);
    return call;
  }
  const ComponentClass* owner = nullptr;  // any
  if (const size_t dot = name.find('.'); dot != name.npos) {
    owner = tryFindClass(name.substr(0, dot));
    if (!owner) value.Fail(fmt::format("there is no component \"{}\"", name.substr(0, dot)));
    name = name.substr(dot + 1);
  }
  for (Component* component : call.object->GetComponents()) {
    const ComponentClass& type = component->GetClass();
    if (owner && owner != &type) continue;
    if ((call.operation = findOperation(type, name, argument.has_value(), sent))) {
      call.component = component;
      break;
    }
  }
  if (!call.operation) value.Fail(fmt::format("no component there has an operation \"{}\"", name));
  if (call.operation->parameter) requireSent(*call.operation->parameter);
  if (argument) {
    if (!call.operation->parameter) value.Fail(fmt::format("\"{}\" takes no value", name));
    if (argument->starts_with('@') && *call.operation->parameter == typeid(Ref<SceneObject>)) {
      call.value = Ref<SceneObject>(&value.FindObject(argument->substr(1)));
    } else {
      call.value = call.operation->parse(value, *argument);
    }
  }
  return call;
}

}  // namespace

void BoundCall::operator()(const std::any& sent) const {
  const std::any& argument = value.has_value() ? value : sent;
  if (!operation) {
    if (object) object->SetActive(std::any_cast<bool>(argument));
  } else if (component) {
    operation->call(*component, argument);
  }
}

void readCalls(const ContentValue& value, const std::type_info* sent, std::vector<BoundCall>& calls) {
  calls.clear();
  if (value.IsNull()) return;
  if (!value.IsList()) return calls.push_back(readCall(value, sent));
  for (size_t i = 0; i < value.Count(); ++i) calls.push_back(readCall(value[i], sent));
}

}  // namespace Engine
