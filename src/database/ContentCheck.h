#pragma once
// Tells what in the loaded content would fail or mislead later: rows that code finds by name, named parameters that a
// mechanic cannot do without or does not know, levels that nobody can win.

#include "database/Database.h"

namespace Database {

std::vector<Engine::TableMistake> CheckContent();

}  // namespace Database
