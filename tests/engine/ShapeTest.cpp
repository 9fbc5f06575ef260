#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/loop/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/shape/Collider.h"
#include "engine/shape/Collider2D.h"
#include "engine/shape/Ways.h"

namespace Engine {
namespace {

Outline box(float x, float y, float width, float height) {
  return {{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}};
}

TEST(Area, UnionClosesCracksAndKeepsHoles) {
  const std::vector<std::vector<Outline>> shapes{
      {box(0, 0, 100, 100), box(20, 20, 60, 60)}, {box(102, 0, 50, 100)}, {box(200, 0, 10, 10)}};
  const Area area = Area::Union(shapes, 3);
  EXPECT_EQ(area.GetOutlines().size(), 3u);
  EXPECT_TRUE(area.Contains({10, 50}));
  EXPECT_FALSE(area.Contains({50, 50}));  // the hole
  EXPECT_TRUE(area.Contains({101, 50}));  // the crack between the first two
  EXPECT_FALSE(area.Contains({175, 5}));
  EXPECT_TRUE(area.Contains({205, 5}));

  glm::vec2 hit;
  ASSERT_TRUE(area.Meets({50, 50}, {300, 50}, hit));
  EXPECT_NEAR(hit.x, 80, 0.01);
  ASSERT_TRUE(area.Meets({300, 5}, {0, 5}, hit));
  EXPECT_NEAR(hit.x, 210, 0.01);
  EXPECT_FALSE(area.Meets({50, 30}, {50, 70}, hit));
  ASSERT_TRUE(area.Meets({10, 50}, {50, 50}, hit));  // begins inside
  EXPECT_EQ(hit, glm::vec2(10, 50));
}

TEST(Area, RoundBodiesAreSentTheShortWayOut) {
  const Area area(std::vector<Outline>{box(0, 0, 100, 100)});
  const glm::vec2 body(10, 5);
  struct Case {
    glm::vec2 centre, wayOut;
  };
  for (const Case& one : {Case{{-6, 50}, {-4, 0}}, Case{{50, 102}, {0, 3}}, Case{{3, 50}, {-13, 0}},
                          Case{{-11, 50}, {0, 0}}, Case{{-9, -4.9f}, {0, 0}}}) {
    glm::vec2 wayOut;
    EXPECT_EQ(area.IsClear(one.centre, body, wayOut), one.wayOut == glm::vec2(0));
    EXPECT_NEAR(glm::distance(wayOut, one.wayOut), 0, 0.01) << one.centre.x << " " << one.centre.y;
  }
  // From any place, two corrections at most lead out.
  for (float angle = 0; angle < 6.28f; angle += 0.05f) {
    glm::vec2 centre = glm::vec2(50) + 56.f * glm::vec2(std::cos(angle), std::sin(angle)), wayOut;
    for (int i = 0; i < 2; ++i) {
      area.IsClear(centre, body, wayOut);
      centre += wayOut * 1.001f;
    }
    EXPECT_TRUE(area.IsClear(centre, body, wayOut)) << angle;
  }
}

// A block in a room, with a gap of 17 below it. Bodies that lean on its left side get past it all the same.
TEST(Ways, BodiesGetPastCornersTheyLeanOn) {
  const Area area(std::vector<Outline>{box(-1000, -1000, 2000, 2000), box(-500, -17, 1000, 400), box(0, 0, 60, 30)});
  const Ways ways(area);
  EXPECT_GT(ways.Find({-8, 29.5f}, {400, 31}, 12).y, 35);  // barred by a hair
  EXPECT_GT(ways.Find({-8, 30.5f}, {400, 31}, 12).y, 35);  // free by a hair
  EXPECT_EQ(ways.Find({-8, 43}, {400, 43}, 12), glm::vec2(400, 43));
  const glm::vec2 gap = ways.Find({-50, -9}, {400, -9}, 12);
  EXPECT_NEAR(gap.y, -9, 0.1f * (gap.x + 50)) << "straight on";
  EXPECT_GT(ways.Find({-50, -9}, {400, -9}, 24).y, 35);  // too thick for the gap
}

struct ColliderTest : testing::Test {
  template <class T>
  T& Make(const glm::vec3& position, int layer = 8) {
    SceneObject& object = CreateObject("body");
    object.transform.SetPosition(position);
    object.layer = layer;
    return object.AddComponent<T>();
  }
  int InSphere(const glm::vec3& centre, float radius, uint32_t mask = 1 << 8) {
    return Colliders::inSphere(centre, radius, mask, found);
  }

  Loop loop{Loop::Pace::Driven};
  std::array<Collider*, 8> found{};
};

TEST_F(ColliderTest, FindsBodiesWhereTheyAreNow) {
  auto& sphere = Make<SphereCollider>({1000, 0, 0});
  sphere.SetRadius(10);
  auto& drop = Make<SphereCollider>({1000, 0, 0}, 9);
  EXPECT_EQ(InSphere({1012, 0, 0}, 3), 1);
  EXPECT_EQ(found[0], &sphere);
  EXPECT_EQ(InSphere({1012, 0, 0}, 1), 0);
  sphere.GetObject().transform.SetPosition({-500, 0, 300});
  EXPECT_EQ(InSphere({1000, 0, 0}, 50), 0);
  EXPECT_EQ(InSphere({-500, 0, 300}, 1), 1);
  EXPECT_EQ(InSphere({1000, 0, 0}, 5, 1 << 9), 1);
  drop.SetEnabled(false);
  sphere.GetObject().SetActive(false);
  EXPECT_EQ(InSphere({0, 0, 0}, 2000, ~0u), 0);
  Destroy(sphere.GetObject());
  EXPECT_EQ(InSphere({-500, 0, 300}, 1), 0);
}

TEST_F(ColliderTest, LayersMayChange) {
  auto& body = Make<SphereCollider>({0, 0, 0}, 9);
  body.GetObject().layer = 8;
  EXPECT_EQ(InSphere({0, 0, 0}, 1), 1);
  body.GetObject().transform.SetPosition({100, 0, 0});
  body.GetObject().layer = 9;
  Destroy(body.GetObject());
  EXPECT_EQ(InSphere({100, 0, 0}, 1, ~0u), 0);
}

TEST_F(ColliderTest, CapsulesMeetSpheresAndBoxes) {
  auto& capsule = Make<CapsuleCollider>({0, 0, 0});
  capsule.SetRadius(10);
  capsule.SetHeight(60);
  EXPECT_EQ(InSphere({0, 35, 0}, 6), 1);
  EXPECT_EQ(InSphere({9, 29, 0}, 2), 0);  // beside the round end
  EXPECT_EQ(InSphere({9, 15, 0}, 2), 1);

  const auto inBox = [&](glm::vec3 centre, glm::vec3 halfSize, float turn) {
    return Colliders::inBox(centre, halfSize, rotationOf({0, turn, 0}), ~0u, found);
  };
  EXPECT_EQ(inBox({30, 0, 0}, {21, 5, 5}, 0), 1);
  EXPECT_EQ(inBox({30, 0, 0}, {21, 5, 5}, 90), 0);
  EXPECT_EQ(inBox({15, 0, 15}, {5, 5, 5}, 0), 0);  // its corner is 14.1 away
  EXPECT_EQ(inBox({15, 0, 15}, {5, 5, 12}, 45), 1);
}

TEST_F(ColliderTest, WaysMeetEveryBodyOnThem) {
  for (int i = 0; i < 5; ++i)
    Make<SphereCollider>({200.f * static_cast<float>(i), 0, 100.f * static_cast<float>(i)}).SetRadius(10);
  std::array<ColliderHit, 8> hits;
  const glm::vec3 direction(2, 0, 1);
  EXPECT_EQ(Colliders::onWay({-100, 0, -50}, direction, 0, 10000, ~0u, hits), 5);
  EXPECT_EQ(Colliders::onWay({-100, 0, -50}, direction, 0, 300, ~0u, hits), 1);
  EXPECT_NEAR(hits[0].distance, std::hypot(100, 50) - 10, 0.01);
  EXPECT_NEAR(glm::length(hits[0].point), 10, 0.01);
  EXPECT_EQ(Colliders::onWay({-100, 15, -50}, direction, 0, 10000, ~0u, hits), 0);
  EXPECT_EQ(Colliders::onWay({-100, 15, -50}, direction, 6, 10000, ~0u, hits), 5);
  EXPECT_EQ(Colliders::onWay({0, 0, 0}, {0, 0, 0}, 6, 10000, ~0u, hits), 1);
  EXPECT_EQ(Colliders::onWay({-100, 0, -50}, direction, 0, 10000, ~0u, std::span(hits).first(2)), 2);
}

TEST_F(ColliderTest, FlatShapesFrontFirst) {
  auto& back = Make<BoxCollider2D>({50, 50, 10}, 5);
  back.SetSize({40, 20});
  auto& front = Make<PolygonCollider2D>({50, 50, 0}, 5);
  front.SetPaths({box(-10, -10, 20, 20), box(-5, -5, 10, 10)});  // a frame
  std::array<Collider2D*, 4> under;
  ASSERT_EQ(Colliders2D::at({42, 50}, 1 << 5, under), 2);
  EXPECT_EQ(under[0], &front);
  EXPECT_EQ(under[1], &back);
  ASSERT_EQ(Colliders2D::at({50, 50}, 1 << 5, under), 1);
  EXPECT_EQ(under[0], &back);
  ASSERT_EQ(Colliders2D::at({42, 50}, 1 << 5, std::span(under).first(1)), 1);
  EXPECT_EQ(under[0], &front);

  back.SetEnabled(false);
  glm::vec2 hit;
  EXPECT_EQ(Colliders2D::onWay({50, 50}, {50, 10050}, 1 << 5, hit), &front);
  EXPECT_NEAR(hit.y, 55, 0.01);
  front.GetObject().transform.SetLocalScale({2, 2, 1});
  EXPECT_EQ(Colliders2D::onWay({50, 50}, {50, 10050}, 1 << 5, hit), &front);
  EXPECT_NEAR(hit.y, 60, 0.01);
  EXPECT_EQ(Colliders2D::onWay({50, 50}, {50, 10050}, 1 << 4, hit), nullptr);
}

}  // namespace
}  // namespace Engine
