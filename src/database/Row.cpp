/*
 * Fills a row's working copies and named parameters from its table, and serves them as numbers,
 * flags, texts and a dictionary for localization. InitUnmanagedParameters has to run before the
 * const number readers, which only look at what it parsed. Readers of text and names load the
 * parameters themselves when first asked. The dictionary is built once, on top of the parsed
 * parameters, and then kept.
 */
#include "database/Row.h"

#include "core/VectorUtils.h"
#include "database/NumberTexts.h"

namespace Database {

using Engine::FieldKind;

// The early return also protects values set later through SetWorkingCopy, which a second run would
// overwrite.
void Row::InitUnmanagedParameters() {
  if (_unmanagedInitialized) return;
  const Engine::Table& table = GetTable();
  const auto& fields = table.GetSchema().fields;
  const int row = GetIndex();
  // One slot for each field, so that a field's index finds its copy. Kinds that have no working
  // copy leave their slot as monostate.
  _copies.resize(fields.size());
  for (int i = 0; i < static_cast<int>(fields.size()); ++i) {
    switch (fields[i].kind) {
      case FieldKind::Integer:
        _copies[i] = NumInt(table.Get<int32_t>(i, row));
        break;
      case FieldKind::Float:
        _copies[i] = Num(table.Get<float>(i, row));
        break;
      case FieldKind::Flag:
        _copies[i] = NumBool(table.Get<bool>(i, row));
        break;
      case FieldKind::Enumeration:
        _copies[i] = UnmanagedEnum<int32_t>(table.Get<int32_t>(i, row));
        break;
      case FieldKind::Integers: {
        const auto& stored = table.Get<std::vector<int32_t>>(i, row);
        auto& numbers = _copies[i].emplace<std::vector<NumInt>>();
        for (const int32_t number : stored) numbers.emplace_back(number);
        break;
      }
      default:
        break;
    }
  }
  ReadParameterNames();
  // A text that can't be read in some way leaves that reading empty, which GetNumber later takes
  // as absent.
  const auto keep = [](auto& number, const auto& read) {
    if (read) number.emplace(*read);
  };
  // Each text is tried in every way: "12" is both a float and an int, "1,000" is a float only,
  // "true" just a bool.
  for (Parameter& parameter : *_parameters) {
    if (!parameter.text) continue;
    keep(parameter.asFloat, readAnyFloat(*parameter.text));
    keep(parameter.asFloat2, Core::TryToFloat2(*parameter.text));
    keep(parameter.asInt, readInt(*parameter.text));
    keep(parameter.asBool, readBool(*parameter.text));
  }
  _unmanagedInitialized = true;
}

// A parameter is a pair of neighbouring fields: one whose name starts with "paramName", and right
// after it the one with its text. The schema has to keep that order. Pairs with a blank name are
// skipped.
void Row::ReadParameterNames() {
  if (_parameters) return;
  _parameters.emplace();
  const Engine::Table& table = GetTable();
  const auto& fields = table.GetSchema().fields;
  for (int i = 0; i < static_cast<int>(fields.size()); ++i) {
    if (!fields[i].name.starts_with("paramName")) continue;
    const Text& name = table.Get<Text>(i, GetIndex());
    if (!name || name->find_first_not_of(" \t\r\n") == name->npos) continue;
    const Text& text = table.Get<Text>(i + 1, GetIndex());
    const auto same = std::ranges::find(*_parameters, *name, &Parameter::name);
    if (same == _parameters->end()) {
      _parameters->push_back({*name, text});
    } else {
      // The last of several equal names wins, even if it has no text, but keeps the place of the
      // first.
      same->text = text;
    }
  }
}

// Finds nothing until ReadParameterNames has run; being const, it can't run it itself.
const Row::Parameter* Row::FindParameter(std::string_view key) const {
  if (!_parameters) return nullptr;
  const auto found = std::ranges::find(*_parameters, key, &Parameter::name);
  return found == _parameters->end() ? nullptr : &*found;
}

// A parameter without text and one that doesn't exist both give nullopt.
Text Row::GetParameter(std::string_view key) {
  ReadParameterNames();
  const Parameter* parameter = FindParameter(key);
  return parameter ? parameter->text : std::nullopt;
}

std::vector<std::string> Row::GetParameterNames() {
  ReadParameterNames();
  std::vector<std::string> names;
  for (const Parameter& parameter : *_parameters) names.push_back(parameter.name);
  return names;
}

void Row::FailParameter(std::string_view key, std::string_view problem) const {
  throw Engine::Error(fmt::format("Parameter {} is not present{} on type {}", key, problem, GetTable().GetName()));
}

// The member pointer picks which reading to use. The default also covers a text that doesn't
// parse: GetInt on "12.5" with a default of 3 returns 3. Before InitUnmanagedParameters every key
// gives its default or the error.
template <class T>
T Row::GetNumber(std::string_view key, std::optional<T> otherwise, std::optional<UnmanagedParameter<T>> Parameter::*as,
                 std::string_view type) const {
  if (const Parameter* parameter = FindParameter(key); parameter && parameter->*as) return (parameter->*as)->Get();
  if (!otherwise) FailParameter(key, fmt::format(" or could not be parsed as {}", type));
  return *otherwise;
}

int32_t Row::GetInt(std::string_view key, std::optional<int32_t> otherwise) const {
  return GetNumber(key, otherwise, &Parameter::asInt, "int");
}
float Row::GetFloat(std::string_view key, std::optional<float> otherwise) const {
  return GetNumber(key, otherwise, &Parameter::asFloat, "float");
}
glm::vec2 Row::GetFloat2(std::string_view key, std::optional<glm::vec2> otherwise) const {
  return GetNumber(key, otherwise, &Parameter::asFloat2, "float");
}
bool Row::GetBool(std::string_view key, std::optional<bool> otherwise) const {
  return GetNumber(key, otherwise, &Parameter::asBool, "bool");
}

// Needs no InitUnmanagedParameters, since GetParameter loads the names.
std::string Row::GetString(std::string_view key, Text otherwise) {
  Text text = GetParameter(key);
  if (!text) text = std::move(otherwise);
  if (!text) FailParameter(key, "");
  return *std::move(text);
}

Core::TextVariables& Row::GetCustomLocalizationParameters() {
  if (_localizationParameters) return *_localizationParameters;
  _localizationParameters.emplace();
  InitUnmanagedParameters();
  for (const Parameter& parameter : *_parameters) {
    Core::TextValue& value = (*_localizationParameters)[parameter.name];
    // Later assignments replace earlier ones: "30" ends as the float 30, "true" as a flag, "abc"
    // stays text, and a missing text is empty.
    value = parameter.text.value_or("");
    if (parameter.asFloat) value = *parameter.asFloat;
    if (parameter.asBool) value = *parameter.asBool;
  }
  return *_localizationParameters;
}

// Fields are written after the parameters, so a field replaces a parameter of the same name.
// Values come from the table, so changes to working copies don't show.
Core::TextVariables& Row::GetLocalizationParameters() {
  if (_localizationParameters) return *_localizationParameters;
  Core::TextVariables& variables = GetCustomLocalizationParameters();
  const Engine::Table& table = GetTable();
  const auto& fields = table.GetSchema().fields;
  const int row = GetIndex();
  for (int i = 0; i < static_cast<int>(fields.size()); ++i) {
    const Engine::FieldSchema& field = fields[i];
    switch (field.kind) {
      case FieldKind::Integer:
        variables[field.name] = table.Get<int32_t>(i, row);
        break;
      case FieldKind::Float:
        variables[field.name] = table.Get<float>(i, row);
        break;
      case FieldKind::Flag:
        variables[field.name] = table.Get<bool>(i, row);
        break;
      case FieldKind::Enumeration:
        variables[field.name] = field.toText(table.Get<int32_t>(i, row));
        break;
      case FieldKind::Integers:
        variables[field.name] = table.Get<std::vector<int32_t>>(i, row);
        break;
      case FieldKind::Text:
        // Fields that begin with "param" are left out, the paramName ones among them; the
        // parameters are already in under their own names.
        if (!field.name.starts_with("param")) variables[field.name] = table.Get<Text>(i, row).value_or("");
        break;
      default:
        break;
    }
  }
  return variables;
}

}  // namespace Database
