#include "engine/tables/RowForms.h"

#include <charconv>

namespace Engine {
namespace {

constexpr const char *EACH = "each", *ROWS = "rows", *LEVELS = "levels", *LEVEL = "level", *PARAMETERS = "parameters";
constexpr size_t MOST_LEVELS = 100;

std::string textOf(const Json& value) { return value.is_string() ? value.get<std::string>() : value.dump(); }

// Calls `change(text)` for all texts in it.
template <class Change>
void forEachText(Json& json, const Change& change) {
  if (json.is_string()) return change(json);
  if (json.is_structured())
    for (Json& part : json) forEachText(part, change);
}

// Of what the rows differ in; where nothing is written, there is one row.
Json listOf(const Json& written, const char* key, const TellField& tell) {
  const Json one = Json::array({Json::object()});
  Json list = written.value(key, one);
  if (list.is_array()) return list;
  tell(key, "a list is expected");
  return one;
}

// Where nothing is written, the one row has none.
size_t countValues(const Json& entry) { return entry.is_array() ? entry.size() : entry.is_object() ? 0 : 1; }

// Puts the values of an entry in the place of {1}, {2} and so on.
void fillIn(Json& json, const Json& entry) {
  const size_t count = countValues(entry);
  forEachText(json, [&](Json& text) {
    for (size_t i = 0; i < count; ++i) {
      const Json& value = entry.is_array() ? entry[i] : entry;
      const std::string plain = fmt::format("{{{}}}", i + 1), asOneWord = fmt::format("{{{}:Joined}}", i + 1);
      if (text == plain) {
        text = value;
        return;
      }
      auto filled = text.get<std::string>();
      for (const auto& [gap, words] : {std::pair(plain, textOf(value)), std::pair(asOneWord, joined(textOf(value)))})
        for (size_t at = 0; (at = filled.find(gap, at)) != filled.npos; at += words.size())
          filled.replace(at, gap.size(), words);
      text = filled;
    }
  });
}

// The number of values that an entry needs: 4 where "{4}" is the last place for one.
size_t countPlaces(Json& json) {
  size_t places = 0;
  forEachText(json, [&](const Json& text) {
    const auto& words = text.get_ref<const std::string&>();
    for (size_t at = 0; (at = words.find('{', at)) != words.npos; ++at) {
      size_t number = 0;
      std::from_chars(words.data() + at + 1, words.data() + words.size(), number);
      places = std::max(places, number);
    }
  });
  return places;
}

// A list where one value belongs holds one for each level. Of parameters, two numbers may also be a point.
struct Lists {
  Lists(const Json& row, const TableSchema& schema) {
    for (const auto& [key, value] : row.items())
      if (value.is_array() && TakesOneValue(key, schema)) Add({key, false, value});
    const auto parameters = row.find(PARAMETERS);
    if (parameters == row.end() || !parameters->is_object()) return;
    for (const auto& [key, value] : parameters->items())
      if (value.is_array()) Add({key, true, value});
  }

  void Apply(Json& row, size_t level, size_t count, const TellField& tell) const {
    for (const List& list : _lists) {
      const size_t size = list.values.size();
      if (list.isParameter && size == 2 && count != 2) continue;
      if (size != count) {
        const bool areNumbers = size > 0 && list.values[0].is_number();
        tell(list.key, fmt::format("has {} {}, needs {}", size, areNumbers ? "numbers" : "values", count));
      }
      Json& holder = list.isParameter ? row[PARAMETERS] : row;
      if (size == 0) {
        holder.erase(list.key);
      } else {
        holder[list.key] = list.values[std::min(level, size - 1)];
      }
    }
  }

  size_t levels = 1;

 private:
  struct List {
    std::string key;
    bool isParameter;
    Json values;
  };

  static bool TakesOneValue(const std::string& key, const TableSchema& schema) {
    const auto field = std::ranges::find(schema.fields, key, &FieldSchema::name);
    return field != schema.fields.end() && field->kind != FieldKind::Integers && field->kind != FieldKind::Relations &&
           field->kind != FieldKind::Nested;
  }
  void Add(List list) {
    if (!list.isParameter || list.values.size() != 2) levels = std::max(levels, list.values.size());
    _lists.push_back(std::move(list));
  }

  std::vector<List> _lists;
};

// What the levels differ in, each as an object.
Json writtenLevels(const Json& row, const TellField& tell) {
  Json levels = row.value(LEVELS, Json::array());
  if (levels.is_number_unsigned() && levels <= MOST_LEVELS) return Json(levels.get<size_t>(), Json::object());
  const auto isObject = [](const Json& level) { return level.is_object(); };
  if (levels.is_array() && std::ranges::all_of(levels, isObject)) return levels;
  tell(LEVELS, "a list of objects is expected, or a small number");
  return Json::array();
}

std::vector<Json> levelsOf(Json shared, const TableSchema& schema, const TellField& tell) {
  const Json first = shared.value(LEVEL, Json(1));
  if (!first.is_number_integer()) tell(LEVEL, "a whole number is expected");
  const int64_t start = first.is_number_integer() ? first.get<int64_t>() : 1;
  const Json levels = writtenLevels(shared, tell);
  shared.erase(LEVELS);

  const Lists lists(shared, schema);
  const size_t count = std::max(lists.levels, levels.size());
  if (!levels.empty() && levels.size() != count)
    tell(LEVELS, fmt::format("there are {}, but a list of {} values", levels.size(), count));
  std::vector<Json> rows;
  for (size_t i = 0; i < count; ++i) {
    Json row = shared;
    if (count > 1) lists.Apply(row, i, count, tell);
    if (i < levels.size()) row.merge_patch(levels[i]);
    const int64_t level = start + static_cast<int64_t>(i);
    forEachText(row, [&](Json& text) {
      if (const auto name = text.get<std::string>(); name.ends_with('@')) text = fmt::format("{}{}", name, level);
    });
    row[LEVEL] = level;
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace

std::string joined(std::string_view words) {
  std::string word;
  bool isFirst = true;
  for (const char letter : words) {
    if (letter != ' ')
      word += isFirst && letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    isFirst = letter == ' ';
  }
  return word;
}

std::vector<Json> rowsOf(const Json& written, const TableSchema& schema, const TellField& tell) {
  std::vector<Json> rows;
  Json shared = written;
  shared.erase(EACH);
  const size_t places = countPlaces(shared);
  shared.erase(ROWS);
  for (const Json& entry : listOf(written, EACH, tell)) {
    const size_t values = countValues(entry);
    if (values > places) tell(EACH, fmt::format("{} has a value too many", entry.dump()));
    if (values < places) {
      tell(EACH, fmt::format("{} has no value for {{{}}}", entry.dump(), places));
      continue;
    }
    for (const Json& differences : listOf(written, ROWS, tell)) {
      Json row = shared;
      row.merge_patch(differences);
      fillIn(row, entry);
      if (!schema.isKeyedByLevel) {
        rows.push_back(std::move(row));
        continue;
      }
      for (Json& level : levelsOf(std::move(row), schema, tell)) rows.push_back(std::move(level));
    }
  }
  return rows;
}

}  // namespace Engine
