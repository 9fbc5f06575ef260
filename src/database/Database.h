#pragma once
// The game's content as a whole.

#include "database/Tables.h"

namespace Database {

// Reads the tables of that folder in place of what was loaded, and tells every mistake in them.
std::vector<Engine::TableMistake> Load(const std::filesystem::path& folder);

// Makes the working copies of all rows that have none yet.
void InitUnmanagedParameters();

}  // namespace Database
