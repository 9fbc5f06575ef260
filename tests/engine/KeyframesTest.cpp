#include "engine/scene/Keyframes.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Content.h"
#include "engine/scene/Scene.h"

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

TEST(Keyframes, LeadFromStateToState) {
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("quib-keyframes-{}", getpid());
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "Box.json") << R"({
    "start": "closed",
    "states": {
      "closed": { "on": { "open": "opening" }, "set": { "lid active": [[0, true]] } },
      "opening": { "seconds": 0.5, "then": "open", "events": { "card_create": 0.25 },
                   "set": { "lid position": [[0, [0, 0, 0]], [0.5, [0, 20, 0]]], "Card.glow": [[0, 0], [0.25, 1]] } },
      "open": { "when": { "locked": "closed" }, "set": { "lid active": [[0, false]] }, "disableAfter": true } } })";
  Content::setRoot(folder);
  {
    Loop loop(Loop::Pace::Driven);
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
  const std::pair<const char*, const char*> mistakes[] = {
      {R"({ "then": "b" })", "Bad.json: there is no state \"b\""},
      {R"({ "set": { "Card.glow": [[0, 1], [1, "x"]] } })",
       "Bad.json: states.a.set.Card.glow[1][1]: a number is expected"},
      {R"({ "set": { "lid Card.size": [[0, 1]] } })",
       "Bad.json: states.a.set.lid Card.size[0][1]: there is no Card.size"},
      {R"({ "set": { "Crad.glow": [[0, 1]] } })", "Bad.json: states.a.set.Crad.glow: there is no component \"Crad\""},
  };
  for (const auto& [state, mistake] : mistakes) {
    std::ofstream(folder / "Bad.json") << fmt::format(R"({{ "states": {{ "a": {} }} }})", state);
    try {
      Assets::load<Keyframes>("Bad");
      ADD_FAILURE() << mistake;
    } catch (const ContentError& error) {
      EXPECT_STREQ(error.what(), mistake);
    }
  }
  Content::setRoot("content");
  Assets::forget();
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Engine
