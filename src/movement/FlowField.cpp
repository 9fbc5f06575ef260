#include "movement/FlowField.h"

#include "data/CoreComponents.h"

namespace Systems {

using namespace Data::Components;
using glm::ivec2;

namespace {

constexpr ivec2 STRAIGHT[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
constexpr ivec2 DIAGONAL[] = {
    {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};  // each between the straight one of its place and the next

// Neighbours that close a gap between them: opposite ones, and those a knight's move apart.
constexpr std::pair<ivec2, ivec2> GAPS[] = {{{1, 0}, {-1, 0}},  {{0, 1}, {0, -1}},  {{1, 1}, {-1, -1}},
                                            {{-1, 1}, {1, -1}}, {{-1, 1}, {0, -1}}, {{1, 1}, {0, -1}},
                                            {{-1, -1}, {0, 1}}, {{1, -1}, {0, 1}},  {{-1, -1}, {1, 0}},
                                            {{-1, 1}, {1, 0}},  {{1, 1}, {-1, 0}},  {{1, -1}, {-1, 0}}};

// Whether the middle one of nine cells is free but too narrow to stand in, by which of the nine are taken, row by row.
constexpr auto isHole = [] {
  std::array<bool, 512> holes{};
  for (int taken = 0; taken < 512; ++taken) {
    const auto isTaken = [&](ivec2 cell) { return taken >> ((cell.y + 1) * 3 + cell.x + 1) & 1; };
    if (isTaken({0, 0})) continue;
    for (const auto& [first, second] : GAPS) holes[taken] |= isTaken(first) && isTaken(second);
  }
  return holes;
}();

}  // namespace

void FlowField::Occupy(Norvec::Entity unit, const Position& position) {
  if (unit.Has<PlayerComponent>()) return;
  if (unit.IsEnabled<Velocity>() && unit.Get<Velocity>().value.Get() != glm::vec2(0)) return;
  Occupy(position.value, unit.Get<RVOAgent>().radius);
}

void FlowField::Occupy(glm::vec2 position, float radius) {
  const glm::vec2 place = position - _center;
  // Twice its size: whoever passes has a body as well.
  const float reach = 2 * radius;
  const float border = MAX * CELLSIZE + reach + CELLSIZE;
  if (!(std::abs(place.x) <= border && std::abs(place.y) <= border)) return;
  const ivec2 cell = CellOf(place);
  const int cells = static_cast<int>(std::ceil(reach / CELLSIZE));
  for (int y = cell.y - cells; y <= cell.y + cells; ++y)
    for (int x = cell.x - cells; x <= cell.x + cells; ++x) {
      const glm::vec2 way = glm::vec2(x, y) * CELLSIZE - place;
      if (!IsCellValid({x, y}) || glm::dot(way, way) >= reach * reach) continue;
      GetNode({x, y}).cost = OCCUPIED_COST;
      _isOccupied = true;
    }
}

void FlowField::Reset() {
  if (!std::exchange(_isOccupied, false)) return;
  for (Node& node : _nodes) node.cost = 1;
}

void FlowField::Compute() {
  _job = Engine::Jobs::run([this] {
    PluckHoles();
    FindWays();
  });
}

// A filled cell counts for those after it.
void FlowField::PluckHoles() {
  if (!_isOccupied) return;
  std::array<uint32_t, WIDTH + 2> taken{};  // a bit for each cell, with a free border around them
  for (int y = 0; y < WIDTH; ++y)
    for (int x = 0; x < WIDTH; ++x)
      if (_nodes[y * WIDTH + x].cost > 1) taken[y + 1] |= 2u << x;
  for (int y = 0; y < WIDTH; ++y)
    for (int x = 0; x < WIDTH; ++x) {
      const uint32_t around = (taken[y] >> x & 7) | (taken[y + 1] >> x & 7) << 3 | (taken[y + 2] >> x & 7) << 6;
      if (!isHole[around]) continue;
      _nodes[y * WIDTH + x].cost = OCCUPIED_COST;
      taken[y + 1] |= 2u << x;
    }
}

// Spreads from the centre, the cheapest cell first. A cell keeps the place in the queue that it first got.
void FlowField::FindWays() {
  struct Open {
    float cost;
    ivec2 cell;
  };
  std::array<Open, WIDTH * WIDTH> queue;
  const auto dearer = [](const Open& a, const Open& b) { return a.cost > b.cost; };
  std::bitset<WIDTH * WIDTH> known;
  auto end = queue.begin();
  *end++ = {0, {0, 0}};
  known.set(IndexOf({0, 0}));
  GetNode({0, 0}).costSoFar = 0;
  GetNode({0, 0}).next = {0, 0};

  while (end != queue.begin()) {
    std::pop_heap(queue.begin(), end--, dearer);
    const ivec2 current = end->cell;
    const float costSoFar = GetNode(current).costSoFar;
    const auto reach = [&](ivec2 cell, float cost) {
      Node& node = GetNode(cell);
      const bool isKnown = known.test(IndexOf(cell));
      if (isKnown && costSoFar + cost >= node.costSoFar) return;
      node.costSoFar = costSoFar + cost;
      node.next = current;
      if (isKnown) return;
      known.set(IndexOf(cell));
      *end++ = {node.costSoFar, cell};
      std::push_heap(queue.begin(), end, dearer);
    };
    float straightCost[4] = {};
    for (int i = 0; i < 4; ++i) {
      const ivec2 cell = current + STRAIGHT[i];
      if (!IsCellValid(cell)) continue;
      straightCost[i] = GetNode(cell).cost;
      reach(cell, straightCost[i]);
    }
    for (int i = 0; i < 4; ++i) {
      const ivec2 cell = current + DIAGONAL[i];
      if (!IsCellValid(cell)) continue;
      // Nobody squeezes through between two who stand side by side.
      const float a = straightCost[i], b = straightCost[(i + 1) % 4];
      reach(cell, (a <= 1 || b <= 1 ? GetNode(cell).cost : std::max(a, b)) * std::numbers::sqrt2_v<float>);
    }
  }
}

glm::vec2 FlowField::GetVelocity(glm::vec2 desired, glm::vec2 position) const {
  const glm::vec2 place = (position - _center) / CELLSIZE;
  if (!(std::abs(place.x) < MAX + 1 && std::abs(place.y) < MAX + 1)) return desired;
  const ivec2 cell(place), distance = glm::abs(cell);
  const Node& node = GetNode(cell);
  const float freeCost = static_cast<float>(std::max(distance.x, distance.y)) +
                         (std::numbers::sqrt2_v<float> - 1) * static_cast<float>(std::min(distance.x, distance.y));
  if (node.costSoFar <= freeCost + 1e-3f) return desired;
  return glm::normalize(glm::vec2(node.next - cell));
}

}  // namespace Systems
