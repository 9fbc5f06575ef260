#pragma once
// The typed front of a table: how a row class declares its fields, and how its rows are found. It runs on the main
// thread only, and what it returns is good until the content unloads.

#include <functional>

#include "database/Row.h"

namespace Database {

// The loaded content.
Engine::Repository& repository();

namespace Detail {

template <class T>
inline constexpr std::string_view shortName = Engine::typeName<T>.substr(Engine::typeName<T>.rfind(':') + 1);

// The description of a field by the type of what it holds.
template <class T>
Engine::FieldSchema describe(std::string name, std::type_identity<T>) {
  using Engine::FieldKind;
  if constexpr (std::is_enum_v<T>) {
    constexpr bool isFlags = requires(T value) { has(value, value); };
    return {.name = std::move(name),
            .kind = FieldKind::Enumeration,
            .target = std::string(shortName<T>),
            .members = Engine::valueType<T>().names,
            .isFlags = isFlags,
            .toText = [](int32_t member) { return Core::ToString(static_cast<T>(member)); }};
  } else {
    constexpr FieldKind kind = std::is_same_v<T, bool>      ? FieldKind::Flag
                               : std::is_same_v<T, int32_t> ? FieldKind::Integer
                               : std::is_same_v<T, float>   ? FieldKind::Float
                               : std::is_same_v<T, Text>    ? FieldKind::Text
                                                            : FieldKind::Integers;
    static_assert(kind != FieldKind::Integers || std::is_same_v<T, std::vector<int32_t>>, "no field holds such values");
    return {std::move(name), kind};
  }
}
template <class T>
Engine::FieldSchema describe(std::string name, std::type_identity<T*>) {
  return {std::move(name), Engine::FieldKind::Relation, std::string(shortName<T>)};
}
template <class T>
Engine::FieldSchema describe(std::string name, std::type_identity<std::vector<T*>>) {
  return {std::move(name), Engine::FieldKind::Relations, std::string(shortName<T>)};
}
template <class T>
Engine::FieldSchema describe(std::string name, std::type_identity<Nested<T>>) {
  return {std::move(name), Engine::FieldKind::Nested, std::string(shortName<T>)};
}

}  // namespace Detail

// One line a field, in the order of the schema. After the name may stand what content is held to:
//   FIELD(float, dropChance, .min = 0, .max = 1)
#define FIELD(Type, field, ...)                                                                    \
  static inline const ::Database::Field<Type> field##Field = Declare<Type>(#field, {__VA_ARGS__}); \
  decltype(auto) field() const { return Read(field##Field); }

// Room for free-form named parameters.
#define PARAMETERS(count) static inline const ::Database::Slots slots = DeclareSlots(count);

struct Slots {
  int first, count;

  Field<Text> Name(int i) const { return {first + 2 * i}; }
  Field<Text> Value(int i) const { return {first + 2 * i + 1}; }
};

// Row classes that declare fields derive from this, T being the class itself.
template <class T>
class Schema : public Row {
 public:
  using Row::Row;

  static std::vector<Engine::FieldSchema>& Fields() {
    static std::vector<Engine::FieldSchema> fields{{"name", Engine::FieldKind::Name}};
    return fields;
  }

 protected:
  template <class F>
  static Field<F> Declare(const char* name, const Engine::FieldRules& rules = {}) {
    Engine::FieldSchema field = Detail::describe(name, std::type_identity<F>());
    field.rules = rules;
    Fields().push_back(std::move(field));
    return {static_cast<int>(Fields().size()) - 1};
  }
  static Slots DeclareSlots(int count) {
    const auto first = static_cast<int>(Fields().size());
    for (int i = 1; i <= count; ++i) {
      Fields().push_back({fmt::format("paramName{}", i), Engine::FieldKind::Text});
      Fields().push_back({fmt::format("paramValue{}", i), Engine::FieldKind::Text});
    }
    return {first, count};
  }
};

template <class T>
class Table : public Schema<T> {
 public:
  using Schema<T>::Schema;
  using Predicate = std::function<bool(T&)>;       // may be absent: every row passes
  using Comparison = std::function<bool(T&, T&)>;  // the first comes before the second; absent: table order

  // Null, and logged, while no content is loaded.
  static Engine::Table* MetaDefault() {
    static Engine::Table* table = nullptr;
    if (!table) table = repository().FindTable(Engine::Repository::IdOf(Detail::shortName<T>), [] { table = nullptr; });
    return table;
  }

  static int CountEntities() { return MetaDefault()->Count(); }
  static T* GetEntity(RowId id) { return Cast(MetaDefault()->Find(id)); }
  static T* GetEntity(int index) { return Cast(&MetaDefault()->At(index)); }
  static T* GetEntity(std::string_view name) { return Cast(MetaDefault()->Find(name)); }
  static T* GetEntity(const char* name) { return GetEntity(std::string_view(name)); }
  // The row, or an error that names what was asked for.
  static T& Require(std::string_view name) {
    if (T* row = GetEntity(name)) return *row;
    throw Engine::KeyNotFoundError(fmt::format("The table {} has no row \"{}\"", Detail::shortName<T>, name));
  }
  static T& Require(RowId id) {
    if (T* row = GetEntity(id)) return *row;
    throw Engine::KeyNotFoundError(fmt::format("The table {} has no row {}", Detail::shortName<T>, id.ToText()));
  }

  static T* FindEntity(const Predicate& passes = {}) {
    for (int i = 0; i < CountEntities(); ++i)
      if (T* row = GetEntity(i); !passes || passes(*row)) return row;
    return nullptr;
  }
  static std::vector<T*> FindEntities(const Predicate& passes = {}, const Comparison& isBefore = {}) {
    std::vector<T*> list;
    const int count = CountEntities();
    for (int i = 0; i < count; ++i)
      if (T* row = GetEntity(i); !passes || passes(*row)) list.push_back(row);
    if (isBefore) std::ranges::stable_sort(list, [&](T* a, T* b) { return isBefore(*a, *b); });
    return list;
  }
  static void ForEachEntity(const std::function<void(T&)>& action, const Predicate& passes = {},
                            const Comparison& isBefore = {}) {
    for (T* row : FindEntities(passes, isBefore)) action(*row);
  }

  // The rows whose relation leads to `target`, or nothing.
  template <class F>
  static std::optional<std::vector<T*>> GetRelated(Field<F> relation, const Row& target) {
    const Engine::Rows rows = MetaDefault()->FindReferring(relation.index, target);
    return rows.empty() ? std::nullopt : std::optional(Cast(rows));
  }

  // Adds a row, its fields empty.
  static T& New(RowId id) { return static_cast<T&>(MetaDefault()->Add(id)); }
  static T& New() { return New(MetaDefault()->FreshId("new")); }

 protected:
  static T* Cast(Engine::Row* row) { return static_cast<T*>(row); }
  static std::vector<T*> Cast(const Engine::Rows& rows) {
    std::vector<T*> typed;
    for (Engine::Row* row : rows) typed.push_back(Cast(row));
    return typed;
  }
};

// Rows of one name differ in their level.
template <class T>
class KeyedTable : public Table<T> {
 public:
  using Table<T>::Table;
  static constexpr bool isKeyedByLevel = true;

  static T* GetEntityByKeyNameAndLevel(std::string_view name, int level) {
    return Table<T>::Cast(Table<T>::MetaDefault()->Find(name, level));
  }
  static T* GetEntityByKeyNameAndLevel(std::string_view name) { return Table<T>::GetEntity(name); }
  static std::vector<T*> GetEntitiesByKeyNameAndLevel(std::string_view name, std::optional<int> level = std::nullopt) {
    return Table<T>::Cast(Table<T>::MetaDefault()->FindAll(name, level));
  }
};

}  // namespace Database
