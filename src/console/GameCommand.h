#pragma once
// A command of the developers' console for the run that is under way. The first word behind its name chooses what it
// does: each has a function that gets the words behind that one.
//
//   void greet(const Call& call) { call.Log("Hello {}", call.Word(0)); }
//   const Usage usage{"greet [<name>]"};
//   console.Add(std::make_unique<GameCommand>("crowd", "talks to units", usage, Ways{{"greet", greet}}));

#include "ecs/EntityContainers.h"
#include "engine/canvas/Console.h"

namespace DeveloperConsole {

using Norvec::copyOf;
using Norvec::Entity;
using Norvec::World;

// The player's creature; the empty entity when there is none.
Entity findPlayer(World& game);

struct Call {
  std::string_view command;
  std::span<const std::string> words;
  World* game;  // none between runs

  bool Has(size_t index) const { return index < words.size(); }
  const std::string& Word(size_t index) const;  // empty when there is none
  Entity FindPlayer() const { return game ? findPlayer(*game) : Entity(); }

  template <class... A>
  void Log(fmt::format_string<A...> text, A&&... args) const {
    Engine::Log::message(text, std::forward<A>(args)...);
  }
  void LogHeader(std::string_view text) const { Log("-----{}-----", text); }
  template <class... A>
  void LogError(fmt::format_string<A...> text, A&&... args) const {
    Engine::Log::write(Engine::LogLevel::Error, fmt::format(text, std::forward<A>(args)...), command);
  }
};

// A header, and the rows that the second word occurs in, whatever its case; all of them without one.
struct Filter {
  std::string text;

  explicit Filter(const std::string& word) : text(Engine::Detail::trimmed(word)) {}
  std::string HeaderOf(std::string_view what) const;  // "ALL UNITS LIKE 'bee'"
  bool Passes(std::string_view name) const;
};

using Usage = std::vector<std::string_view>;
struct Way {
  std::string_view word;
  void (*act)(const Call& call);
};
using Ways = std::vector<Way>;

class GameCommand final : public Engine::ConsoleCommand {
 public:
  // Without any word the command acts as if `first` were there.
  GameCommand(std::string_view word, std::string_view oneLine, const Usage& usage, Ways ways,
              std::string_view first = "list", std::string_view complaint = "Unknown subcommand");
  void Execute(const std::vector<std::string>& words) override;

 private:
  const Ways _ways;
  const std::string _first, _complaint;
};

}  // namespace DeveloperConsole
