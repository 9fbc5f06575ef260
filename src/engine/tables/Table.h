#pragma once
// One table of the game's content: rows in a fixed order, and a column of values for each field. Rows are found by
// identifier, place, name, or name and level. They are never deleted, and neither they nor their values move when rows
// are added, so plain pointers to them are good until the repository unloads.

#include <deque>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/Enum.h"
#include "engine/Event.h"
#include "engine/Reflection.h"
#include "engine/tables/RowId.h"

namespace Engine {

class Row;
class Table;

using TableText = std::optional<std::string>;  // may be absent, which differs from empty
using Rows = std::vector<Row*>;

enum class FieldKind : uint8_t {
  Name,
  Text,
  Integer,
  Float,
  Flag,
  Enumeration,
  Integers,
  Relation,   // one row of another table, or none
  Relations,  // rows of another table, in order
  Nested      // rows of a table whose rows each belong to one row of this one
};

// What content may write into a field.
struct FieldRules {
  float min = std::numeric_limits<float>::lowest();
  float max = std::numeric_limits<float>::max();
  bool isRequired = false;
};

struct FieldSchema {
  std::string name;
  FieldKind kind;
  std::string target = {};                            // the table that the field leads to, or its enumeration
  std::span<const EnumMember<int32_t>> members = {};  // of an enumeration
  bool isFlags = false;                               // its members may be combined
  std::string (*toText)(int32_t member) = nullptr;    // how texts show its values
  FieldRules rules = {};
};

// Where a row stands; every row class is made from it.
struct RowPlace {
  Table& table;
  int index;
  RowId id;
};

struct TableSchema {
  std::string name;
  std::vector<FieldSchema> fields;  // the first is the name
  std::unique_ptr<Row> (*make)(const RowPlace&);
  std::string owner = {};       // of a nested table: the table it belongs to, and the field that leads back there
  bool isKeyedByLevel = false;  // rows of one name differ in their field "level"
  // Named parameters that hold the identifier of a row, by the table of that row.
  std::map<std::string, std::string, std::less<>> rowParameters = {};
};

class Row {
 public:
  explicit Row(const RowPlace& place) : _place(place) {}
  Row(const Row&) = delete;
  virtual ~Row() = default;

  RowId GetId() const { return _place.id; }
  int GetIndex() const { return _place.index; }
  Table& GetTable() const { return _place.table; }

 private:
  RowPlace _place;
};

class Table {
 public:
  Event<Row&> RowAdded;

  explicit Table(TableSchema schema);

  const TableSchema& GetSchema() const { return _schema; }
  const std::string& GetName() const { return _schema.name; }
  std::optional<int> FindField(std::string_view name) const;

  int Count() const { return static_cast<int>(_rows.size()); }
  Row& At(int index) const { return *_rows.at(index); }
  Row* Find(RowId id) const;
  // Of several rows with that name, or name and level, the first.
  Row* Find(std::string_view name) const;
  Row* Find(std::string_view name, int level) const;
  Rows FindAll(std::string_view name, std::optional<int> level = std::nullopt) const;
  // The rows whose relation leads to that row.
  Rows FindReferring(int field, const Row& target) const;

  // Adds a row at the end, its fields empty.
  Row& Add(RowId id);
  // The identifier that follows from a name, or from name and level: "fireball@2".
  RowId IdOf(std::string_view key) const;
  // An identifier that no row has yet. It follows from the text, so that it means the same in every run of the program.
  RowId FreshId(std::string_view origin) const;
  void Rename(const Row& row, std::string name);

  // The value of a field: std::string for the name, TableText, int32_t (enumerations too), float, bool,
  // std::vector<int32_t>, Row* or Rows.
  template <class T>
  const T& Get(int field, int row) const {
    return std::get<std::deque<T>>(_columns[field])[row];
  }
  template <class T>
  T& Edit(int field, int row) {
    static_assert(!std::is_same_v<T, std::string>, "names are changed by Rename");
    return std::get<std::deque<T>>(_columns[field])[row];
  }

 private:
  using Column = std::variant<std::deque<std::string>, std::deque<TableText>, std::deque<int32_t>, std::deque<float>,
                              std::deque<bool>, std::deque<std::vector<int32_t>>, std::deque<Row*>, std::deque<Rows>>;
  static Column MakeColumn(FieldKind kind);

  TableSchema _schema;
  std::optional<int> _levelField;
  std::vector<Column> _columns;
  std::vector<std::unique_ptr<Row>> _rows;
  std::unordered_map<RowId, Row*, KeyHash> _byId;
  std::map<std::string, std::vector<int>, std::less<>> _byName;  // in the order of the rows
};

}  // namespace Engine
