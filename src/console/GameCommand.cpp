#include "console/GameCommand.h"

#include "core/EnumUtils.h"
#include "data/CoreComponents.h"
#include "worlds/WorldManager.h"

namespace DeveloperConsole {

const std::string& Call::Word(size_t index) const {
  static const std::string none;
  return Has(index) ? words[index] : none;
}

Entity findPlayer(World& game) {
  const auto players = game.GetEntities().With<Data::Components::PlayerComponent>().AsSet();
  return players->Count() > 0 ? players->GetEntities()[0] : Entity{};
}

std::string Filter::HeaderOf(std::string_view what) const {
  return text.empty() ? std::string(what) : fmt::format("{} LIKE '{}'", what, text);
}

bool Filter::Passes(std::string_view name) const {
  const auto isSame = [](char a, char b) { return Core::Detail::lower(a) == Core::Detail::lower(b); };
  return !std::ranges::search(name, text, isSame).empty() || text.empty();
}

static std::string helpOf(const Usage& usage) {
  std::string help = "usage:";
  for (const std::string_view line : usage) help += fmt::format("\n\t{}", line);
  return help;
}

GameCommand::GameCommand(std::string_view word, std::string_view oneLine, const Usage& usage, Ways ways,
                         std::string_view first, std::string_view complaint)
    : ConsoleCommand(word, oneLine, helpOf(usage)), _ways(std::move(ways)), _first(first), _complaint(complaint) {}

void GameCommand::Execute(const std::vector<std::string>& words) {
  const std::string& chosen = words.empty() ? _first : words.front();
  const Call call{name, std::span(words).subspan(std::min<size_t>(words.size(), 1)),
                  Managers::WorldManager::GetWorld(Global::Worlds::GAME)};
  const auto way = std::ranges::find(_ways, chosen, &Way::word);
  way == _ways.end() ? call.LogError("{}", _complaint) : way->act(call);
}

}  // namespace DeveloperConsole
