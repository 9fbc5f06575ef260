#include "database/Database.h"

namespace Database {
namespace {

template <class T>
void define(std::string_view name = Detail::shortName<T>, std::string_view owner = {}) {
  Engine::TableSchema schema{
      std::string(name), T::Fields(),
      [](const Engine::RowPlace& place) -> std::unique_ptr<Engine::Row> { return std::make_unique<T>(place); }};
  schema.owner = owner;
  schema.isKeyedByLevel = requires { T::isKeyedByLevel; };
  schema.rowParameters = {{"rowID", "Skill"}};
  repository().Define(std::move(schema));
}

template <class T, class Owner>
void defineNested() {
  define<T>(Detail::shortName<T>, Detail::shortName<Owner>);
}

}  // namespace

Engine::Repository& repository() {
  static Engine::Repository content;
  return content;
}

std::vector<Engine::TableMistake> Load(const std::filesystem::path& folder) {
  repository().Unload();
  define<Unit>();
  define<Skill>();
  define<Projectile>();
  define<SkillPool>();
  define<Shop>();
  define<Drop>();
  define<PlayerParameters>();
  define<Effect>();
  define<Level>();
  define<DropPool>();
  define<EnemyPackRule>();
  define<Upgrade>();
  define<Reward>();
  define<Achievement>();
  define<Unlock>();
  define<SkillUnlock>();
  define<SkillPreparation>();
  define<Shake>();
  defineNested<bouncing, Projectile>();
  defineNested<trajectory, Projectile>();
  defineNested<sounds, Unit>();
  defineNested<knockParams, Unit>();
  defineNested<combination, Achievement>();
  for (const auto& [name, table] : Engine::enumMembers<EnemyTable>)
    if (table != EnemyTable::None) define<IEnemyPack>(name);
  return repository().Read(folder);
}

void InitUnmanagedParameters() {
  for (const auto& table : repository().GetTables())
    for (int i = 0; i < table->Count(); ++i) static_cast<Row&>(table->At(i)).InitUnmanagedParameters();
}

}  // namespace Database
