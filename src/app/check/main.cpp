// The program behind tools/check-content.

#include <fstream>

#include "app/check/ContentMistakes.h"
#include "database/Mechanics.h"
#include "engine/Log.h"
#include "engine/loop/Loop.h"

int main() {
  const Engine::Loop loop(Engine::Loop::Pace::Driven);
  Engine::LogCapture log;  // all that matters is among the mistakes
  std::vector<std::string> mistakes = App::findMistakes();
  if (mistakes.empty()) mistakes = App::findStartMistakes();
  for (const std::string& mistake : mistakes) fmt::print("{}\n", mistake);
  if (mistakes.empty()) fmt::print("No mistakes.\n");
  std::ofstream("content/Mechanics.md") << Database::describeMechanics();
  return !mistakes.empty();
}
