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

}  // namespace Detail

// A row class begins with FIELDS and the name of its base, then has one line a field, in the order of the schema. After
// the name may stand what content is held to:
//   FIELD(float, dropChance, .min = 0, .max = 1)
// Only the place of a field is known to whoever reads it; its description is compiled once, with the schema.
#define FIELDS(Base) \
  using Base::Base;  \
  static constexpr int FIRST_FIELD = __COUNTER__;

#define FIELD(Type, field, ...)                                                           \
  static constexpr ::Database::Field<Type> field##Field{__COUNTER__ - FIRST_FIELD};       \
  decltype(auto) field() const { return Read(field##Field); }                             \
  template <class Schema>                                                                 \
  static void Describe(std::integral_constant<int, field##Field.index>, Schema& schema) { \
    schema.template Add<Type>(#field, Engine::FieldRules{__VA_ARGS__});                   \
  }

// Room for free-form named parameters, behind the fields.
#define PARAMETERS(count) static constexpr int PARAMETER_COUNT = count;

template <class T>
class Table : public Row {
 public:
  using Row::Row;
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
  // Saved runs ask by the name that a row had then. If it was renamed since, its identifier still follows from that.
  static T* GetEntity(std::string_view name) {
    const Engine::Table& table = *MetaDefault();
    Engine::Row* row = table.Find(name);
    return Cast(row ? row : table.Find(table.IdOf(name)));
  }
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
