#include <set>

#include "app/check/ContentMistakes.h"
#include "assets/EntityFacade.h"
#include "data/Shop.h"
#include "engine/Log.h"
#include "engine/scene/Scene.h"

namespace App {
namespace {

using namespace Data::Components;
using Data::Entity;
using Engine::TableMistake;
using Global::PickupType;

// What a factory refuses would end a run, or keep one from beginning.
class Trial {
 public:
  explicit Trial(std::span<const TableMistake> told) {
    for (const TableMistake& mistake : told) _told.insert({mistake.file, mistake.row.substr(0, mistake.row.find('@'))});
    _world.Set(LevelInfo{"1", "3"});
    _world.Set(Shopping::Shop{});
  }

  std::vector<TableMistake> Run() {
    namespace Facade = DataAccess::EntityFacade;
    const Entity player = MakeOwner(TargetType::PLAYER), enemy = MakeOwner(TargetType::ENEMY);
    player.Set<PlayerComponent>();
    Engine::SceneObject& view = Engine::CreateObject("trial");
    Make<Database::Skill>([&](auto& row) {
      Facade::GetSkill(_world, row, row.isHidden() ? enemy : player, 0);  // cards are never theirs
    });
    Make<Database::Projectile>([&](auto& row) { DataAccess::ProjectileFactory::Create(row, _world); });
    Make<Database::Effect>([&](auto& row) { DataAccess::EffectFactory::Create(row, _world); });
    Make<Database::Drop>([&](auto& row) {
      if (Facade::GetDrop(_world, row.GetId()).template Get<PickupType>() == PickupType::Undefined)
        throw Engine::Error("the game knows no pickup of this name, so it would do nothing");
    });
    Make<Database::Unlock>([&](auto& row) { DataAccess::UnlockFactory::Create(row, _world); });
    Make<Database::SkillUnlock>([&](auto& row) { DataAccess::SkillUnlockFactory::Create(row, _world); });
    Make<Database::Unit>([&](auto& row) {
      const bool isPlayer = has(row.type().Get(), Global::UnitType::Player);
      Facade::GetUnit(_world, row, TargetType{isPlayer ? TargetType::PLAYER : TargetType::ENEMY}, {}, view);
    });
    Make<Database::Level>([&](auto& row) {
      if (!row.disabled()) Facade::CreateRulesets(_world, row);
    });
    Make<Database::Upgrade>([&](auto& row) { Facade::TryGetSkillFromUpgrade(_world, row.GetId(), player); });
    Engine::Destroy(view);

    std::vector<TableMistake> mistakes;
    for (const auto& [row, what] : _refused)
      if (!LeadsToRefused(*row)) mistakes.push_back({fileOf(*row), nameOf(*row), "", what});
    return toldOnce(std::move(mistakes));
  }

 private:
  using Refusal = std::pair<const Engine::Row*, std::string>;  // and why

  Entity MakeOwner(uint32_t side) {
    const Entity owner = _world.CreateEntity();
    owner.Set(TargetType{side});
    return owner;
  }

  template <class T, class Action>
  void Make(const Action& action) {
    T::ForEachEntity([&](T& row) {
      if (IsTold(row)) return;
      Engine::LogCapture log;
      std::string what;
      try {
        action(row);
      } catch (const std::exception& error) {
        what = error.what();
      }
      for (const auto& line : log.lines)
        if (what.empty() && line.level >= Engine::LogLevel::Error) what = line.text;
      if (!what.empty()) _refused.emplace_back(&row, what);
    });
  }

  static std::string fileOf(const Engine::Row& row) {
    return fmt::format("Database/{}.json", row.GetTable().GetName());
  }
  static const std::string& nameOf(const Engine::Row& row) { return static_cast<const Database::Row&>(row).name(); }
  bool IsTold(const Engine::Row& row) const { return _told.contains({fileOf(row), nameOf(row)}); }

  // Whether it brings a row that is wrong itself: a unit its skills, a skill its sub-skills.
  bool LeadsToRefused(const Engine::Row& start) const {
    std::vector<const Engine::Row*> found{&start};
    for (size_t i = 0; i < found.size(); ++i) {
      const Engine::Table& table = found[i]->GetTable();
      const auto& fields = table.GetSchema().fields;
      for (int field = 0; field < std::ssize(fields); ++field) {
        if (fields[static_cast<size_t>(field)].kind != Engine::FieldKind::Relations) continue;
        for (const Engine::Row* other : table.Get<Engine::Rows>(field, found[i]->GetIndex())) {
          if (std::ranges::count(found, other) > 0) continue;
          if (IsTold(*other) || std::ranges::count(_refused, other, &Refusal::first) > 0) return true;
          found.push_back(other);
        }
      }
    }
    return false;
  }

  Norvec::World _world;
  std::set<std::pair<std::string, std::string>> _told;  // files and rows
  std::vector<Refusal> _refused;
};

}  // namespace

std::vector<TableMistake> findFactoryMistakes(std::span<const TableMistake> told) { return Trial(told).Run(); }

}  // namespace App
