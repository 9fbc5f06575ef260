#include "engine/tables/Repository.h"

#include "engine/Log.h"

namespace Engine {

std::string TableMistake::ToText() const {
  std::string text = file;
  if (!row.empty()) text += ": " + row;
  if (!field.empty()) text += ": " + field;
  return text + ": " + what;
}

// "fireball: sounds 1" of "fireball@2: sounds 1"
static std::string withoutLevel(std::string row) {
  if (const size_t at = row.find('@'); at != row.npos) row.erase(at, row.find_first_not_of("0123456789", at + 1) - at);
  return row;
}

std::vector<TableMistake> toldOnce(std::vector<TableMistake> mistakes) {
  std::vector<TableMistake> told;
  for (TableMistake& mistake : mistakes) {
    const auto isIt = [&, row = withoutLevel(mistake.row)](const TableMistake& other) {
      return other.file == mistake.file && other.field == mistake.field && other.what == mistake.what &&
             withoutLevel(other.row) == row;
    };
    if (const auto same = std::ranges::find_if(told, isIt); same == told.end()) {
      told.push_back(std::move(mistake));
    } else {
      same->row = withoutLevel(same->row);
    }
  }
  return told;
}

void Repository::Define(TableSchema schema) { _tables.push_back(std::make_unique<Table>(std::move(schema))); }

Table* Repository::FindTable(RowId id, std::function<void()> onUnload) {
  for (const auto& table : _tables)
    if (IdOf(table->GetName()) == id) {
      _onUnload.push_back(std::move(onUnload));
      return table.get();
    }
  Log::error("There is no table {} in the loaded content", id.ToText());
  return nullptr;
}

Table* Repository::FindTable(std::string_view name) const {
  for (const auto& table : _tables)
    if (table->GetName() == name) return table.get();
  return nullptr;
}

void Repository::Unload() {
  for (const auto& forget : std::exchange(_onUnload, {})) forget();
  _tables.clear();
}

}  // namespace Engine
