/*
 * Implements the console command `units`: listing units, spawning one near the player and
 * switching the tracker. makeUnits ties the first word to `list`, `add` or `track`, which read the
 * words after it from the Call and answer through its log. Adding reads the options into a Wish,
 * finds the database row, then picks a place and publishes a spawning message. Render and death
 * figures come from countUnits.
 */
#include "assets/EntityFacade.h"
#include "combat/damage/UnpackCarriers.h"
#include "console/Commands.h"
#include "console/UnitCounters.h"
#include "core/ListMap.h"
#include "core/RND.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "data/MovementContracts.h"
#include "database/NumberTexts.h"
#include "engine/scene/Content.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "worlds/WorldManager.h"

namespace DeveloperConsole {

using namespace Data;
using namespace Data::Components;
using Database::Unit;
using Global::UI::TrackerCommand;

namespace {

void listActive(const Call& call) {
  const auto units = call.game->GetEntities().With<Health, UnitClass>().Without<Dying, Disposing>().AsSet();
  if (units->Count() == 0) return call.Log("No units found");
  Core::ListMap<UnitClass, int> counts;
  for (const Entity unit : units->GetEntities()) ++counts[unit.Get<UnitClass>()];
  call.LogHeader("ACTIVE UNITS");
  int position = 0;
  for (const auto& [unitClass, count] : counts) call.Log("{}: {} - {}", position++, Core::ToString(unitClass), count);
  call.Log("Total: {}", units->Count());
}

void listAll(const Call& call) {
  const Filter filter(call.Word(1));
  call.LogHeader(filter.HeaderOf("ALL UNITS"));
  int count = 0;
  for (const Unit* row : Unit::FindEntities())
    if (row->type().Get() != Global::UnitType::Player && filter.Passes(row->name()))
      call.Log("{} [id:{}]: {}", count++, row->GetIndex(), row->name());
}

void list(const Call& call) {
  const std::string& what = call.Word(0);
  // Answered before the check for a game, since it reads only the database and so works outside a
  // run.
  if (what == "-all") return listAll(call);
  const bool isActive = !call.Has(0) || what == "-active", isRender = what == "-render";
  if (!isActive && !isRender && what != "-dead") return call.LogError("Unknown attribute for list command");
  if (!call.game) return;
  if (isActive) return listActive(call);
  const ConsoleStatistics counts = countUnits(*call.game);
  if (isRender) {
    call.LogHeader("UNITS BY RENDER");
    call.Log("In Render Units: {}", counts.allUnitsCount - counts.outOfRenderUnitsCount);
    call.Log("Out Render Units: {}", counts.outOfRenderUnitsCount);
    call.Log("Total Units: {}", counts.allUnitsCount);
  } else {
    call.LogHeader("DEAD UNITS");
    call.Log("Dead Enemy Units: {}", counts.killedEnemyUnitsCount);
    call.Log("Dead Ally Units: {}", counts.killedAllyUnitsCounts);
    call.Log("Total Dead Units: {}", counts.killedEnemyUnitsCount + counts.killedAllyUnitsCounts);
  }
}

// Made when it is first asked for.
ConsoleStatsTracker& tracker() {
  // Reuses a tracker that is already there, so that later commands act on the same counters
  // instead of a second panel.
  auto* shown = Engine::Scenes::findComponent<ConsoleStatsTracker>(true);
  if (shown) return *shown;
  const auto original = Engine::Assets::load<Engine::Template>("UI/HUD/ConsoleTracker");
  return Engine::Instantiate(original->GetOriginal()).GetComponent<ConsoleStatsTracker>();
}

void track(const Call& call) {
  static constexpr std::pair<std::string_view, TrackerCommand> commands[] = {
      {"", TrackerCommand::ToggleVisibility},
      {"-render", TrackerCommand::ToggleRenderedUnitsCounter},
      {"-dead", TrackerCommand::ToggleDeadUnitsCounter},
      {"-active", TrackerCommand::ToggleActiveUnitsCounter}};
  const auto* found = std::ranges::find(commands, call.Word(0), &std::pair<std::string_view, TrackerCommand>::first);
  if (found == std::end(commands)) return call.LogError("Unknown attribute for tracker command");
  if (call.game) tracker().On(found->second);
}

// Takes a word that reads as a whole number as an index and never tries it as a name. With 50
// rows, 0 to 49 are in range, while -1 and 50 are logged as not found. Null means that an error
// has already been logged, so the caller can just stop.
Unit* findRow(const Call& call) {
  const std::string& which = call.Word(0);
  Unit* row = nullptr;
  if (const auto index = Database::readInt(which)) {
    if (*index >= 0 && *index < Unit::CountEntities()) row = Unit::GetEntity(*index);
    if (!row) call.LogError("Unit with id {} not found", *index);
  } else if (!(row = Unit::GetEntity(which))) {
    call.LogError("Unit with name {} not found", which);
  }
  if (!row || row->type().Get() != Global::UnitType::Player) return row;
  call.LogError("Can't create another Player unit");
  return nullptr;
}

// What `add` was asked for. The defaults give an enemy close to the player in a random direction,
// since an unset angle is different from 0 degrees.
struct Wish {
  uint32_t team = TargetType::ENEMY;
  float radius = 0;
  std::optional<int> angle;  // degrees
  bool usesSpawnPoints = true;
};

// Options stand in any order. A last one without its number is ignored, as are unknown words.
std::optional<Wish> readWish(const Call& call) {
  Wish wish;
  for (size_t i = 1; i < call.words.size(); ++i) {
    const std::string& option = call.Word(i);
    if (option == "-ally") wish.team = TargetType::PLAYER;
    if (option == "-noSpawnPoints") wish.usesSpawnPoints = false;
    // Comes after the two options without a value, so that a closing `-ally` still counts, and
    // before those that read the next word.
    if (!call.Has(i + 1)) break;
    if (option == "-radius") {
      // Steps onto the number, so that the loop doesn't take it for an option. In `Zombie -radius
      // 5 -ally`, i goes from 1 to 2 here and on to 3 for `-ally`.
      const auto radius = Database::readFloat(call.Word(++i));
      if (!radius || !std::isfinite(*radius)) return call.LogError("Invalid radius input"), std::nullopt;
      wish.radius = *radius;
    } else if (option == "-angle") {
      wish.angle = Database::readInt(call.Word(++i));
      if (!wish.angle) return call.LogError("Invalid angle input"), std::nullopt;
    }
  }
  return wish;
}

void add(const Call& call) {
  if (!call.Has(0)) return call.LogError("No unit selected to add");
  const std::optional<Wish> wish = readWish(call);
  const Unit* row = wish ? findRow(call) : nullptr;
  const Entity player = call.FindPlayer();
  if (!row || !player) return;

  const float angle = glm::radians(static_cast<float>(wish->angle.value_or(0)));
  const glm::vec2 direction =
      wish->angle ? glm::vec2(std::cos(angle), std::sin(angle)) : call.game->Get<Core::RND>().NextDirection();
  // Asks for at least the player's own agent radius: if that is 0.5, a wish of 3 gives 3 and the
  // default 0 gives 0.5.
  const float distance = std::max(wish->radius, player.Get<RVOAgent>().radius.Get());
  glm::vec2 place = player.Get<Position>().value + distance * direction;
  auto& obstacles = Managers::WorldManager::Get<Data::IObstacleManager>(Global::Worlds::ROOT);
  if (!obstacles.CheckPosition(place, TargetType::GROUND))
    place = obstacles.CorrectPosition({0, 0}, place, TargetType::GROUND, wish->usesSpawnPoints);
  // Nobody hurts it before it has arrived, which takes a step.
  const auto spawned = call.game->Subscribe<Data::Messages::UnitSpawnedMessage>([](const auto& message) {
    message.entity.template Disable<Health>();
    Mark<Systems::UnpackEnableComponentSystem, Health>(message.entity);
  });
  // Published while `spawned` is subscribed: the handler has to be there first, and it goes when
  // this function returns, so that later spawns aren't touched by it.
  call.game->Publish(Data::Messages::UnitSpawningMessage{
      .position = place,
      .id = row->GetId(),
      .targetType = {wish->team | DataAccess::EntityFacade::GetUnitTargetType(*row)},
      .immediate = true});
  call.Log("Unit {} added", row->name());
}

}  // namespace

// The handlers get the words after their own, so Word(0) is already the option or the unit. A new
// way needs its entry here and a line in the usage text.
std::unique_ptr<GameCommand> makeUnits() {
  return std::make_unique<GameCommand>(
      "units", "allows to add/list units",
      Usage{"add <string/int> [-ally] [-radius <float>] [-angle <int>]",
            "list [-all [<string>] | -dead | -active | -render]", "tracker [-render | -dead | -active]"},
      Ways{{"list", list}, {"add", add}, {"tracker", track}});
}

}  // namespace DeveloperConsole
