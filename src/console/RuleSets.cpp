#include "console/Commands.h"
#include "core/ListMap.h"
#include "data/CoreComponents.h"
#include "data/Spawning.h"
#include "database/Tables.h"

namespace DeveloperConsole {

using namespace Data;
using namespace Data::Components;

namespace {

std::string unitOf(const RuleSet& rules) {
  const auto* row = rules.units.empty() ? nullptr : Database::Unit::GetEntity(rules.units.front());
  return row ? row->name() : "";
}

void show(const Call& call, Entity entity, std::string_view colour) {
  const auto& rules = entity.Get<RuleSet>();
  const auto& state = entity.Get<RuleSetState>();
  call.Log("<color={}>RuleSet</color> - Unit: {}; Requested: {}; Expected: {}; Spawned: {}; Ignored: {}", colour,
           unitOf(rules), rules.unitsCount, state.spawned, state.spawned - state.ignoredUnitsAmount,
           state.ignoredUnitsAmount);
}

void showIgnored(const Call& call, std::span<const Entity> entities) {
  Core::ListMap<std::string, int> ignored;  // by unit
  int total = 0;
  for (const Entity entity : entities) {
    const int amount = entity.Get<RuleSetState>().ignoredUnitsAmount;
    if (amount > 0) ignored[unitOf(entity.Get<RuleSet>())] += amount;
    total += amount;
  }
  call.LogHeader("All Ignored Units");
  for (const auto& [unit, amount] : ignored) call.Log("Unit: {} - {}", unit, amount);
  call.Log("Total ignored units: {}", total);
}

void list(const Call& call) {
  const std::string& which = call.Word(0);
  const bool isActive = !call.Has(0) || which == "-active", isAll = which == "-all";
  if (!isActive && !isAll && which != "-ignored") return call.LogError("Unknown attribute");
  if (!call.game) return;
  const auto sets = call.game->GetEntities().With<RuleSetState, RuleSet>().Without<Disposing>().AsSet();
  if (!isActive && !isAll) return showIgnored(call, sets->GetEntities());
  call.LogHeader(isAll ? "Level RuleSets" : "Active RuleSets");
  for (const Entity entity : sets->GetEntities()) {
    const bool isDone = entity.IsEnabled<Disabled>(), hasBegun = entity.Get<RuleSetState>().spawned > 0;
    if (isAll) {
      show(call, entity, isDone ? "green" : hasBegun ? "yellow" : "red");
    } else if (!isDone && hasBegun) {
      show(call, entity, "yellow");
    }
  }
}

}  // namespace

std::unique_ptr<GameCommand> makeRuleSets() {
  return std::make_unique<GameCommand>("rulesets", "allows to list rule sets",
                                       Usage{"list [-all | -active | -ignored]"}, Ways{{"list", list}}, "list",
                                       "Unknown subCommand");
}

}  // namespace DeveloperConsole
