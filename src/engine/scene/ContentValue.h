#pragma once
// One value of a content file on its way into a field. It knows where it stands, so that every mistake is told with
// file and key. `readContent(value, field)` fills any type of field; a type of its own says how by a free function
// `readContent(const ContentValue&, Type&)` beside it.

#include <array>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include <fmt/format.h>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/ValueType.h"
#include "engine/scene/Asset.h"
#include "engine/scene/Ref.h"

namespace Engine {

class Component;
class SceneObject;

class ContentValue {
 public:
  // Who finds what texts stand for while one file is read.
  struct Source {
    virtual ~Source() = default;
    virtual std::string_view GetFile() const = 0;
    virtual SceneObject* FindObject(std::string_view path) const = 0;  // "self", "body/arm"
  };

  ContentValue(const void* json, const Source& source) : _json(json), _source(source) {}

  bool IsNull() const;
  bool IsFlag() const;
  bool IsNumber() const;
  bool IsText() const;
  bool IsList() const;
  bool IsDictionary() const;

  bool AsFlag() const;
  double AsNumber() const;
  int64_t AsInteger(int64_t least, int64_t most) const;
  const std::string& AsText() const;

  // Lists and dictionaries. The elements may not outlive this value.
  size_t Count() const;
  ContentValue operator[](size_t index) const;
  std::string_view KeyAt(size_t index) const;
  std::optional<ContentValue> Find(std::string_view key) const;
  // Raises an error when there is a key beside these.
  void RequireKeysOf(std::initializer_list<std::string_view> known) const;

  // What a text refers to: "@body/arm" an object of this file, other texts the original at that address.
  SceneObject* AsObject() const;
  SceneObject& FindObject(std::string_view path) const;  // of this file: "self", "body/arm"
  template <class T>
  T& AsComponent() const;  // the object's first of that class or contract
  template <class T>
  const T& AsAsset() const;  // needs engine/scene/Assets.h

  // Where the value stands, as "Templates/Enemy.json: children[0].SpriteRenderer.sprite".
  std::string GetPlace() const;
  [[noreturn]] void Fail(std::string_view what) const;

 private:
  ContentValue(const void* json, const ContentValue& parent, size_t index)
      : _json(json), _source(parent._source), _parent(&parent), _index(index) {}

  const void* _json;
  const Source& _source;
  const ContentValue* _parent = nullptr;
  size_t _index = 0;
};

// For files that describe no objects.
class PlainSource final : public ContentValue::Source {
 public:
  explicit PlainSource(std::string file) : _file(std::move(file)) {}
  std::string_view GetFile() const override { return _file; }
  SceneObject* FindObject(std::string_view) const override { return nullptr; }

 private:
  const std::string _file;
};

namespace Detail {

template <class T, template <class...> class Family>
inline constexpr bool isOne = false;
template <template <class...> class Family, class... A>
inline constexpr bool isOne<Family<A...>, Family> = true;
template <class T>
inline constexpr bool isRef = isOne<T, Ref> || isOne<T, OptionalRef>;

template <class T>
concept Dictionary = requires {
  typename T::key_type;
  typename T::mapped_type;
};

// The members of an enumeration that stand in a text: one, or with flags "Shot, Fire".
int64_t readMember(const ContentValue& value, std::string_view text, std::span<const EnumMember<int32_t>> members,
                   bool flags);
template <class E>
void readMember(const ContentValue& value, std::string_view text, E& to) {
  constexpr bool flags = requires(E e) { has(e, e); };
  to = static_cast<E>(readMember(value, text, enumNames<E>(), flags));
}

void readNumbers(const ContentValue& value, float* to, size_t count);
int64_t readIntegerKey(const ContentValue& value, size_t index, int64_t least, int64_t most);
[[noreturn]] void failOnUnknownKey(const ContentValue& value, bool (*isKnown)(std::string_view key));

}  // namespace Detail

template <class T>
void readField(const ContentValue& value, T& to);

inline void readContent(const ContentValue& value, bool& to) { to = value.AsFlag(); }
inline void readContent(const ContentValue& value, std::string& to) { to = value.AsText(); }
inline void readContent(const ContentValue& value, glm::vec2& to) { Detail::readNumbers(value, &to.x, 2); }
inline void readContent(const ContentValue& value, glm::ivec2& to) {
  std::array<int, 2> numbers{};
  readField(value, numbers);
  to = {numbers[0], numbers[1]};
}
inline void readContent(const ContentValue& value, glm::vec3& to) { Detail::readNumbers(value, &to.x, 3); }
// Numbers from 0 to 1, or "#rrggbb" and "#rrggbbaa" for colours.
void readContent(const ContentValue& value, glm::vec4& to);

template <class K>
void readKey(const ContentValue& value, size_t index, K& to) {
  if constexpr (std::is_same_v<K, std::string>) {
    to = value.KeyAt(index);
  } else if constexpr (NamedEnum<K>) {
    Detail::readMember(value[index], value.KeyAt(index), to);
  } else {
    static_assert(std::is_integral_v<K>, "keys of dictionaries in content are texts, enumerations or whole numbers");
    to = static_cast<K>(
        Detail::readIntegerKey(value, index, std::numeric_limits<K>::min(), std::numeric_limits<K>::max()));
  }
}

// Fills one field of any type.
template <class T>
void readField(const ContentValue& value, T& to) {
  if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    // 64-bit unsigned values beyond the signed range are not written in content.
    constexpr int64_t most = sizeof(T) == 8 ? INT64_MAX : static_cast<int64_t>(std::numeric_limits<T>::max());
    to = static_cast<T>(value.AsInteger(static_cast<int64_t>(std::numeric_limits<T>::min()), most));
  } else if constexpr (std::is_floating_point_v<T>) {
    to = static_cast<T>(value.AsNumber());
  } else if constexpr (NamedEnum<T>) {
    Detail::readMember(value, value.AsText(), to);
  } else if constexpr (requires { readContent(value, to); }) {
    readContent(value, to);
  } else if constexpr (Detail::isRef<T>) {
    using Thing = std::remove_const_t<std::remove_pointer_t<decltype(to.Get())>>;
    if (value.IsNull()) {
      to = nullptr;
    } else if constexpr (std::is_same_v<Thing, SceneObject>) {
      to = value.AsObject();
    } else {
      to = &value.AsComponent<Thing>();
    }
  } else if constexpr (std::is_pointer_v<T>) {
    using Kind = std::remove_const_t<std::remove_pointer_t<T>>;
    static_assert(!std::is_same_v<Kind, SceneObject> && !std::is_base_of_v<Component, Kind>, "hold it as a Ref");
    to = value.IsNull() ? nullptr : &value.AsAsset<Kind>();
  } else if constexpr (Detail::isOne<T, std::optional>) {
    if (value.IsNull()) {
      to.reset();
    } else {
      readField(value, to.emplace());
    }
  } else if constexpr (Detail::isOne<T, std::vector>) {
    if (!value.IsList()) value.Fail("a list is expected");
    to.clear();
    for (size_t i = 0; i < value.Count(); ++i) {
      typename T::value_type element{};
      readField(value[i], element);
      to.push_back(std::move(element));
    }
  } else if constexpr (Detail::isArray<T>) {
    if (!value.IsList() || value.Count() != to.size()) value.Fail(fmt::format("a list of {} is expected", to.size()));
    for (size_t i = 0; i < to.size(); ++i) readField(value[i], to[i]);
  } else if constexpr (Detail::Dictionary<T>) {
    if (!value.IsDictionary()) value.Fail("a dictionary is expected");
    to.clear();
    for (size_t i = 0; i < value.Count(); ++i) {
      typename T::key_type key{};
      readKey(value, i, key);
      readField(value[i], to[std::move(key)]);
    }
  } else {
    static_assert(Reflected<T>, "content cannot fill a field of this type; give it a readContent");
    if (!value.IsDictionary()) value.Fail("a dictionary of fields is expected");
    size_t known = 0;
    forEachField(to, [&](std::string_view name, auto& field) {
      if (const auto written = value.Find(name)) {
        readField(*written, field);
        ++known;
      }
    });
    if (known == value.Count()) return;
    Detail::failOnUnknownKey(value, [](std::string_view key) {
      return []<size_t... I>(std::string_view wanted, std::index_sequence<I...>) {
        return ((fieldName<T, I> == wanted) || ...);
      }
      (key, std::make_index_sequence<fieldCount<T>>{});
    });
  }
}

template <class T>
T readAs(const ContentValue& value) {
  T result{};
  readField(value, result);
  return result;
}

}  // namespace Engine
