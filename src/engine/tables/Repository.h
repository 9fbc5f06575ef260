#pragma once
// All tables of the game's content, found by a fixed identifier or by name. `Read` fills them from a folder of JSON
// files, one a table. Whoever keeps a pointer to a table leaves a notice with `FindTable` that clears it.

#include <filesystem>
#include <functional>

#include "engine/tables/Table.h"

namespace Engine {

// A mistake in the content, for the person who wrote it.
struct TableMistake {
  std::string file;
  std::string row;    // "fireball@2"; empty where the file itself is meant
  std::string field;  // empty where the row itself is meant
  std::string what;
  bool hidesRows = false;  // none of the file's rows could be read

  std::string ToText() const;
};

// What is wrong with several levels of a row stands there once, without a level.
std::vector<TableMistake> toldOnce(std::vector<TableMistake> mistakes);

class Repository {
 public:
  // The identifier of a table follows from its name.
  static RowId IdOf(std::string_view table) { return RowId::Of(table); }

  void Define(TableSchema schema);
  // Null, and logged, for an unknown one.
  Table* FindTable(RowId id, std::function<void()> onUnload);
  Table* FindTable(std::string_view name) const;
  std::span<const std::unique_ptr<Table>> GetTables() const { return _tables; }  // in the order of their definition

  // Reads every file; what is wrong is left out and told.
  std::vector<TableMistake> Read(const std::filesystem::path& folder);
  void Unload();

 private:
  std::vector<std::unique_ptr<Table>> _tables;
  std::vector<std::function<void()>> _onUnload;
};

}  // namespace Engine
