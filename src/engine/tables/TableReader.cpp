// Reads tables from JSON. A file holds a list of rows; a row is written by its fields' names:
//   { "name": "fireball", "mechanic": "Homing", "tags": "Shot, Fire", "projectile": "fireball",
//     "cooldown": 1.5, "parameters": { "damage": 12 } }
// Relations name rows of another table ("fireball", "fireball@2"), nested rows are a list of objects, and `parameters`
// fills the slots of named parameters. RowForms.h tells how one such row stands for many.

#include <fstream>
#include <set>

#include "engine/Spelling.h"
#include "engine/scene/ContentJson.h"
#include "engine/tables/Repository.h"
#include "engine/tables/RowForms.h"

namespace Engine {
namespace {

constexpr const char* PATTERNS = "Patterns";  // the file with what rows of any table may be like
constexpr const char* PARAMETERS = "parameters";
constexpr std::array<std::string_view, 6> SHORT_FORMS{"id", "like", "each", "rows", "levels", "level"};

// What stands in one value is wrong; the reader knows where it stands.
struct Mistake : Error {
  using Error::Error;
};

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

// "there is no "Soor"; is it "Sour"?"
std::string unknown(std::string_view what, std::string_view written, std::string_view meant,
                    const std::vector<std::string_view>& names) {
  return fmt::format("{} \"{}\"{}", what, written,
                     meant.empty() ? ", but " + choice(names) : fmt::format("; is it \"{}\"?", meant));
}

// What is misspelled is filled in as it was meant before it is told, so that nothing else seems wrong with it.
void readMember(const FieldSchema& field, const Json& value, int32_t& to) {
  if (!value.is_string()) throw Mistake("the name of a member is expected");
  std::vector<std::string_view> names;
  for (const auto& known : field.members) names.push_back(known.name);
  std::string mistake;
  std::string_view rest = value.get_ref<const std::string&>();
  while (!rest.empty()) {
    const size_t comma = field.isFlags ? rest.find(',') : rest.npos;
    std::string_view name = trimmed(rest.substr(0, comma));
    if (std::ranges::count(names, name) == 0) {
      const std::string_view meant = closest(name, names);
      mistake = unknown(field.target + " has no member", name, meant, names);
      name = meant;
    }
    for (const auto& member : field.members)
      if (member.name == name) to |= member.value;
    rest.remove_prefix(comma == rest.npos ? rest.size() : comma + 1);
  }
  if (!mistake.empty()) throw Mistake(mistake);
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
    ReadPatterns(folder / fmt::format("{}.json", PATTERNS));
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
      if (entry.path().stem() == PATTERNS) continue;
      const Table* table = _repository.FindTable(entry.path().stem().string());
      if (entry.path().extension() == ".json" && (!table || IsNested(*table)))
        Report({entry.path().filename()}, "",
               "there is no table of this name; each row stands in the file of its table, such as Skill.json");
    }
    for (const auto& table : _repository.GetTables())
      if (const auto path = folder / (table->GetName() + ".json"); std::filesystem::exists(path))
        ReadFile(*table, path);
    for (const Link& link : _links) Resolve(link);
    std::ranges::stable_sort(_mistakes, {}, &TableMistake::file);
    return toldOnce(std::move(_mistakes));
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
  static bool HasParameters(const Table& table) { return table.FindField("paramName1").has_value(); }

  void Report(const Place& place, std::string_view field, std::string_view what) {
    _mistakes.push_back({place.file, place.row, std::string(field), std::string(what)});
  }

  // The file as it was meant; null when that cannot be told.
  Json Parse(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    const auto tell = [&](const std::string& mistake) { Report({path.filename()}, "", mistake); };
    try {
      return parseJson({std::istreambuf_iterator<char>(file), {}}, tell);
    } catch (const ContentError& error) {
      tell(error.what());
      return nullptr;
    }
  }

  // Nobody knows what stands in that file.
  void Hide(const std::string& table, std::string_view expected, const Json& written) {
    if (!written.is_null()) Report({table + ".json"}, "", expected);
    _mistakes.back().hidesRows = true;
    _unread.insert(table);
  }

  void ReadPatterns(const std::filesystem::path& path) {
    if (!std::filesystem::exists(path)) return;
    const Json written = Parse(path);
    if (!written.is_object()) return Hide(PATTERNS, "a pattern is expected under each name", written);
    for (const auto& [name, pattern] : written.items()) _patterns[name] = WithPattern({"Patterns.json", name}, pattern);
  }

  // What the row, or a later pattern, takes from the pattern that it is like.
  Json WithPattern(const Place& place, const Json& written) {
    const auto like = written.is_object() ? written.find("like") : written.end();
    if (!written.is_object() || like == written.end()) return written;
    std::vector<std::string_view> names;
    for (const auto& [name, pattern] : _patterns.items()) names.push_back(name);
    std::string name = like->is_string() ? like->get<std::string>() : like->dump();
    if (!_patterns.contains(name)) {
      const std::string_view meant = closest(name, names);
      Report(place, "like", unknown("Patterns.json has no", name, meant, names));
      name = meant;
    }
    Json whole = _patterns.value(name, Json::object());
    whole.merge_patch(written);
    whole.erase("like");
    return whole;
  }

  void ReadFile(Table& table, const std::filesystem::path& path) {
    const std::string file = path.filename();
    const Json rows = Parse(path);
    if (!rows.is_array()) return Hide(table.GetName(), "a list of rows is expected", rows);
    for (const Json& written : rows) ReadWritten(table, file, written);
  }

  void ReadWritten(Table& table, const std::string& file, const Json& written) {
    if (!written.is_object()) return Report({file}, "", "a row is written as an object");
    if (written.contains("like") && _unread.contains(PATTERNS)) {
      _unread.insert(table.GetName());
      return;
    }
    const Place place{file, Name(written)};
    const auto tell = [&](std::string_view field, const std::string& what) { Report(place, field, what); };
    const Json whole = Corrected(table, place, WithPattern(place, written));
    for (const Json& row : rowsOf(whole, table.GetSchema(), tell)) ReadRow(table, {file}, row);
  }

  // The row with all keys as they were meant, so that nothing else seems wrong with it.
  Json Corrected(const Table& table, const Place& place, const Json& written) {
    std::vector<std::string_view> names = NamesOfFields(table);
    names.insert(names.end(), SHORT_FORMS.begin(), SHORT_FORMS.end());
    Json row = Json::object(), strays = Json::object();
    for (const auto& [key, value] : written.items()) {
      const bool isKnown = std::ranges::count(names, key) > 0;
      const std::string meant(isKnown ? key : closest(key, names));
      if (isKnown) {
        row[key] = value;
      } else if (!meant.empty() && !written.contains(meant)) {
        Report(place, key, fmt::format("{} has no such field; is it \"{}\"?", table.GetName(), meant));
        row[meant] = value;
      } else if (HasParameters(table) && !value.is_object()) {
        Report(place, key,
               fmt::format("{} has no such field; what a mechanic reads stands in \"parameters\"", table.GetName()));
        strays[key] = value;
      } else {
        row[key] = value;  // which is told with the row
      }
    }
    if (!strays.empty() && row.value(PARAMETERS, Json::object()).is_object()) row[PARAMETERS].update(strays);
    for (const char* key : {"rows", "levels"})
      if (const auto parts = row.find(key); parts != row.end() && parts->is_array())
        for (Json& part : *parts)
          if (part.is_object()) part = Corrected(table, place, part);
    return row;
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
    const RowId id = table.IdOf((written.empty() ? name : written) + level);
    if (table.Find(id)) {
      if (name.empty()) return;  // reported above
      if (!written.empty()) return Report(place, "id", "an earlier row has this one, or is called like it");
      return Report(place, "name",
                    table.Find(name) ? "two rows are called so; give one of them another name"
                                     : "an earlier row was called so, as its id says; choose another name");
    }
    Row& row = table.Add(id);
    table.Rename(row, name);
    ReadFields(row, place, json);
  }

  void ReadFields(Row& row, const Place& place, const Json& json) {
    Table& table = row.GetTable();
    const std::vector<std::string_view> names = NamesOfFields(table);
    for (const auto& [key, value] : json.items()) {
      if (key == "name" || key == "id") continue;
      try {
        if (std::ranges::count(names, key) == 0)
          throw Mistake(fmt::format("{} has no such field, but {}", table.GetName(), choice(names)));
        if (key == PARAMETERS) {
          ReadParameters(row, place, value);
        } else {
          ReadField(row, *table.FindField(key), place, value);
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

  // As rows write them.
  static std::vector<std::string_view> NamesOfFields(const Table& table) {
    std::vector<std::string_view> names;
    for (const FieldSchema& field : table.GetSchema().fields)
      if (!field.name.starts_with("paramName") && !field.name.starts_with("paramValue")) names.push_back(field.name);
    if (HasParameters(table)) names.push_back(PARAMETERS);
    return names;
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
        readMember(field, value, table.Edit<int32_t>(index, at));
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

  static std::vector<std::string_view> NamesOf(const Table& table) {
    std::vector<std::string_view> names;
    const auto name = [&](int row) -> std::string_view { return table.Get<std::string>(0, row); };
    for (int row = 0; row < table.Count(); ++row) names.push_back(name(row));
    return names;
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
      if (!found && !_unread.contains(link.target)) {
        const std::vector<std::string_view> names = NamesOf(target);
        const std::string_view meant = closest(std::string_view(name).substr(0, at), names);
        Report(link.place, link.key,
               fmt::format("{} has no row \"{}\"{}", link.target, name,
                           meant.empty() || meant == name.substr(0, at) ? "" : fmt::format("; is it \"{}\"?", meant)));
        if (!meant.empty()) found = target.Find(meant);
      }
      if (found) rows.push_back(found);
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
  std::set<std::string> _unread;  // tables whose rows nobody knows: what names one of them is not wrong
};

}  // namespace

std::vector<TableMistake> Repository::Read(const std::filesystem::path& folder) { return Reader(*this).Read(folder); }

}  // namespace Engine
