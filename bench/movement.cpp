// The crowd by itself: agents that close in on one point, with obstacles on their way.

#include <benchmark/benchmark.h>

#include "movement/crowd/Avoidance.h"
#include "movement/crowd/Simulator.h"

namespace RVO {
namespace {

constexpr float PI = 3.1415927f;

// Agents in a ring around the player, who stands still at the centre; walls stand in their way.
void closeIn(Simulator& crowd, int count) {
  crowd.defaultAgent = {
      .radius = 8, .maxSpeed = 60, .neighborDist = 12, .maxNeighbors = 8, .timeHorizon = 0.1f, .timeHorizonObst = 0.5f};
  const int player = crowd.addAgent({0, 0}, 0x10001);
  crowd.getAgent(player).maxNeighbors = 0;
  crowd.getAgent(player).prefVelocity = {};
  for (int i = 0; i < count; ++i) {
    const float angle = 2.39996f * static_cast<float>(i), distance = 60 + 14 * std::sqrt(static_cast<float>(i));
    const glm::vec2 place = distance * glm::vec2(std::cos(angle), std::sin(angle));
    const int id = crowd.addAgent(place, 0x10002);
    crowd.getAgent(id).prefVelocity = -60.f * glm::normalize(place);
  }
  const auto box = [&](glm::vec2 centre, glm::vec2 half) {
    const glm::vec2 corners[]{centre - half, centre + glm::vec2(half.x, -half.y), centre + half,
                              centre + glm::vec2(-half.x, half.y)};
    crowd.addObstacle(corners, TARGET_TYPE_GROUND);
  };
  box({}, {3000, 3000});
  for (int i = 0; i < 24; ++i) {
    const float angle = 2 * PI * static_cast<float>(i) / 24;
    box((i % 2 ? 200.f : 350.f) * glm::vec2(std::cos(angle), std::sin(angle)), {20, 12});
  }
  for (int i = 0; i < 200; ++i) {
    crowd.doStep();
    crowd.waitStep();
    for (int id = 2; id <= count + 1; ++id) crowd.getAgent(id).prefVelocity = unit(-crowd.getAgent(id).position) * 60.f;
  }
}

void perAgent(benchmark::State& state) {
  state.counters["per agent"] = benchmark::Counter(
      static_cast<double>(state.range(0)), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

// A whole step, on all processors.
void CrowdStep(benchmark::State& state) {
  Simulator crowd;
  closeIn(crowd, static_cast<int>(state.range(0)));
  for (auto _ : state) {
    crowd.doStep();
    crowd.waitStep();
  }
  perAgent(state);
}
BENCHMARK(CrowdStep)->RangeMultiplier(2)->Range(64, 4096)->UseRealTime();

// The two phases that count, on one processor.
struct Phases {
  explicit Phases(int count) {
    closeIn(crowd, count);
    for (int id = 1; id <= count + 1; ++id) agents.push_back(crowd.getAgent(id));
    indexOf.resize(agents.size() + 1);
    tree.Build(agents, indexOf);
  }
  Simulator crowd;
  std::vector<Agent> agents;
  std::vector<int> indexOf;
  AgentTree tree;
};

void SortingAgents(benchmark::State& state) {
  Phases phases(static_cast<int>(state.range(0)));
  for (auto _ : state) phases.tree.Build(phases.agents, phases.indexOf);
  perAgent(state);
}
BENCHMARK(SortingAgents)->Arg(1000);

void ChoosingVelocities(benchmark::State& state) {
  Phases phases(static_cast<int>(state.range(0)));
  const Surroundings around{phases.agents, phases.tree, phases.crowd.GetObstacleMap(), phases.crowd.timeStep};
  for (auto _ : state)
    for (Agent& agent : phases.agents) computeVelocity(agent, around);
  perAgent(state);
}
BENCHMARK(ChoosingVelocities)->Arg(1000);

}  // namespace
}  // namespace RVO
