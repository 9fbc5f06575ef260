#include "engine/tables/Table.h"

#include "engine/Errors.h"

namespace Engine {

Table::Table(TableSchema schema) : _schema(std::move(schema)) {
  for (const FieldSchema& field : _schema.fields) _columns.push_back(MakeColumn(field.kind));
  if (_schema.isKeyedByLevel) _levelField = FindField("level");
}

Table::Column Table::MakeColumn(FieldKind kind) {
  switch (kind) {
    case FieldKind::Name:
      return std::deque<std::string>();
    case FieldKind::Text:
      return std::deque<TableText>();
    case FieldKind::Integer:
    case FieldKind::Enumeration:
      return std::deque<int32_t>();
    case FieldKind::Float:
      return std::deque<float>();
    case FieldKind::Flag:
      return std::deque<bool>();
    case FieldKind::Integers:
      return std::deque<std::vector<int32_t>>();
    case FieldKind::Relation:
      return std::deque<Row*>();
    case FieldKind::Relations:
    case FieldKind::Nested:
      return std::deque<Rows>();
  }
  throw ArgumentError("unknown kind of field");
}

std::optional<int> Table::FindField(std::string_view name) const {
  for (size_t i = 0; i < _schema.fields.size(); ++i)
    if (_schema.fields[i].name == name) return static_cast<int>(i);
  return std::nullopt;
}

Row* Table::Find(RowId id) const {
  const auto found = _byId.find(id);
  return found == _byId.end() ? nullptr : found->second;
}

Row* Table::Find(std::string_view name) const {
  const auto found = _byName.find(name);
  return found == _byName.end() ? nullptr : _rows[found->second.front()].get();
}

Row* Table::Find(std::string_view name, int level) const {
  const auto found = _byName.find(name);
  if (found == _byName.end() || !_levelField) return nullptr;
  for (const int row : found->second)
    if (Get<int32_t>(*_levelField, row) == level) return _rows[row].get();
  return nullptr;
}

Rows Table::FindAll(std::string_view name, std::optional<int> level) const {
  Rows all;
  if (const auto found = _byName.find(name); found != _byName.end())
    for (const int row : found->second)
      if (!level || (_levelField && Get<int32_t>(*_levelField, row) == *level)) all.push_back(_rows[row].get());
  return all;
}

Rows Table::FindReferring(int field, const Row& target) const {
  const bool isList = _schema.fields[field].kind != FieldKind::Relation;
  Rows all;
  for (const auto& row : _rows) {
    const int index = row->GetIndex();
    const bool refers =
        isList ? std::ranges::count(Get<Rows>(field, index), &target) > 0 : Get<Row*>(field, index) == &target;
    if (refers) all.push_back(row.get());
  }
  return all;
}

RowId Table::IdOf(std::string_view key) const { return RowId::Of(fmt::format("{}/{}", GetName(), key)); }

RowId Table::FreshId(std::string_view origin) const {
  for (int i = 1;; ++i)
    if (const RowId id = IdOf(fmt::format("{}#{}", origin, i)); !_byId.contains(id)) return id;
}

Row& Table::Add(RowId id) {
  if (!id || _byId.contains(id)) throw ArgumentError(fmt::format("{} cannot have a row {}", GetName(), id.ToText()));
  for (Column& column : _columns) std::visit([](auto& values) { values.emplace_back(); }, column);
  Row& row = *_rows.emplace_back(_schema.make({*this, Count(), id}));
  _byId[id] = &row;
  _byName[""].push_back(row.GetIndex());
  RowAdded(row);
  return row;
}

void Table::Rename(const Row& row, std::string name) {
  std::string& stored = std::get<std::deque<std::string>>(_columns.front())[row.GetIndex()];
  const auto before = _byName.find(stored);
  std::erase(before->second, row.GetIndex());
  if (before->second.empty()) _byName.erase(before);
  std::vector<int>& same = _byName[name];
  same.insert(std::ranges::lower_bound(same, row.GetIndex()), row.GetIndex());
  stored = std::move(name);
}

}  // namespace Engine
