#include "engine/tables/RowForms.h"

namespace Engine {
namespace {

constexpr const char *EACH = "each", *ROWS = "rows", *LEVELS = "levels", *LEVEL = "level", *PARAMETERS = "parameters";

std::string textOf(const Json& value) { return value.is_string() ? value.get<std::string>() : value.dump(); }

// Calls `change(text)` for all texts in it.
template <class Change>
void forEachText(Json& json, const Change& change) {
  if (json.is_string()) return change(json);
  if (json.is_structured())
    for (Json& part : json) forEachText(part, change);
}

// Of what the rows differ in; where nothing is written, there is one row.
Json listOf(const Json& written, const char* key) {
  const Json list = written.value(key, Json::array({Json::object()}));
  if (!list.is_array()) throw RowMistake(key, "a list is expected");
  return list;
}

// Puts the values of an entry in the place of {1}, {2} and so on.
void fillIn(Json& json, const Json& entry) {
  const size_t count = entry.is_array() ? entry.size() : 1;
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

  void Apply(Json& row, size_t level, size_t count) const {
    for (const List& list : _lists) {
      const size_t size = list.values.size();
      if (size == count) {
        (list.isParameter ? row[PARAMETERS] : row)[list.key] = list.values[level];
      } else if (!list.isParameter || size != 2) {
        const bool areNumbers = size > 0 && list.values[0].is_number();
        throw RowMistake(list.key, fmt::format("has {} {}, needs {}", size, areNumbers ? "numbers" : "values", count));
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

std::vector<Json> levelsOf(Json shared, const TableSchema& schema) {
  const Json first = shared.value(LEVEL, Json(1));
  if (!first.is_number_integer()) throw RowMistake(LEVEL, "a whole number is expected");
  Json levels = shared.value(LEVELS, Json::array());
  if (levels.is_number_unsigned()) levels = Json(levels.get<size_t>(), Json::object());
  const auto isObject = [](const Json& level) { return level.is_object(); };
  if (!levels.is_array() || !std::ranges::all_of(levels, isObject))
    throw RowMistake(LEVELS, "a list of objects is expected");
  shared.erase(LEVELS);

  const Lists lists(shared, schema);
  const size_t count = std::max(lists.levels, levels.size());
  if (!levels.empty() && levels.size() != count)
    throw RowMistake(LEVELS, fmt::format("there are {}, but a list of {} values", levels.size(), count));
  std::vector<Json> rows;
  for (size_t i = 0; i < count; ++i) {
    Json row = shared;
    if (count > 1) lists.Apply(row, i, count);
    if (!levels.empty()) row.merge_patch(levels[i]);
    const int64_t level = first.get<int64_t>() + static_cast<int64_t>(i);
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

std::vector<Json> rowsOf(const Json& written, const TableSchema& schema) {
  if (!written.is_object()) throw RowMistake("", "a row is written as an object");
  std::vector<Json> rows;
  for (const Json& entry : listOf(written, EACH)) {
    for (const Json& differences : listOf(written, ROWS)) {
      Json row = written;
      row.erase(EACH);
      row.erase(ROWS);
      row.merge_patch(differences);
      fillIn(row, entry);
      if (!schema.isKeyedByLevel) {
        rows.push_back(std::move(row));
        continue;
      }
      for (Json& level : levelsOf(std::move(row), schema)) rows.push_back(std::move(level));
    }
  }
  return rows;
}

}  // namespace Engine
