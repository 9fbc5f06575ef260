#pragma once
// What a type of value is, readable while the program runs: `valueType<T>()` names it and leads to its fields, members
// or elements. One description serves every table-driven reader and writer (dumps, saves, content), so that their code
// is compiled once, not once a type.

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/Enum.h"
#include "engine/Errors.h"
#include "engine/Reflection.h"

namespace Engine {

// A wrapped value is a class that stands for one simpler value, which `at` reads.
enum class ValueKind : uint8_t { Bool, Integer, Float, Text, Enumeration, Struct, List, Wrapped, Opaque };

struct ValueType;

// How a structure is written to a save, where that doesn't follow from its fields.
struct SavedAs {
  enum Form : uint8_t {
    ByCount,  // no field gives an empty list, one field a list of one, more a map by field names
    List,
    Map,
    Tuple,   // a list that is refused when its length is another one
    Alone,   // the one field, with nothing round it
    Number,  // the same, of a modifiable number only the current value
    Entry,   // key and value: a list of these is a map
    Never
  } form = ByCount;
  int fields = 255;            // so many are saved; the others come last
  bool keepsDefaults = false;  // fields that a save lacks stay as declared; else they are empty
};
#define SAVED(Form, ...) static constexpr ::Engine::SavedAs savedAs{::Engine::SavedAs::Form __VA_OPT__(, ) __VA_ARGS__};

struct ValueField {
  std::string_view name;
  size_t offset;  // bytes from the start of the owner
  const ValueType* type;

  const void* In(const void* owner) const { return static_cast<const char*>(owner) + offset; }
  void* In(void* owner) const { return static_cast<char*>(owner) + offset; }
};

struct ValueType {
  std::string_view name;  // the full C++ name
  ValueKind kind = ValueKind::Opaque;
  size_t size = 0;
  bool isSigned = true;                        // Integer
  std::span<const ValueField> fields;          // Struct, in the order of declaration
  SavedAs saved;                               // Struct
  std::span<const EnumMember<int32_t>> names;  // Enumeration
  const ValueType* element = nullptr;          // List, Wrapped
  size_t (*count)(const void* list) = nullptr;
  const void* (*at)(const void* list, size_t index) = nullptr;
  void* (*resize)(void* list, size_t count) = nullptr;  // returns the first element, or nothing when there is none
  bool (*isNone)(const void* list) = nullptr;           // where having no list differs from having an empty one
  void (*afterReading)(void* value) = nullptr;          // completes a value whose parts were read from a save

  // Integers of any width, enumerations included.
  int64_t ReadInteger(const void* value) const;
  void WriteInteger(void* value, int64_t number) const;
};

template <class T>
const ValueType& valueType();

namespace Detail {

template <class T>
inline constexpr bool isVector = false;
template <class T, class Allocator>
inline constexpr bool isVector<std::vector<T, Allocator>> = true;
template <class T>
inline constexpr bool isArray = false;
template <class T, size_t N>
inline constexpr bool isArray<std::array<T, N>> = true;

template <class E>
std::span<const EnumMember<int32_t>> enumNames() {
  static const auto names = [] {
    std::array<EnumMember<int32_t>, enumMembers<E>.size()> all;
    for (size_t i = 0; i < all.size(); ++i)
      all[i] = {enumMembers<E>[i].name, static_cast<int32_t>(enumMembers<E>[i].value)};
    return all;
  }();
  return names;
}

template <class T>
std::span<const ValueField> structFields() {
  if constexpr (fieldCount<T> == 0) {
    return {};
  } else {
    static const auto table = [] {
      const auto sample = std::make_unique<T>();
      std::array<ValueField, fieldCount<T>> all;
      size_t i = 0;
      forEachField(*sample, [&]<class F>(std::string_view name, F& field) {
        const auto* start = reinterpret_cast<const char*>(sample.get());
        all[i++] = {name, static_cast<size_t>(reinterpret_cast<const char*>(&field) - start), &valueType<F>()};
      });
      return all;
    }();
    return table;
  }
}

// A class that is no more than its one vector.
template <class T, auto Elements>
void describeList(ValueType& type) {
  using Vector = std::remove_reference_t<decltype(std::declval<T&>().*Elements)>;
  const ValueType& plain = valueType<Vector>();
  type.kind = ValueKind::List;
  type.element = plain.element;
  type.count = [](const void* list) { return (static_cast<const T*>(list)->*Elements).size(); };
  type.at = [](const void* list, size_t index) -> const void* {
    return &(static_cast<const T*>(list)->*Elements)[index];
  };
  type.resize = [](void* list, size_t count) -> void* {
    auto& elements = static_cast<T*>(list)->*Elements;
    elements.resize(count);
    return elements.data();
  };
}

inline std::span<const ValueField> vectorFields(size_t count) {
  static const ValueField table[] = {
      {"x", 0, &valueType<float>()}, {"y", 4, &valueType<float>()}, {"z", 8, &valueType<float>()}};
  return std::span(table).first(count);
}

template <class T>
ValueType describe() {
  ValueType type{.name = typeName<T>, .size = sizeof(T)};
  if constexpr (requires { T::DescribeValue(type); }) {
    T::DescribeValue(type);
  } else if constexpr (std::is_same_v<T, bool>) {
    type.kind = ValueKind::Bool;
  } else if constexpr (std::is_integral_v<T>) {
    type.kind = ValueKind::Integer;
    type.isSigned = std::is_signed_v<T>;
  } else if constexpr (std::is_same_v<T, float>) {
    type.kind = ValueKind::Float;
  } else if constexpr (std::is_same_v<T, std::string>) {
    type.kind = ValueKind::Text;
  } else if constexpr (NamedEnum<T>) {
    type.kind = ValueKind::Enumeration;
    type.names = enumNames<T>();
  } else if constexpr (std::is_same_v<T, glm::vec2> || std::is_same_v<T, glm::vec3>) {
    type.kind = ValueKind::Struct;
    type.fields = vectorFields(sizeof(T) / sizeof(float));
  } else if constexpr (isVector<T> && !std::is_same_v<T, std::vector<bool>>) {
    type.kind = ValueKind::List;
    type.element = &valueType<typename T::value_type>();
    type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.at = [](const void* list, size_t index) -> const void* { return &(*static_cast<const T*>(list))[index]; };
    type.resize = [](void* list, size_t count) -> void* {
      auto& values = *static_cast<T*>(list);
      values.resize(count);
      return values.data();
    };
  } else if constexpr (isArray<T>) {
    type.kind = ValueKind::List;
    type.element = &valueType<typename T::value_type>();
    type.count = [](const void*) { return std::tuple_size_v<T>; };
    type.at = [](const void* list, size_t index) -> const void* { return &(*static_cast<const T*>(list))[index]; };
    type.resize = [](void* list, size_t count) -> void* {
      if (count != std::tuple_size_v<T>) throw ArgumentError("This list has a fixed length");
      return static_cast<T*>(list)->data();
    };
  } else if constexpr (Reflected<T>) {
    type.kind = ValueKind::Struct;
    type.fields = structFields<T>();
    if constexpr (requires { T::savedAs; }) type.saved = T::savedAs;
    if constexpr (requires(T & value) { value.AfterReading(); })
      type.afterReading = [](void* value) { static_cast<T*>(value)->AfterReading(); };
  }
  return type;
}

}  // namespace Detail

template <class T>
const ValueType& valueType() {
  static const ValueType type = Detail::describe<T>();
  return type;
}

}  // namespace Engine
