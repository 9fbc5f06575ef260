#include <gtest/gtest.h>

#include <random>

#include "engine/Log.h"
#include "movement/crowd/Simulator.h"

namespace RVO {
namespace {

constexpr uint32_t PLAYER = 0x10001, ENEMY = 0x10002, FLYER = 0x20002;

struct CrowdTest : testing::Test {
  CrowdTest() {
    crowd.defaultAgent = {.radius = 8,
                          .maxSpeed = 50,
                          .neighborDist = 20,
                          .maxNeighbors = 8,
                          .timeHorizon = 0.1f,
                          .timeHorizonObst = 0.5f};
  }
  void Step(int count = 1) {
    for (int i = 0; i < count; ++i) {
      crowd.doStep();
      crowd.waitStep();
    }
  }
  int AddBox(glm::vec2 min, glm::vec2 max, bool isRoom = false) {
    std::vector<glm::vec2> corners{min, {max.x, min.y}, max, {min.x, max.y}};
    if (isRoom) std::reverse(corners.begin(), corners.end());
    return crowd.addObstacle(corners, TARGET_TYPE_GROUND);
  }
  // Adds the rim that a new map drops, and lets the obstacles take effect.
  void BuildMap() {
    AddBox({-5000, -5000}, {5000, 5000});
    const int id = crowd.addAgent({4000, 4000}, 0);
    Step();
    crowd.removeAgent(id);
  }
  glm::vec2 Place(int id) const { return crowd.getAgent(id).position; }

  Simulator crowd;
};

TEST_F(CrowdTest, AgentsComeAndGo) {
  const int first = crowd.addAgent({0, 0}, ENEMY), second = crowd.addAgent({100, 0}, ENEMY);
  const int third = crowd.addAgent({200, 0}, 0);
  EXPECT_EQ(first, 1);
  EXPECT_EQ(crowd.getAgent(third).maxNeighbors, 0);
  crowd.removeAgent(first);
  Step();
  EXPECT_EQ(Place(second), glm::vec2(100, 0));
  EXPECT_EQ(Place(third), glm::vec2(200, 0));
  Engine::LogCapture log;
  crowd.removeAgent(first);
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text, "Agent with ID=1 was already removed");
  EXPECT_EQ(crowd.addAgent({0, 0}, ENEMY), 4);
  crowd.Clear();
  EXPECT_EQ(crowd.addAgent({0, 0}, ENEMY), 1);
}

TEST_F(CrowdTest, ClosestEnemies) {
  const int player = crowd.addAgent({0, 0}, PLAYER);
  crowd.getAgent(player).neighborDist = 0;
  crowd.getAgent(player).maxNeighbors = 0;
  std::vector<int> enemies;
  for (int i = 0; i < 60; ++i) enemies.push_back(crowd.addAgent({300 + 20 * i, 3 * i}, i % 2 ? FLYER : ENEMY));
  const int both = crowd.addAgent({0, 250}, 0x10003);
  const int neutral = crowd.addAgent({0, 1}, 0);
  Step();
  EXPECT_EQ(crowd.getClosestEnemy(player), both);
  EXPECT_EQ(crowd.getClosestEnemy(enemies[30]), player);
  EXPECT_EQ(crowd.getClosestEnemy(neutral), 0);
  crowd.getAgent(player).removed = true;
  EXPECT_EQ(crowd.getClosestEnemy(player), 0);
}

TEST_F(CrowdTest, BodiesPart) {
  // At one point with one velocity, which leaves no direction to take.
  const int a = crowd.addAgent({5, 5}, ENEMY), b = crowd.addAgent({5, 5}, ENEMY);
  const int flyer = crowd.addAgent({5, 5}, FLYER);
  Step(20);
  EXPECT_GT(glm::distance(Place(a), Place(b)), 15.9f);
  EXPECT_EQ(Place(flyer), glm::vec2(5, 5));
}

TEST_F(CrowdTest, SpeedHasALimit) {
  const int id = crowd.addAgent({0, 0}, ENEMY);
  crowd.getAgent(id).prefVelocity = {300, 400};
  Step();
  EXPECT_NEAR(glm::distance(Place(id), glm::vec2(30, 40) * crowd.timeStep), 0, 1e-4f);
  crowd.getAgent(id).controlled = true;
  crowd.getAgent(id).prefVelocity = {};
  Step();
  EXPECT_NEAR(glm::length(crowd.getAgent(id).velocity), 50, 1e-4f);  // goes on as it was
}

TEST_F(CrowdTest, NobodyIsSqueezedOutOfAThrongFasterThanHeRuns) {
  std::vector<int> ids;
  for (int i = 0; i < 200; ++i) {
    const float angle = 2.4f * static_cast<float>(i);
    ids.push_back(crowd.addAgent(2.f * std::sqrt(angle) * glm::vec2(std::cos(angle), std::sin(angle)), ENEMY));
  }
  float fastest = 0;
  for (int step = 0; step < 50; ++step) {
    Step();
    for (const int id : ids) fastest = std::max(fastest, glm::length(crowd.getAgent(id).velocity));
  }
  EXPECT_NEAR(fastest, 50, 0.01f);
}

TEST_F(CrowdTest, TwoCrowdsPassThroughEachOther) {
  crowd.defaultAgent.neighborDist = 40;  // they meet at twice their speed
  std::vector<int> ids;
  for (int i = 0; i < 400; ++i) {
    const float side = i % 2 ? 1 : -1;
    const int row = i / 2 % 20, column = i / 40;
    ids.push_back(crowd.addAgent({side * (150 + 40 * column), 40 * row + 3 * side}, ENEMY));
    crowd.getAgent(ids.back()).prefVelocity = {-side * 50, 0};
  }
  float deepest = 0;
  for (int step = 0; step < 334; ++step) {  // 20 seconds
    Step();
    for (size_t i = 0; i < ids.size(); ++i)
      for (size_t j = i + 1; j < ids.size(); ++j)
        deepest = std::max(deepest, 16 - glm::distance(Place(ids[i]), Place(ids[j])));
  }
  EXPECT_LT(deepest, 0.8f);
  for (size_t i = 0; i < ids.size(); ++i) EXPECT_GT(Place(ids[i]).x * (i % 2 ? -1 : 1), 200) << ids[i];
}

TEST_F(CrowdTest, WallsHoldAndAreWalkedAround) {
  AddBox({-400, -400}, {400, 400}, true);
  AddBox({-20, -60}, {20, 60});
  BuildMap();
  const int walker = crowd.addAgent({-200, 10}, ENEMY), flyer = crowd.addAgent({-200, 10}, FLYER);
  const int outward = crowd.addAgent({300, 300}, ENEMY);
  for (int i = 0; i < 200; ++i) {
    for (const int id : {walker, flyer}) crowd.getAgent(id).prefVelocity = unit(glm::vec2(200, 10) - Place(id)) * 50.f;
    crowd.getAgent(outward).prefVelocity = {50, 30};
    Step();
    const glm::vec2 gap = glm::max(glm::vec2(0), glm::abs(Place(walker)) - glm::vec2(20, 60));
    ASSERT_GT(glm::length(gap), 7.9f) << i;
  }
  EXPECT_GT(Place(flyer).x, 180);
  EXPECT_LT(Place(outward).x, 392.1f);
  EXPECT_LT(Place(outward).y, 392.1f);
  EXPECT_GT(Place(outward).y, 390);
}

TEST_F(CrowdTest, MovesStopAtWallsAndSlide) {
  AddBox({-400, -400}, {400, 400}, true);
  const int box = AddBox({0, 0}, {100, 100});
  BuildMap();
  const int walker = crowd.addAgent({-50, 50}, ENEMY), flyer = crowd.addAgent({-50, 50}, FLYER);
  struct Case {
    int id;
    glm::vec2 from, to, expected;
    bool hit;
  };
  for (const Case& one :
       {Case{walker, {-10, 50}, {-5, 55}, {-5, 55}, false}, Case{walker, {-10, 50}, {10, 50}, {-0.01f, 50}, true},
        Case{walker, {-10, 50}, {10, 70}, {-0.007f, 70}, true}, Case{flyer, {-10, 50}, {10, 50}, {10, 50}, false},
        Case{walker, {390, 390}, {410, 420}, {399.99f, 399.99f}, true},
        Case{walker, {390, 0}, {390, 5}, {390, 5}, false}}) {
    bool hit = false;
    const glm::vec2 end = crowd.checkDesiredPositionAgainstObstacles(one.id, one.from, one.to, hit);
    EXPECT_NEAR(glm::distance(end, one.expected), 0, 0.02f) << end.x << " " << end.y;
    EXPECT_EQ(hit, one.hit);
  }
  EXPECT_FALSE(crowd.GetObstacleMap().IsVisible({-50, 50}, {150, 50}, 5, TARGET_TYPE_GROUND));
  EXPECT_TRUE(crowd.GetObstacleMap().IsVisible({-50, 50}, {150, 50}, 5, 0x20000));
  EXPECT_TRUE(crowd.GetObstacleMap().IsVisible({-50, 106}, {150, 106}, 5, TARGET_TYPE_GROUND));

  crowd.RemoveObstacle(box);
  Step();
  bool hit = false;
  EXPECT_EQ(crowd.checkDesiredPositionAgainstObstacles(walker, {-10, 50}, {10, 50}, hit), glm::vec2(10, 50));
}

// Far from the middle of a map, where floats are coarse: along the wall, and in steps that end right on it.
TEST_F(CrowdTest, NobodySlipsThroughAWall) {
  AddBox({-574, -4000}, {574, 4000}, true);
  BuildMap();
  const int walker = crowd.addAgent({0, 0}, ENEMY);
  const auto walk = [&](glm::vec2 at, glm::vec2 step) {
    for (int i = 0; i < 2000 && at.x > -574; ++i) {
      bool hit = false;
      at = crowd.checkDesiredPositionAgainstObstacles(walker, at, at + step, hit);
    }
    EXPECT_GT(at.x, -574) << step.x << " " << step.y;
    EXPECT_NEAR(at.y, 2000 * step.y, 1) << step.x;
  };
  for (float slant = 1e-5f; slant < 1; slant *= 1.3f) walk({-573.9f, 0}, {-slant, 1.5f});
  for (const float step : {1, 2, 4, 8}) walk({-542, 0}, {-step, -0.0003f});
}

// Where obstacles lie across each other, a slide along one leads into the next.
TEST_F(CrowdTest, NoMoveLeadsIntoAWall) {
  std::mt19937 random(1);
  const auto place = [&](float reach) { return reach * (glm::vec2(random() % 2001, random() % 2001) / 1000.f - 1.f); };
  std::vector<std::array<glm::vec2, 3>> wedges(25);
  AddBox({-200, -200}, {200, 200}, true);
  for (auto& wedge : wedges) {
    const glm::vec2 middle = place(180);
    for (glm::vec2& corner : wedge) corner = middle + place(60);
    if (leftOf(wedge[0], wedge[1], wedge[2]) < 0) std::swap(wedge[0], wedge[1]);
    crowd.addObstacle(wedge, TARGET_TYPE_GROUND);
  }
  BuildMap();
  const int walker = crowd.addAgent({0, 0}, ENEMY);
  const auto depth = [&](glm::vec2 point) {
    float deepest = std::max(std::abs(point.x), std::abs(point.y)) - 200;
    for (const auto& [a, b, c] : wedges) {
      const auto behind = [&](glm::vec2 from, glm::vec2 to) {
        return leftOf(from, to, point) / glm::distance(from, to);
      };
      deepest = std::max(deepest, std::min({behind(a, b), behind(b, c), behind(c, a)}));
    }
    return deepest;
  };
  for (int start = 0; start < 1000; ++start) {
    glm::vec2 at = place(200);
    if (depth(at) > -0.1f) continue;
    const glm::vec2 step = place(3);
    for (int i = 0; i < 100; ++i) {
      bool hit = false;
      at = crowd.checkDesiredPositionAgainstObstacles(walker, at, at + step, hit);
      ASSERT_LT(depth(at), 0.01f) << start << ", " << i;
    }
  }
}

// Outlines that cross each other cut each other's edges; the rings must stay whole.
TEST(ObstacleMap, CutsKeepRingsClosed) {
  std::vector<Polygon> polygons;
  for (int i = 0; i < 12; ++i) {
    const float angle = 0.5f * static_cast<float>(i);
    const glm::vec2 along(std::cos(angle), std::sin(angle)), across = turnLeft(along);
    polygons.push_back({i,
                        TARGET_TYPE_GROUND,
                        {-50.f * along - 5.f * across, 50.f * along - 5.f * across, 50.f * along + 5.f * across,
                         -50.f * along + 5.f * across}});
  }
  const ObstacleMap map(polygons, &polygons[0]);
  const auto obstacles = map.GetObstacles();
  EXPECT_GT(obstacles.size(), 48u);
  for (size_t i = 0; i < obstacles.size(); ++i) EXPECT_EQ(obstacles[obstacles[i].next].previous, i);
  float range = 1e9f;
  int seen = 0;
  map.Walk({200, 0}, range, 0, [&](int) { ++seen; });
  EXPECT_GT(seen, 12);
}

TEST_F(CrowdTest, QueriesAndProjectiles) {
  std::vector<int> enemies;
  for (int i = 0; i < 40; ++i) enemies.push_back(crowd.addAgent({30 * i, 0}, ENEMY));
  const int player = crowd.addAgent({61, 40}, PLAYER);
  Step();
  std::vector<int> ids;
  const auto any = [](int) { return true; };
  crowd.GetInRadius({60, 0}, 23, 20, any, ids);
  std::sort(ids.begin(), ids.end());
  EXPECT_EQ(ids, (std::vector{enemies[1], enemies[2], enemies[3]}));
  EXPECT_EQ(crowd.GetNearest({61, 25}, 1e9f, any), player);
  EXPECT_EQ(crowd.GetNearest({61, 25}, 1e9f, [&](int id) { return id != player; }), enemies[2]);
  EXPECT_EQ(crowd.GetNearest({61, 25}, 100, any), 0);

  const auto hit = [&](glm::vec2 point, uint32_t teams, int most, std::vector<int> ignored = {}) {
    crowd.getCollidedAgentsForOneProjectile(point, teams, 2.5f, 20, most, ignored, ids);
    return ids;
  };
  EXPECT_EQ(hit({60, 10}, 2, 5), std::vector{enemies[2]});  // contact ends at the whole part of 8 + 2.5
  EXPECT_TRUE(hit({60, 10.2f}, 2, 5).empty());
  EXPECT_TRUE(hit({60, 10}, 1, 5).empty());
  EXPECT_TRUE(hit({60, 10}, 2, 5, {enemies[2]}).empty());
  EXPECT_EQ(hit({61, 35}, 1, 5), std::vector{player});
  crowd.getCollidedAgentsForOneProjectile({61, 1}, 0, 50, 20, 3, {}, ids);
  EXPECT_EQ(ids, (std::vector{enemies[2], enemies[3], enemies[1]}));

  crowd.getAgent(player).position = {161, 40};
  EXPECT_TRUE(hit({61, 35}, 1, 5).empty()) << "the player has run out of its way";
  EXPECT_EQ(hit({161, 35}, 1, 5), std::vector{player});
  crowd.getAgent(player).position = {61, 40};

  crowd.getAgent(enemies[2]).removed = true;
  crowd.getCollidedAgentsForOneProjectile({61, 1}, 0, 50, 20, 1, {}, ids);
  EXPECT_EQ(ids, std::vector{enemies[3]}) << "the dead must not shield the living";

  // An agent that has left is passed over, and so is whoever took its place in memory.
  crowd.removeAgent(enemies[0]);
  crowd.GetInRadius({0, 0}, 10, 20, any, ids);
  EXPECT_TRUE(ids.empty());
  crowd.GetInRadius({61, 40}, 1, 20, any, ids);
  EXPECT_EQ(ids, std::vector{player});
}

TEST_F(CrowdTest, TheNearestIsFoundWhereHeHasGone) {
  for (int i = 0; i < 100; ++i) {
    const int id = crowd.addAgent({20 * (i % 10), 20 * (i / 10)}, ENEMY);
    crowd.getAgent(id).prefVelocity = 50.f * glm::vec2(std::cos(2.4f * i), std::sin(2.4f * i));
  }
  Step();
  for (int i = 0; i < 400; ++i) {
    const glm::vec2 point(10 * (i % 20), 10 * (i / 20));
    float nearest = 1e9f;
    for (int id = 1; id <= 100; ++id) nearest = std::min(nearest, glm::distance(Place(id), point));
    EXPECT_EQ(glm::distance(Place(crowd.GetNearest(point, 1e9f, [](int) { return true; })), point), nearest);
  }
}

// Rounding puts the middle of everybody just above the large one's own, so that all of them stand below it.
TEST(AgentTree, SortsThoseWhoStandWithinALargeOne) {
  std::vector<Agent> agents(12);
  std::vector<int> indexOf(13);
  for (int i = 0; i < 12; ++i) {
    Agent& agent = agents[static_cast<size_t>(i)];
    agent.id = i + 1;
    agent.radius = i == 0 ? 15 : 5;
    agent.position =
        i == 0 ? glm::vec2(-218.02289f, 115.85247f) : glm::vec2(-211, 113.5f + 0.05f * static_cast<float>(i));
  }
  AgentTree tree;
  tree.Build(agents, indexOf);
  int met = 0;
  float range = 100;
  tree.Walk({-211, 114}, range, AgentTree::EVERYBODY, [&](int) { ++met; });
  EXPECT_EQ(met, 12);
}

TEST_F(CrowdTest, TheSameCrowdGoesTheSameWay) {
  const auto run = [&] {
    crowd.Clear();
    AddBox({-50, -20}, {50, 20});
    BuildMap();
    for (int i = 0; i < 300; ++i) crowd.addAgent({15 * (i % 20) - 150, 15 * (i / 20) - 300}, ENEMY);
    std::vector<glm::vec2> places;
    for (int step = 0; step < 300; ++step) {
      for (int id = 2; id <= 301; ++id) crowd.getAgent(id).prefVelocity = unit(glm::vec2(0, 100) - Place(id)) * 50.f;
      Step();
    }
    for (int id = 2; id <= 301; ++id) places.push_back(Place(id));
    return places;
  };
  EXPECT_EQ(run(), run());
}

}  // namespace
}  // namespace RVO
