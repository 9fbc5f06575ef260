#pragma once
// What every row of the game's content can do, whatever its table. A field is declared by one line, FIELD(float,
// speed), which gives the row class
//   speed()      what the game reads: for numbers, flags and enumerations the row's working copy, returned as a copy
//   speedField   the handle of the field: Stored(speedField) is the value as the content has it
// Working copies and named parameters are made by InitUnmanagedParameters, once for every row at start-up.

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/EnumUtils.h"
#include "core/Global.h"
#include "core/TextValue.h"
#include "core/UnmanagedParameter.h"
#include "engine/Errors.h"
#include "engine/tables/Repository.h"

namespace Database {

using namespace Global;
using Core::Num;
using Core::Num2;
using Core::NumBool;
using Core::NumInt;
using Core::UnmanagedEnum;
using Core::UnmanagedParameter;
using Engine::RowId;
using Text = Engine::TableText;

// Rows marked for this device class are passed over wherever rows are gathered.
inline constexpr DBPlatformType EXCLUDED_PLATFORM = DBPlatformType::Strong;

template <class T>
struct Nested {};  // the type of a field that holds the rows this one owns

// T is what is stored: int32_t, float, bool, an enumeration, std::vector<int32_t>, Text, U* (a related row),
// std::vector<U*> or Nested<U>.
template <class T>
struct Field {
  int index;
};

class Row : public Engine::Row {
 public:
  using Engine::Row::Row;

  const std::string& name() const { return GetTable().Get<std::string>(0, GetIndex()); }

  template <class T>
  T Stored(Field<T> field) const {
    if constexpr (std::is_enum_v<T>) {
      return static_cast<T>(GetTable().Get<int32_t>(field.index, GetIndex()));
    } else {
      return GetTable().Get<T>(field.index, GetIndex());
    }
  }
  template <class T>
  void Store(Field<T> field, const T& value) {
    if constexpr (std::is_enum_v<T>) {
      GetTable().Edit<int32_t>(field.index, GetIndex()) = static_cast<int32_t>(value);
    } else {
      GetTable().Edit<T>(field.index, GetIndex()) = value;
    }
  }
  template <class T>
  void Store(Field<std::vector<T*>> field, const std::vector<T*>& rows) {
    GetTable().Edit<Engine::Rows>(field.index, GetIndex()).assign(rows.begin(), rows.end());
  }
  template <class T>
  void Append(Field<std::vector<T*>> field, T& row) {
    GetTable().Edit<Engine::Rows>(field.index, GetIndex()).push_back(&row);
  }
  template <class T>
  void Remove(Field<std::vector<T*>> field, T& row) {
    std::erase(GetTable().Edit<Engine::Rows>(field.index, GetIndex()), &row);
  }

  // Does its work once; until then working copies are zero and no parameter can be read as a number or flag.
  void InitUnmanagedParameters();
  // Changes the row's own working copy, not what the content has.
  template <class T>
  void SetWorkingCopy(Field<T> field, T value) {
    if constexpr (std::is_enum_v<T>) {
      std::get<UnmanagedEnum<int32_t>>(_copies.at(field.index)).Set(static_cast<int32_t>(value));
    } else {
      std::get<UnmanagedParameter<T>>(_copies.at(field.index)).Set(value);
    }
  }

  // Named parameters. Readers without a default raise an error that names the key and the table.
  Text GetParameter(std::string_view key);
  std::vector<std::string> GetParameterNames();
  int32_t GetInt(std::string_view key, std::optional<int32_t> otherwise = std::nullopt) const;
  float GetFloat(std::string_view key, std::optional<float> otherwise = std::nullopt) const;
  glm::vec2 GetFloat2(std::string_view key, std::optional<glm::vec2> otherwise = std::nullopt) const;
  bool GetBool(std::string_view key, std::optional<bool> otherwise = std::nullopt) const;
  std::string GetString(std::string_view key, Text otherwise = std::nullopt);
  // Member names joined by '|'; what is no member counts as 0.
  template <class E>
  E GetEnum(std::string_view key, std::optional<E> otherwise = std::nullopt, bool ignoreCase = false) {
    const Text text = otherwise ? GetParameter(key) : GetString(key);
    return text ? Core::ToEnum<E>(*text, '|', ignoreCase) : *otherwise;
  }

  // What texts about this row can show by name: its named parameters and the stored values of its fields; the custom
  // ones are the named parameters alone. The row keeps the dictionary that is asked for first and returns it from both,
  // and callers may add to it.
  Core::TextVariables& GetLocalizationParameters();
  Core::TextVariables& GetCustomLocalizationParameters();

 protected:
  // What the accessors of fields return.
  template <class T>
  requires std::is_arithmetic_v<T> UnmanagedParameter<T> Read(Field<T> field)
  const {
    const auto* copy = FindCopy<UnmanagedParameter<T>>(field.index);
    return copy ? *copy : UnmanagedParameter<T>();
  }
  template <class T>
  requires std::is_enum_v<T> UnmanagedEnum<T> Read(Field<T> field)
  const {
    const auto* copy = FindCopy<UnmanagedEnum<int32_t>>(field.index);
    return copy ? static_cast<T>(copy->Get()) : T{};
  }
  std::vector<NumInt> Read(Field<std::vector<int32_t>> field) const {
    const auto* copy = FindCopy<std::vector<NumInt>>(field.index);
    return copy ? *copy : std::vector<NumInt>();
  }
  const Text& Read(Field<Text> field) const { return GetTable().Get<Text>(field.index, GetIndex()); }
  template <class T>
  T* Read(Field<T*> field) const {
    return static_cast<T*>(GetTable().Get<Engine::Row*>(field.index, GetIndex()));
  }
  // Nothing rather than an empty list.
  template <class T>
  std::optional<std::vector<T*>> Read(Field<std::vector<T*>> field) const {
    return ReadRows<T>(field.index);
  }
  template <class T>
  std::optional<std::vector<T*>> Read(Field<Nested<T>> field) const {
    return ReadRows<T>(field.index);
  }

  bool HasLocalizationParameters() const { return _localizationParameters.has_value(); }

 private:
  using Copy = std::variant<std::monostate, NumInt, Num, NumBool, UnmanagedEnum<int32_t>, std::vector<NumInt>>;

  struct Parameter {
    std::string name;
    Text text;
    // Each way in which the text can be read.
    std::optional<Num> asFloat;
    std::optional<Num2> asFloat2;
    std::optional<NumInt> asInt;
    std::optional<NumBool> asBool;
  };

  template <class T>
  const T* FindCopy(int field) const {
    return _copies.empty() ? nullptr : std::get_if<T>(&_copies[field]);
  }
  template <class T>
  std::optional<std::vector<T*>> ReadRows(int field) const {
    const Engine::Rows& rows = GetTable().Get<Engine::Rows>(field, GetIndex());
    if (rows.empty()) return std::nullopt;
    std::vector<T*> typed;
    for (Engine::Row* row : rows) typed.push_back(static_cast<T*>(row));
    return typed;
  }
  void ReadParameterNames();
  const Parameter* FindParameter(std::string_view key) const;
  [[noreturn]] void FailParameter(std::string_view key, std::string_view type) const;
  template <class T>
  T GetNumber(std::string_view key, std::optional<T> otherwise, std::optional<UnmanagedParameter<T>> Parameter::*as,
              std::string_view type) const;

  bool _unmanagedInitialized = false;
  std::vector<Copy> _copies;  // by field
  std::optional<std::vector<Parameter>> _parameters;
  std::optional<Core::TextVariables> _localizationParameters;
};

}  // namespace Database
