#include "engine/tables/Repository.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/Errors.h"
#include "engine/Log.h"

namespace Engine {
namespace {

using testing::ElementsAre;

ENUM(Taste, None = 0, Sweet = 1, Sour = 2, Any = -1)

template <class E>
FieldSchema member(std::string name, bool isFlags) {
  static std::array<EnumMember<int32_t>, enumMembers<E>.size()> members;
  for (size_t i = 0; i < members.size(); ++i)
    members[i] = {enumMembers<E>[i].name, static_cast<int32_t>(enumMembers<E>[i].value)};
  return {std::move(name), FieldKind::Enumeration, "Taste", members, isFlags};
}

std::unique_ptr<Row> make(const RowPlace& place) { return std::make_unique<Row>(place); }

// Dishes of several levels, made of ingredients, each dish with steps of its own.
struct RepositoryTest : testing::Test {
  RepositoryTest() {
    repository.Define(
        {"Dish",
         {{"name", FieldKind::Name},
          {"level", FieldKind::Integer},
          member<Taste>("taste", true),
          {.name = "price", .kind = FieldKind::Float, .rules = {.min = 0, .max = 100}},
          {.name = "main", .kind = FieldKind::Relation, .target = "Ingredient", .rules = {.isRequired = true}},
          {"others", FieldKind::Relations, "Ingredient"},
          {"steps", FieldKind::Nested, "steps"},
          {"paramName1", FieldKind::Text},
          {"paramValue1", FieldKind::Text},
          {"paramName2", FieldKind::Text},
          {"paramValue2", FieldKind::Text}},
         make,
         "",
         true,
         {{"with", "Dish"}}});
    repository.Define({"Wine", {{"name", FieldKind::Name}, {"origin", FieldKind::Text}}, make});
    repository.Define({"Ingredient", {{"name", FieldKind::Name}, {"origin", FieldKind::Text}}, make});
    repository.Define(
        {"steps",
         {{"name", FieldKind::Name}, {"Dish", FieldKind::Relation, "Dish"}, {"time", FieldKind::Integers}},
         make,
         "Dish"});
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
  }
  ~RepositoryTest() override { std::filesystem::remove_all(folder); }

  void Write(std::string_view file, std::string_view text) { std::ofstream(folder / file) << text; }
  std::vector<std::string> Read() {
    std::vector<std::string> mistakes;
    for (const TableMistake& mistake : repository.Read(folder)) mistakes.push_back(mistake.ToText());
    return mistakes;
  }
  Table& Get(std::string_view table) { return *repository.FindTable(table); }

  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() /
      fmt::format("tables-{}-{}", getpid(), testing::UnitTest::GetInstance()->current_test_info()->name());
  Repository repository;
};

TEST_F(RepositoryTest, ReadsRowsAsAPersonWritesThem) {
  Write("Ingredient.json", R"([{ "name": "leek", "origin": "" }, { "name": "salt" }])");
  Write("Dish.json", R"([
    { "name": "soup", "taste": "Sweet, Sour", "main": "leek", "others": ["salt", "leek"],
      "steps": [{ "time": [5, 10] }, { "name": "serve" }], "parameters": { "salt": 1.5, "with": "soup@2" },
      "levels": [{ "price": 3 }, { "price": 4.5, "parameters": { "salt": [1, 2] } }] },
    { "name": "salt", "id": "old salt", "main": "salt" }])");
  EXPECT_THAT(Read(), ElementsAre());

  const Table& dishes = Get("Dish");
  ASSERT_EQ(dishes.Count(), 3);
  const Row* soup = dishes.Find("soup", 2);
  EXPECT_EQ(soup->GetIndex(), 1);
  EXPECT_EQ(soup->GetId(), RowId::Of("Dish/soup@2"));
  EXPECT_EQ(dishes.Find(soup->GetId()), soup);
  EXPECT_EQ(dishes.Find("soup"), &dishes.At(0));
  EXPECT_EQ(dishes.FindAll("soup").size(), 2);
  EXPECT_EQ(dishes.Find("salt", 1)->GetId(), RowId::Of("Dish/old salt@1"));
  EXPECT_EQ(dishes.Find("soup", 3), nullptr);

  EXPECT_EQ(dishes.Get<int32_t>(2, 0), 3);
  EXPECT_EQ(dishes.Get<float>(3, 0), 3.f);
  EXPECT_EQ(dishes.Get<float>(3, 1), 4.5f);
  const Table& ingredients = Get("Ingredient");
  EXPECT_EQ(dishes.Get<Row*>(4, 1), ingredients.Find("leek"));
  EXPECT_THAT(dishes.Get<Rows>(5, 1), ElementsAre(ingredients.Find("salt"), ingredients.Find("leek")));
  EXPECT_THAT(dishes.FindReferring(5, ingredients.At(1)), ElementsAre(&dishes.At(0), &dishes.At(1)));
  EXPECT_EQ(ingredients.Get<TableText>(1, 0), "");
  EXPECT_EQ(ingredients.Get<TableText>(1, 1), std::nullopt);

  const Rows& steps = dishes.Get<Rows>(6, 1);
  ASSERT_EQ(steps.size(), 2);
  EXPECT_EQ(Get("steps").Get<Row*>(1, steps[0]->GetIndex()), soup);
  EXPECT_THAT(Get("steps").Get<std::vector<int32_t>>(2, steps[0]->GetIndex()), ElementsAre(5, 10));

  EXPECT_EQ(dishes.Get<TableText>(7, 0), "salt");
  EXPECT_EQ(dishes.Get<TableText>(8, 0), "1.5");
  EXPECT_EQ(dishes.Get<TableText>(8, 1), "(1; 2)");
  EXPECT_EQ(RowId::FromText(*dishes.Get<TableText>(10, 0)), soup->GetId());
}

TEST_F(RepositoryTest, MakesManyRowsOfOneThatIsWrittenBriefly) {
  Write("Ingredient.json", R"([
    { "each": [["leek", "here"], ["sea salt", "there"]], "rows": [{ "name": "{1}" }, { "name": "old {1}", "origin": "{2}: {1:Joined}" }] },
    { "each": ["rice"], "name": "{1}" }])");
  Write("Dish.json", R"([
    { "name": "soup", "main": "leek", "price": [3, 4, 5], "parameters": { "with": "stew@", "salt": [1, 2, 3] } },
    { "name": "stew", "main": "leek", "taste": ["Sweet", "Sour", "Any"], "parameters": { "salt": [1, 2] } },
    { "name": "pie", "main": "leek", "price": [3, 4, 5], "levels": [{}, {}] },
    { "name": "roll", "main": "leek", "price": [3, 4], "parameters": { "salt": [1, 2, 3] } }])");
  EXPECT_THAT(Read(), ElementsAre("Dish.json: pie: levels: there are 2, but a list of 3 values",
                                  "Dish.json: roll: price: has 2 numbers, needs 3"));

  const Table& ingredients = Get("Ingredient");
  ASSERT_EQ(ingredients.Count(), 5);
  EXPECT_EQ(ingredients.Get<TableText>(1, ingredients.Find("old sea salt")->GetIndex()), "there: SeaSalt");
  const Table& dishes = Get("Dish");
  const int second = dishes.Find("soup", 2)->GetIndex();
  EXPECT_EQ(dishes.Get<float>(3, second), 4.f);
  EXPECT_EQ(RowId::FromText(*dishes.Get<TableText>(8, second)), dishes.Find("stew", 2)->GetId());
  EXPECT_EQ(dishes.Get<TableText>(10, second), "2");
  EXPECT_EQ(dishes.Get<int32_t>(2, dishes.Find("stew", 2)->GetIndex()), 2);
  EXPECT_EQ(dishes.Get<TableText>(8, dishes.Find("stew", 2)->GetIndex()), "(1; 2)") << "a point, the same for all";
}

TEST_F(RepositoryTest, TakesFromPatternsWhatARowDoesNotSay) {
  Write("Patterns.json",
        R"({ "local": { "name": "{1}", "origin": "here" }, "sweet": { "like": "local", "name": "sweet {1}" } })");
  Write("Wine.json", R"([
    { "like": "local", "each": ["red", "white"] },
    { "like": "local", "name": "sherry", "origin": "there" },
    { "like": "sweet", "each": ["red"] },
    { "like": "foreign", "name": "port" }])");
  EXPECT_THAT(Read(), ElementsAre("Wine.json: port: like: Patterns.json has no \"foreign\", but local or sweet"));
  const Table& wines = Get("Wine");
  ASSERT_EQ(wines.Count(), 5);
  EXPECT_EQ(wines.Get<TableText>(1, wines.Find("sweet red")->GetIndex()), "here") << "a pattern may be like another";
  EXPECT_EQ(wines.Get<TableText>(1, wines.Find("white")->GetIndex()), "here");
  EXPECT_EQ(wines.Get<TableText>(1, wines.Find("sherry")->GetIndex()), "there");
}

TEST_F(RepositoryTest, TellsFileRowAndFieldOfEveryMistake) {
  Write("Dishes.json", "[]");
  Write("steps.json", "[]");
  Write("Ingredient.json", R"([{ "name": "leek" }, { "name": "salt" }])");
  Write("Dish.json", R"([
    { "name": "soup", "main": "leak", "taste": "Sweet, Salty", "price": 101, "colour": "green" },
    { "name": "soup", "main": "leek", "price": "1", "level": 1 },
    { "name": "stew", "price": -1, "steps": [{ "time": [1.5] }], "parameters": { "a": 1, "b": null } },
    { "name": "pie", "main": "leek", "parameters": { "a": 1, "with": "cake", "c": 3 } },
    { "main": "leek" }, { "name": 5, "main": "leek" }, 5,
    { "name": "roll", "level": "x" }, { "name": "cake", "levels": [{}, 1] }, { "name": "jam", "id": 5 }])");
  EXPECT_THAT(
      Read(),
      ElementsAre(
          "Dish.json: soup: colour: Dish has no such field; what a mechanic reads stands in \"parameters\"",
          "Dish.json: soup@1: taste: Taste has no member \"Salty\", but None, Sweet, Sour or Any",
          "Dish.json: soup@1: price: 101 is too large, the most is 100",
          "Dish.json: soup@1: name: two rows are called so; give one of them another name",
          "Dish.json: stew@1: price: -1 is too small, the least is 0",
          "Dish.json: stew@1: steps 1: time: a whole number is expected",
          "Dish.json: stew@1: parameters: a parameter is a number, a flag, a text or a list of two numbers",
          "Dish.json: stew@1: main: is missing", "Dish.json: pie@1: parameters: there is room for 2 parameters",
          "Dish.json: row 4: name: every row needs a name", "Dish.json: row 5: name: a text is expected",
          "Dish.json: a row is written as an object", "Dish.json: roll: level: a whole number is expected",
          "Dish.json: roll@1: main: is missing",
          "Dish.json: cake: levels: a list of objects is expected, or a small number",
          "Dish.json: cake@1: main: is missing", "Dish.json: jam@1: id: a text is expected",
          "Dish.json: soup@1: main: Ingredient has no row \"leak\"; is it \"leek\"?",
          "Dishes.json: there is no table of this name; each row stands in the file of its table, such as Skill.json",
          "steps.json: there is no table of this name; each row stands in the file of its table, such as Skill.json"));
}

TEST_F(RepositoryTest, TellsNothingThatFollowsFromAnUnreadableFile) {
  Write("Ingredient.json", R"([{ "name": "leek", "origin": "here, "price": 2 }])");
  Write("Dish.json", R"([{ "name": "soup", "main": "leek" }])");
  EXPECT_THAT(Read(), ElementsAre("Ingredient.json: line 1: a \" is missing before price, or one too many"));
}

TEST_F(RepositoryTest, KeepsRowsInPlaceWhileOthersJoin) {
  Table& dishes = Get("Dish");
  int heard = 0;
  const Subscription listening = dishes.RowAdded.Subscribe([&](Row&) { ++heard; });
  Row& first = dishes.Add(dishes.FreshId("soup"));
  dishes.Rename(first, "soup");
  const std::string& name = dishes.Get<std::string>(0, 0);
  for (int i = 0; i < 1000; ++i) dishes.Add(dishes.FreshId(std::to_string(i)));
  EXPECT_EQ(heard, 1001);
  EXPECT_EQ(name, "soup");
  EXPECT_EQ(&dishes.At(0), &first);
  EXPECT_EQ(dishes.Find("soup"), &first);
  dishes.Rename(first, "stew");
  EXPECT_EQ(dishes.Find("soup"), nullptr);
  EXPECT_THROW(dishes.Add(first.GetId()), ArgumentError);
}

TEST_F(RepositoryTest, ForgetsPointersWhenItUnloads) {
  Table* dishes = nullptr;
  dishes = repository.FindTable(Repository::IdOf("Dish"), [&] { dishes = nullptr; });
  EXPECT_NE(dishes, nullptr);
  repository.Unload();
  EXPECT_EQ(dishes, nullptr);
  LogCapture log;
  EXPECT_EQ(repository.FindTable(Repository::IdOf("Dish"), [] {}), nullptr);
  EXPECT_EQ(log.lines.size(), 1);
}

}  // namespace
}  // namespace Engine
