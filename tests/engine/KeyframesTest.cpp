#include "engine/scene/Keyframes.h"

#include "TestContent.h"
#include "engine/loop/Clock.h"

namespace Engine {
namespace {

class Card : public Component {
 public:
  int created = 0;
  float glow = 0;
  void card_create() { ++created; }
  EDITOR(Card, Component, glow)
  BINDABLE(Card, Component, card_create)
};

using KeyframesTest = TestContent;

// Goes on to another state by itself.
class Lamp : public Component {
 public:
  int lit = 0;
  void burn_out() { GetComponent<KeyframeController>().Play("dark"); }
  void light() { ++lit; }
  EDITOR(Lamp, Component, lit)
  BINDABLE(Lamp, Component, burn_out, light)
};

TEST_F(KeyframesTest, AnEventMayLeadToAnotherState) {
  Write("Lamp.json", R"({ "states": {
    "burning": { "seconds": 0.1, "loop": true, "events": { "burn_out": 0.1, "light": 0.1 } },
    "dark": { "events": { "light": 0 } } } })");
  SceneObject& object = CreateObject("lamp");
  const auto& lamp = object.AddComponent<Lamp>();
  object.AddComponent<KeyframeController>().SetKeyframes(Assets::load<Keyframes>("Lamp").get());
  for (int i = 0; i < 10; ++i) loop.Step();
  EXPECT_EQ(object.GetComponent<KeyframeController>().GetState(), "dark");
  EXPECT_EQ(lamp.lit, 1);
}

TEST_F(KeyframesTest, LeadFromStateToState) {
  Write("Box.json", R"({
    "start": "closed",
    "states": {
      "closed": { "on": { "open": "opening" }, "set": { "lid active": [[0, true]] } },
      "opening": { "seconds": 0.5, "then": "open", "events": { "card_create": 0.25 },
                   "set": { "lid position": [[0, [0, 0, 0]], [0.5, [0, 20, 0]]], "Card.glow": [[0, 0], [0.25, 1]] } },
      "open": { "when": { "locked": "closed" }, "set": { "lid active": [[0, false]] }, "disableAfter": true } } })");
  const auto steps = [&](int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  };
  SceneObject& box = CreateObject("box");
  SceneObject& lid = CreateObject("lid", &box);
  const auto& card = box.AddComponent<Card>();
  auto& controller = box.AddComponent<KeyframeController>();
  controller.unscaled = true;
  controller.SetKeyframes(Assets::load<Keyframes>("Box").get());
  Clock::setTimeScale(0);
  steps(3);
  EXPECT_EQ(controller.GetState(), "closed");
  controller.SetTrigger("open");
  steps(1 + 15);
  EXPECT_NEAR(lid.transform.GetLocalPosition().y, 10, 0.1f);
  EXPECT_NEAR(card.glow, 1, 0.01f);
  steps(1);
  EXPECT_EQ(card.created, 1);
  steps(20);
  EXPECT_EQ(controller.GetState(), "open");
  EXPECT_EQ(lid.transform.GetLocalPosition().y, 20);
  EXPECT_FALSE(lid.IsActive());
  controller.SetFlag("locked", true);
  steps(1);
  EXPECT_EQ(controller.GetState(), "closed");
  EXPECT_TRUE(lid.IsActive());
  EXPECT_FALSE(controller.IsEnabled());
  EXPECT_THROW(controller.Play("nowhere"), ArgumentError);
}

}  // namespace
}  // namespace Engine
