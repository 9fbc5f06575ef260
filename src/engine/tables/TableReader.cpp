// Reads tables from JSON. A file holds a list of rows; a row is written by its fields' names:
//   { "name": "fireball", "mechanic": "Homing", "tags": "Shot, Fire", "projectile": "fireball",
//     "cooldown": 1.5, "parameters": { "damage": 12 } }
// Relations name rows of another table ("fireball", "fireball@2"), nested rows are a list of objects, and `parameters`
// fills the slots of named parameters. RowForms.h tells how one such row stands for many.

#include <fstream>
#include <set>

#include "engine/scene/ContentJson.h"
#include "engine/tables/Repository.h"
#include "engine/tables/RowForms.h"

namespace Engine {
namespace {

constexpr const char* PATTERNS = "Patterns.json";  // what rows of any table may be like

// What stands in one value is wrong; the reader knows where it stands.
struct Mistake : Error {
  using Error::Error;
};

Json parse(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  try {
    return parseJson({std::istreambuf_iterator<char>(file), {}});
  } catch (const ContentError& error) {
    throw Mistake(error.what());
  }
}

// What named parameters are kept as: the text that reads back as the same number, flag, vector or word.
std::string parameterText(const Json& value) {
  if (value.is_string()) return value.get<std::string>();
  if (value.is_boolean()) return value.get<bool>() ? "true" : "false";
  if (value.is_number_integer()) return fmt::format("{}", value.get<int64_t>());
  if (value.is_number()) return fmt::format("{}", value.get<double>());
  if (value.is_array() && value.size() == 2 && value[0].is_number() && value[1].is_number())
    return fmt::format("({}; {})", value[0].get<double>(), value[1].get<double>());
  throw Mistake("a parameter is a number, a flag, a text or a list of two numbers");
}

std::string_view trimmed(std::string_view text) { return Detail::trimmed(text); }

// "a, b or c"
std::string choice(const std::vector<std::string_view>& names) {
  std::string all;
  for (size_t i = 0; i < names.size(); ++i)
    all += fmt::format("{}{}", i == 0 ? "" : i + 1 == names.size() ? " or " : ", ", names[i]);
  return all;
}

int32_t readMember(const FieldSchema& field, const Json& value) {
  if (!value.is_string()) throw Mistake("the name of a member is expected");
  int32_t result = 0;
  std::string_view rest = value.get_ref<const std::string&>();
  while (!rest.empty()) {
    const size_t comma = field.isFlags ? rest.find(',') : rest.npos;
    const std::string_view name = trimmed(rest.substr(0, comma));
    const auto member = std::ranges::find(field.members, name, &EnumMember<int32_t>::name);
    if (member == field.members.end()) {
      std::vector<std::string_view> names;
      for (const auto& known : field.members) names.push_back(known.name);
      throw Mistake(fmt::format("{} has no member \"{}\", but {}", field.target, name, choice(names)));
    }
    result |= member->value;
    rest.remove_prefix(comma == rest.npos ? rest.size() : comma + 1);
  }
  return result;
}

double readNumber(const FieldSchema& field, const Json& value) {
  if (!value.is_number()) throw Mistake("a number is expected");
  const auto number = value.get<double>();
  const auto kept = static_cast<float>(number);  // as the limits are: 0.1 is less than 0.1f
  if (kept < field.rules.min) throw Mistake(fmt::format("{} is too small, the least is {}", number, field.rules.min));
  if (kept > field.rules.max) throw Mistake(fmt::format("{} is too large, the most is {}", number, field.rules.max));
  return number;
}

int32_t readInteger(const FieldSchema& field, const Json& value) {
  const double number = readNumber(field, value);
  if (number != std::trunc(number) || std::abs(number) > std::numeric_limits<int32_t>::max())
    throw Mistake("a whole number is expected");
  return static_cast<int32_t>(number);
}

class Reader {
 public:
  explicit Reader(Repository& repository) : _repository(repository) {}

  std::vector<TableMistake> Read(const std::filesystem::path& folder) {
    ReadPatterns(folder / PATTERNS);
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
      if (entry.path().filename() == PATTERNS) continue;
      const Table* table = _repository.FindTable(entry.path().stem().string());
      if (entry.path().extension() == ".json" && (!table || IsNested(*table)))
        Report({entry.path().filename()}, "", "there is no table of this name");
    }
    for (const auto& table : _repository.GetTables())
      if (const auto path = folder / (table->GetName() + ".json"); std::filesystem::exists(path))
        ReadFile(*table, path);
    if (_areAllRead)  // or else the one mistake that counts would drown in relations to rows of that file
      for (const Link& link : _links) Resolve(link);
    std::ranges::stable_sort(_mistakes, {}, &TableMistake::file);
    return std::move(_mistakes);
  }

 private:
  struct Place {
    std::string file;
    std::string row = {};
  };
  // A relation waits until the rows of all tables are there.
  struct Link {
    Place place;
    std::string key;  // under which it is written
    Table* table;
    int field;
    int row;
    std::string target;  // the table whose rows `names` stand for
    std::vector<std::string> names;
  };

  static bool IsNested(const Table& table) { return !table.GetSchema().owner.empty(); }

  void Report(const Place& place, std::string_view field, std::string_view what) {
    _mistakes.push_back({place.file, place.row, std::string(field), std::string(what)});
  }

  void ReadPatterns(const std::filesystem::path& path) {
    if (!std::filesystem::exists(path)) return;
    try {
      _patterns = parse(path);
    } catch (const Mistake& mistake) {
      Report({PATTERNS}, "", mistake.what());
    }
  }

  // What the row takes from the pattern that it is like.
  Json WithPattern(const Json& written) const {
    const auto like = written.is_object() ? written.find("like") : written.end();
    if (!written.is_object() || like == written.end()) return written;
    const auto pattern = like->is_string() ? _patterns.find(like->get<std::string>()) : _patterns.end();
    if (pattern == _patterns.end()) throw RowMistake("like", fmt::format("{} has no {}", PATTERNS, like->dump()));
    Json whole = *pattern;
    whole.merge_patch(written);
    whole.erase("like");
    return whole;
  }

  void ReadFile(Table& table, const std::filesystem::path& path) {
    const std::string file = path.filename();
    try {
      const Json rows = parse(path);
      if (!rows.is_array()) throw Mistake("a list of rows is expected");
      for (const Json& written : rows) ReadWritten(table, file, written);
    } catch (const Mistake& mistake) {
      Report({file}, "", mistake.what());
      _areAllRead = false;
    }
  }

  void ReadWritten(Table& table, const std::string& file, const Json& written) {
    try {
      for (const Json& row : rowsOf(WithPattern(written), table.GetSchema())) ReadRow(table, {file}, row);
    } catch (const RowMistake& mistake) {
      Report({file, written.is_object() ? Name(written) : ""}, mistake.field, mistake.what());
    }
  }

  static std::string Text(const Json& row, const char* key) {
    const auto text = row.find(key);
    return text != row.end() && text->is_string() ? text->get<std::string>() : "";
  }
  static std::string Name(const Json& row) { return Text(row, "name"); }

  void ReadRow(Table& table, Place place, const Json& json) {
    // `id` keeps the identity of a row whose name has changed, or tells rows of one name apart.
    const std::string level = table.GetSchema().isKeyedByLevel ? fmt::format("@{}", json["level"].dump()) : "";
    const std::string name = Name(json);
    place.row = name.empty() ? fmt::format("row {}", table.Count() + 1) : name + level;
    if (name.empty()) Report(place, "name", json.contains("name") ? "a text is expected" : "every row needs a name");
    const std::string written = Text(json, "id");
    if (written.empty() && json.contains("id")) return Report(place, "id", "a text is expected");
    const RowId id = RowId::Of(fmt::format("{}/{}{}", table.GetName(), written.empty() ? name : written, level));
    if (table.Find(id)) {
      if (name.empty()) return;  // reported above
      return written.empty() ? Report(place, "name", "an earlier row has or had this name; choose another one")
                             : Report(place, "id", "an earlier row has this one, or is called like it");
    }
    Row& row = table.Add(id);
    table.Rename(row, name);
    ReadFields(row, place, json);
  }

  void ReadFields(Row& row, const Place& place, const Json& json) {
    Table& table = row.GetTable();
    for (const auto& [key, value] : json.items()) {
      if (key == "name" || key == "id") continue;
      try {
        if (const auto field = table.FindField(key);
            field && !key.starts_with("paramName") && !key.starts_with("paramValue")) {
          ReadField(row, *field, place, value);
        } else if (key == "parameters" && table.FindField("paramName1")) {
          ReadParameters(row, place, value);
        } else {
          std::vector<std::string_view> names;
          for (const FieldSchema& known : table.GetSchema().fields)
            if (!known.name.starts_with("param")) names.push_back(known.name);
          throw Mistake(fmt::format("{} has no such field, but {}", table.GetName(), choice(names)));
        }
      } catch (const Mistake& mistake) {
        Report(place, key, mistake.what());
      }
    }
    for (const FieldSchema& field : table.GetSchema().fields) {
      if (json.contains(field.name)) continue;
      const bool isNumber = field.kind == FieldKind::Integer || field.kind == FieldKind::Float;
      if (isNumber && field.rules.min > 0) {  // left out, it would be 0
        Report(place, field.name, fmt::format("is missing, the least is {}", field.rules.min));
      } else if (field.rules.isRequired) {
        Report(place, field.name, "is missing");
      }
    }
  }

  void ReadField(Row& row, int index, const Place& place, const Json& value) {
    Table& table = row.GetTable();
    const int at = row.GetIndex();
    const FieldSchema& field = table.GetSchema().fields[index];
    switch (field.kind) {
      case FieldKind::Name:
        break;
      case FieldKind::Text:
        if (!value.is_string()) throw Mistake("a text is expected");
        table.Edit<TableText>(index, at) = value.get<std::string>();
        break;
      case FieldKind::Integer:
        table.Edit<int32_t>(index, at) = readInteger(field, value);
        break;
      case FieldKind::Enumeration:
        table.Edit<int32_t>(index, at) = readMember(field, value);
        break;
      case FieldKind::Float:
        table.Edit<float>(index, at) = static_cast<float>(readNumber(field, value));
        break;
      case FieldKind::Flag:
        if (!value.is_boolean()) throw Mistake("true or false is expected");
        table.Edit<bool>(index, at) = value.get<bool>();
        break;
      case FieldKind::Integers:
        if (!value.is_array()) throw Mistake("a list of numbers is expected");
        for (const Json& one : value) table.Edit<std::vector<int32_t>>(index, at).push_back(readInteger(field, one));
        break;
      case FieldKind::Relation:
        if (!value.is_string()) throw Mistake("the name of a row is expected");
        _links.push_back({place, field.name, &table, index, at, field.target, {value.get<std::string>()}});
        break;
      case FieldKind::Relations: {
        const bool isList = value.is_array() && std::ranges::all_of(value, [](const Json& v) { return v.is_string(); });
        if (!isList) throw Mistake("a list of names of rows is expected");
        _links.push_back({place, field.name, &table, index, at, field.target, value.get<std::vector<std::string>>()});
        break;
      }
      case FieldKind::Nested:
        if (!value.is_array()) throw Mistake("a list of objects is expected");
        for (const Json& one : value) ReadNested(row, index, place, one);
        break;
    }
  }

  void ReadNested(Row& owner, int field, const Place& place, const Json& json) {
    Rows& siblings = owner.GetTable().Edit<Rows>(field, owner.GetIndex());
    Table& table = *_repository.FindTable(owner.GetTable().GetSchema().fields[field].target);
    const std::string origin = fmt::format("{}/{}/{}", owner.GetId().ToText(), table.GetName(), siblings.size());
    if (!json.is_object()) throw Mistake("a list of objects is expected");
    Row& row = table.Add(RowId::Of(origin));
    table.Rename(row, Name(json));
    table.Edit<Row*>(*table.FindField(table.GetSchema().owner), row.GetIndex()) = &owner;
    siblings.push_back(&row);
    ReadFields(row, {place.file, fmt::format("{}: {} {}", place.row, table.GetName(), siblings.size())}, json);
  }

  void ReadParameters(Row& row, const Place& place, const Json& parameters) {
    if (!parameters.is_object()) throw Mistake("an object of names and values is expected");
    Table& table = row.GetTable();
    int slot = 0;
    for (const auto& [key, value] : parameters.items()) {
      const auto name = table.FindField(fmt::format("paramName{}", ++slot));
      if (!name) throw Mistake(fmt::format("there is room for {} parameters", slot - 1));
      table.Edit<TableText>(*name, row.GetIndex()) = key;
      const int text = *name + 1;  // each name is followed by its value
      const auto& references = table.GetSchema().rowParameters;
      if (const auto target = references.find(key); target != references.end()) {
        _links.push_back({place, key, &table, text, row.GetIndex(), target->second, {parameterText(value)}});
      } else {
        table.Edit<TableText>(text, row.GetIndex()) = parameterText(value);
      }
    }
  }

  void Resolve(const Link& link) {
    const Table& target = *_repository.FindTable(link.target);
    Rows rows;
    for (const std::string& name : link.names) {
      const size_t at = name.rfind('@');
      Row* found = nullptr;
      if (at == name.npos || !target.GetSchema().isKeyedByLevel) {
        found = target.Find(name);
      } else {
        found = target.Find(std::string_view(name).substr(0, at), std::atoi(name.c_str() + at + 1));
      }
      if (found) {
        rows.push_back(found);
      } else {
        Report(link.place, link.key, fmt::format("{} has no row \"{}\"", link.target, name));
      }
    }
    if (rows.empty()) return;
    switch (link.table->GetSchema().fields[link.field].kind) {
      case FieldKind::Relation:
        link.table->Edit<Row*>(link.field, link.row) = rows.front();
        break;
      case FieldKind::Relations:
        link.table->Edit<Rows>(link.field, link.row) = std::move(rows);
        break;
      default:
        link.table->Edit<TableText>(link.field, link.row) = rows.front()->GetId().ToText();
    }
  }

  Repository& _repository;
  Json _patterns = Json::object();
  std::vector<Link> _links;
  std::vector<TableMistake> _mistakes;
  bool _areAllRead = true;
};

}  // namespace

std::vector<TableMistake> Repository::Read(const std::filesystem::path& folder) { return Reader(*this).Read(folder); }

}  // namespace Engine
