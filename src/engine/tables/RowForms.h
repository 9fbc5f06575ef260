#pragma once
// The short forms in which rows are written. One written row may stand for many that are alike:
//   { "each": [["ice", "Ice"], ["fire", "Fire"]], "name": "{1} found", "tag": "{2}" }
// {1} is the first value of an entry, {2} the second; a text that is nothing else takes the value as it is, and
// {1:Joined} makes "LavaBurst" of "lava burst". Where an entry makes several rows, `rows` lists what each has besides:
//   { "each": ["ice", "fire"], "type": "Find",
//     "rows": [{ "name": "some {1}", "count": 1 }, { "name": "much {1}", "count": 9 }] }
//
// In tables whose rows have levels, one written row stands for all levels of a name. What differs is a list of one
// value a level, or stands in `levels`, one object a level:
//   { "name": "pebble", "cooldown": [0.9, 0.75, 0.6], "subSkills": ["chill@"], "levels": [{ … }, { … }, { … }] }
// "chill@" is chill at the row's own level. Where nothing else differs, `levels` is their number.

#include <functional>

#include "engine/scene/ContentJson.h"
#include "engine/tables/Table.h"

namespace Engine {

// "LavaBurst" of "lava burst".
std::string joined(std::string_view words);

// The rows that one written row stands for, each with all its fields. Mistakes are told, and passed over.
using TellField = std::function<void(std::string_view field, const std::string& what)>;
std::vector<Json> rowsOf(const Json& written, const TableSchema& schema, const TellField& tell);

}  // namespace Engine
