#include "console/Commands.h"
#include "core/RND.h"
#include "data/MovementContracts.h"
#include "data/TargetType.h"
#include "database/NumberTexts.h"
#include "session/DropSystems.h"
#include "worlds/WorldManager.h"

namespace DeveloperConsole {

using namespace Data;
using namespace Data::Components;
using Database::Drop;

namespace {

constexpr int USUAL_ATTEMPTS = 10, MOST_ATTEMPTS = 10'000;

void list(const Call& call) {
  const Filter filter(call.Word(0));
  call.LogHeader(filter.HeaderOf("ALL DROPS"));
  int count = 0;
  for (const Drop* row : Drop::FindEntities())
    if (filter.Passes(row->name())) call.Log("{} [id:{}]: {}", count++, row->GetIndex(), row->name());
}

int bounded(const Call& call, int attempts) {
  if (attempts < 1) {
    call.Log("Attempts amount set to {} instead of {}", USUAL_ATTEMPTS, attempts);
    return USUAL_ATTEMPTS;
  }
  if (attempts > MOST_ATTEMPTS) call.Log("Attempts amount set to max = {}", MOST_ATTEMPTS);
  return std::min(attempts, MOST_ATTEMPTS);
}

// Free ground at that distance where no other pickup lies too near. The last attempt takes the nearest free ground.
std::optional<glm::vec2> findPlace(World& game, const Drop& row, glm::vec2 centre, float radius, int attempts) {
  auto& obstacles = Managers::WorldManager::Get<Data::IObstacleManager>(Global::Worlds::ROOT);
  auto& rnd = game.Get<Core::RND>();
  for (int left = attempts; left > 0; --left) {
    glm::vec2 place = centre + radius * rnd.NextDirection();
    if (!obstacles.CheckPosition(place, TargetType::GROUND)) {
      if (left > 1) continue;
      place = obstacles.CorrectPosition({0, 0}, place, TargetType::GROUND, false);
    }
    if (!Systems::isCrowded(row, place)) return place;
  }
  return std::nullopt;
}

Drop* findRow(const Call& call) {
  const std::string& item = call.Word(0);
  if (const auto index = Database::readInt(item)) {
    const int last = Drop::CountEntities() - 1;
    if (*index >= 0 && *index <= last) return Drop::GetEntity(*index);
    call.LogError("Can't find drop item with index {}. \nMin index is 0. Max index is {}", *index, last);
    return nullptr;
  }
  Drop* row = Drop::GetEntity(item);
  if (!row) call.LogError("Can't find drop item with name {}", item);
  return row;
}

// A pickup, then "-radius" and how far away, then "-attempts" and how many.
void add(const Call& call) {
  if (!call.Has(0)) return call.LogError("No drop item selected to add");
  if ((call.Has(1) && call.Word(1) != "-radius") || (call.Has(3) && call.Word(3) != "-attempts"))
    return call.LogError("Unknown attribute");
  const auto radius = call.Has(2) ? Database::readFloat(call.Word(2)) : 0;
  if (!radius || !std::isfinite(*radius)) return call.LogError("Invalid radius input");
  const auto attempts = call.Has(4) ? Database::readInt(call.Word(4)) : USUAL_ATTEMPTS;
  if (!attempts) return call.LogError("Invalid spawn attempts input");
  Drop* row = findRow(call);
  const Entity player = call.FindPlayer();
  if (!row || !player) return;

  std::optional<glm::vec2> place = player.Get<Position>().value;
  if (*radius != 0) {
    const int tries = bounded(call, *attempts);
    place = findPlace(*call.game, *row, *place, *radius, tries);
    if (!place)
      return call.LogError(
          "Can't spawn drop in {} attempts.\nIncrease attempts amount or move quib to another position", tries);
  }
  Systems::createPickup(*call.game, *row, *place);
  call.Log("Drop {} created", row->name());
}

}  // namespace

std::unique_ptr<GameCommand> makeDrops() {
  return std::make_unique<GameCommand>("drops", "allows to add/list drops items",
                                       Usage{"add <string/int> [-radius <float> [-attempts <int>]]", "list [<string>]"},
                                       Ways{{"list", list}, {"add", add}});
}

}  // namespace DeveloperConsole
