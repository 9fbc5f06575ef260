#include "engine/tables/Repository.h"

#include "engine/Log.h"

namespace Engine {

std::string TableMistake::ToText() const {
  std::string text = file;
  if (!row.empty()) text += ": " + row;
  if (!field.empty()) text += ": " + field;
  return text + ": " + what;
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
