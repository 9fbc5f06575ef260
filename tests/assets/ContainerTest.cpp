#include <gtest/gtest.h>

#include "assets/AnimationContainer.h"

namespace DataAccess::AssetContainers {
namespace {

TEST(AnimationContainer, BakesClipsToFixedSteps) {
  Engine::SpriteSheet sheet;
  const auto add = [&](const std::string& name, size_t frames, bool loops) {
    Engine::SpriteClip& clip = sheet.clips.emplace_back();
    clip.name = name;
    clip.loop = loops;
    clip.events = {{"hit", 0.05f}};
    for (size_t i = 0; i < frames; ++i) clip.frames.push_back(&sheet.sprites.emplace_back());
  };
  add("attack", 2, false);  // of a tenth of a second each
  add("recovery-0", 1, false);
  add("recovery-1", 1, false);
  add("walk", 1, true);
  const std::shared_ptr<const Engine::SpriteSheet> shared(&sheet, [](auto*) {});
  AnimationContainer backup(shared), empty(nullptr, &backup);

  const SimpleAnimation* both = empty.TryGetSequence("attack+recovery", {"attack", "recovery"});
  ASSERT_TRUE(both);
  EXPECT_EQ(both, backup.TryGetSequence("attack+recovery", {"attack", "recovery"})) << "baked once";
  EXPECT_FLOAT_EQ(both->length, 0.3f);
  EXPECT_EQ(both->sprites.size(), 16u);
  EXPECT_EQ(both->sprites[9], &sheet.sprites[1]);
  EXPECT_EQ(both->sprites[11], &sheet.sprites[2]);
  std::string told;
  for (const auto& event : both->events) told += fmt::format("{} {:.2f}, ", event.key, event.time);
  EXPECT_EQ(told, "hit 0.05, attack+recovery-0 0.20, hit 0.25, attack+recovery-1 0.30, ");

  EXPECT_EQ(backup.GetVariationsCount("recovery"), 2);
  EXPECT_EQ(backup.TryGetValue("walk")->events.size(), 1u) << "a loop has no events but its end";
  EXPECT_EQ(backup.TryGetValue("swim"), nullptr);
}

}  // namespace
}  // namespace DataAccess::AssetContainers
