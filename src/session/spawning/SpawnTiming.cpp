#include "session/spawning/SpawnTiming.h"

namespace Systems::Spawning {

using namespace Data::Components;

int dueUnits(const RuleSet& ruleSet, float now, float previous) {
  const auto& rules = ruleSet.timingRules;
  if (rules.empty()) return 0;
  const auto exactRules = std::count_if(rules.begin(), rules.end(), [](const auto& r) { return r->IsExecutedOnce(); });
  double duration = 0;  // of all intervals
  for (const auto& rule : rules) duration += rule->TotalDuration();

  // Where both kinds stand together, an exact time delivers one unit, as the start of an interval does.
  const int each = duration > 0 ? 1 : static_cast<int>(std::ceil(static_cast<float>(ruleSet.unitsCount) / exactRules));
  const double spread = ruleSet.unitsCount - static_cast<double>(rules.size());  // units within the intervals
  const double step = spread > 0 ? duration / spread : std::numeric_limits<double>::infinity();

  int due = 0;
  for (const auto& rule : rules) {
    const double start = rule->GetStart();
    const auto upTo = [&](float time) {
      if (time < start) return 0;
      if (rule->IsExecutedOnce()) return each;
      const double played = std::min<double>(time - start, rule->TotalDuration());
      return static_cast<int>(std::floor(played / step + 0.001)) + 1;
    };
    due += upTo(now) - upTo(previous);
  }
  return due;
}

}  // namespace Systems::Spawning
