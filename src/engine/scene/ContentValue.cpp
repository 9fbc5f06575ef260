#include "engine/scene/ContentValue.h"

#include <charconv>

#include <nlohmann/json.hpp>

#include "engine/draw/Colour.h"
#include "engine/scene/Editor.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace Engine {
namespace {

using Json = nlohmann::ordered_json;

const Json& json(const void* value) { return *static_cast<const Json*>(value); }

template <class N>
std::optional<N> parse(std::string_view text) {
  N number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace

bool ContentValue::IsNull() const { return json(_json).is_null(); }
bool ContentValue::IsFlag() const { return json(_json).is_boolean(); }
bool ContentValue::IsNumber() const { return json(_json).is_number(); }
bool ContentValue::IsText() const { return json(_json).is_string(); }
bool ContentValue::IsList() const { return json(_json).is_array(); }
bool ContentValue::IsDictionary() const { return json(_json).is_object(); }

bool ContentValue::AsFlag() const {
  if (!IsFlag()) Fail("true or false is expected");
  return json(_json).get<bool>();
}

double ContentValue::AsNumber() const {
  if (IsNumber()) {
    const auto number = json(_json).get<double>();
    if (std::abs(number) > std::numeric_limits<float>::max()) Fail("the number is too large");
    return number;
  }
  // JSON has no other way to write these.
  if (IsText() && AsText() == "infinity") return std::numeric_limits<double>::infinity();
  if (IsText() && AsText() == "-infinity") return -std::numeric_limits<double>::infinity();
  Fail("a number is expected");
}

int64_t ContentValue::AsInteger(int64_t least, int64_t most) const {
  const Json& value = json(_json);
  if (!value.is_number_integer()) Fail("a whole number is expected");
  const bool tooLarge = value.is_number_unsigned() && value.get<uint64_t>() > static_cast<uint64_t>(INT64_MAX);
  const auto number = value.get<int64_t>();
  if (tooLarge || number < least || number > most) {
    Fail(fmt::format("a whole number from {} to {} is expected", least, most));
  }
  return number;
}

const std::string& ContentValue::AsText() const {
  if (!IsText()) Fail("a text is expected");
  return json(_json).get_ref<const std::string&>();
}

size_t ContentValue::Count() const {
  if (!IsList() && !IsDictionary()) Fail("a list or dictionary is expected");
  return json(_json).size();
}

ContentValue ContentValue::operator[](size_t index) const {
  const Json& value = json(_json);
  return {value.is_array() ? &value[index] : &std::next(value.begin(), static_cast<ptrdiff_t>(index)).value(), *this,
          index};
}

std::string_view ContentValue::KeyAt(size_t index) const {
  if (!IsDictionary()) Fail("a dictionary is expected");
  return std::next(json(_json).begin(), static_cast<ptrdiff_t>(index)).key();
}

std::optional<ContentValue> ContentValue::Find(std::string_view key) const {
  if (!IsDictionary()) Fail("a dictionary is expected");
  const Json& value = json(_json);
  const auto found = value.find(key);
  if (found == value.end()) return std::nullopt;
  return ContentValue(&*found, *this, static_cast<size_t>(std::distance(value.begin(), found)));
}

void ContentValue::RequireKeysOf(std::initializer_list<std::string_view> known) const {
  for (size_t i = 0; i < Count(); ++i)
    if (std::ranges::find(known, KeyAt(i)) == known.end()) (*this)[i].Fail("there is no such field");
}

SceneObject* ContentValue::AsObject() const {
  if (IsNull()) return nullptr;
  const std::string& text = AsText();
  if (!text.starts_with('@')) {
    const Template& file = AsAsset<Template>();
    if (!file.HasOriginal()) Fail("a template cannot refer to one that contains it");
    SceneObject& original = file.GetOriginal();
    // A copy would take such a reference for one to itself.
    if (&original == _source.FindObject("root")) Fail("a template cannot refer to itself");
    return &original;
  }
  return &FindObject(std::string_view(text).substr(1));
}

SceneObject& ContentValue::FindObject(std::string_view path) const {
  if (SceneObject* object = _source.FindObject(path)) return *object;
  Fail(fmt::format("there is no object \"{}\" in this file", path));
}

std::string ContentValue::GetPlace() const {
  std::string place;
  const ContentValue* value = this;
  for (; value->_parent; value = value->_parent) {
    const std::string key = json(value->_parent->_json).is_array() ? fmt::format("[{}]", value->_index)
                                                                   : std::string(value->_parent->KeyAt(value->_index));
    place = place.empty() || place.starts_with('[') ? key + place : key + "." + place;
  }
  return place.empty() ? std::string(_source.GetFile()) : fmt::format("{}: {}", _source.GetFile(), place);
}

void ContentValue::Fail(std::string_view what) const { throw ContentError(fmt::format("{}: {}", GetPlace(), what)); }

void readContent(const ContentValue& value, glm::vec4& to) {
  if (!value.IsText()) return Detail::readNumbers(value, &to.x, 4);
  const auto colour = parseColour(value.AsText());
  if (!colour) value.Fail("a colour is expected, as \"#rrggbb\" or \"#rrggbbaa\"");
  to = *colour;
}

void Detail::readNumbers(const ContentValue& value, float* to, size_t count) {
  if (!value.IsList() || value.Count() != count) value.Fail(fmt::format("a list of {} numbers is expected", count));
  for (size_t i = 0; i < count; ++i) to[i] = static_cast<float>(value[i].AsNumber());
}

int64_t Detail::readMember(const ContentValue& value, std::string_view text,
                           std::span<const EnumMember<int32_t>> members, bool flags) {
  const auto number = [&](std::string_view name) {
    for (const auto& member : members)
      if (member.name == name) return member.value;
    std::string all;
    for (const auto& member : members) all += fmt::format("{}{}", all.empty() ? "" : ", ", member.name);
    value.Fail(fmt::format("\"{}\" is none of: {}", name, all));
  };
  if (!flags) return number(text);
  int32_t sum = 0;
  for (std::string_view rest = text; !rest.empty();) {
    const size_t comma = rest.find(',');
    sum |= number(trimmed(rest.substr(0, comma)));
    rest.remove_prefix(comma == rest.npos ? rest.size() : comma + 1);
  }
  return sum;
}

int64_t Detail::readIntegerKey(const ContentValue& value, size_t index, int64_t least, int64_t most) {
  const auto number = parse<int64_t>(value.KeyAt(index));
  if (!number || *number < least || *number > most) value[index].Fail("the key is no whole number that fits");
  return *number;
}

void Detail::failOnUnknownKey(const ContentValue& value, bool (*isKnown)(std::string_view key)) {
  for (size_t i = 0; i < value.Count(); ++i)
    if (!isKnown(value.KeyAt(i))) value[i].Fail("there is no such field");
  value.Fail("a field is written twice");
}

double Detail::parseNumber(const ContentValue& value, std::string_view text, double least, double most, bool isWhole) {
  const auto number = parse<double>(text);
  if (number && *number >= least && *number <= most && (!isWhole || *number == std::trunc(*number))) return *number;
  value.Fail(fmt::format("the operation takes a {}, not \"{}\"", isWhole ? "whole number" : "number", text));
}

bool Detail::parseFlag(const ContentValue& value, std::string_view text) {
  if (text == "true" || text == "false") return text == "true";
  value.Fail(fmt::format("the operation takes true or false, not \"{}\"", text));
}

}  // namespace Engine
