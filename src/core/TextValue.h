#pragma once
// The values that texts of the game can show by name: `{count}` in a text takes the variable "count".

#include <map>
#include <string>
#include <variant>
#include <vector>

#include "core/EnumUtils.h"
#include "core/UnmanagedParameter.h"

namespace Core {

struct TextValue {
  std::variant<int32_t, float, bool, std::string, std::vector<int32_t>> content;

  TextValue() = default;
  TextValue(std::string text) : content(std::move(text)) {}
  TextValue(std::string_view text) : content(std::string(text)) {}
  TextValue(const char* text) : content(std::string(text)) {}
  TextValue(std::vector<int32_t> list) : content(std::move(list)) {}
  TextValue(bool value) : content(value) {}
  template <std::integral T>
  TextValue(T value) : content(static_cast<int32_t>(value)) {}
  template <std::floating_point T>
  TextValue(T value) : content(static_cast<float>(value)) {}
  template <Engine::NamedEnum E>
  TextValue(E value) : content(ToString(value)) {}
  template <class T>
  TextValue(const UnmanagedParameter<T>& parameter) : TextValue(parameter.Get()) {}
  template <class T>
  TextValue(const UnmanagedEnum<T>& value) : TextValue(value.Get()) {}

  bool operator==(const TextValue&) const = default;
};

using TextVariables = std::map<std::string, TextValue, std::less<>>;

}  // namespace Core
