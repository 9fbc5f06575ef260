#include "app/DriveWorlds.h"

#include <fstream>
#include <sstream>

#include <gtest/gtest.h>

#include "data/CoreComponents.h"
#include "data/Movement.h"
#include "engine/draw/Display.h"
#include "worlds/WorldManager.h"

namespace App {
namespace {

using namespace Data::Components;

struct Builder final : Managers::WorldManager {
  Builder() : WorldManager(Global::Worlds::INPUT) {}
  void ConstructSingletons() override { SetMissing<TimeComponent>({}); }
};

bool run(const std::string& script) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "worlds.txt";
  std::ofstream(file) << script;
  Engine::Drive drive(file, testing::TempDir());
  Engine::Loop loop(Engine::Loop::Pace::Driven);
  Engine::Window window(loop, "Test", {8, 8});
  Engine::Display display(loop, window);
  Builder builder;
  builder.Create();
  builder.Construct();
  Norvec::World& world = *builder.GetWorld();
  for (int i = 0; i < 2; ++i) world.CreateEntity().Set(Position{{0.1f, static_cast<float>(i)}});
  world.CreateEntity().SetDisabled(Position{});
  addWorldCommands(drive);
  drive.Start(loop, display);
  loop.Run();
  return !drive.HasFailed();
}

TEST(DriveWorlds, DumpsAndCountsEntities) {
  EXPECT_TRUE(run("0 expect entities With=Position count==2 slot=input\n0 world worlds.json input"));
  std::ifstream file(std::filesystem::path(testing::TempDir()) / "worlds.json");
  std::stringstream text;
  text << file.rdbuf();
  EXPECT_NE(text.str().find("0.1"), std::string::npos) << text.str();
  EXPECT_EQ(text.str().find("0.10000"), std::string::npos) << text.str();

  EXPECT_TRUE(run("0 expect entities Position.value.y>=1 count==1 slot=input"));

  const Engine::LogCapture log;
  EXPECT_FALSE(run("0 expect entities With=Position count>2 slot=input"));
  EXPECT_EQ(log.lines.at(0).text, "worlds.txt:1: expect entities With=Position count>2 slot=input: there are 2");
  EXPECT_FALSE(run("0 expect entities With=Nothing count>2 slot=input"));
  EXPECT_FALSE(run("0 expect entities Position.value.w>=1 count==1 slot=input"));
  EXPECT_FALSE(run("0 expect entities With=Position slot=input"));
  EXPECT_FALSE(run("0 world worlds.json"));
  EXPECT_FALSE(run("0 offer claw")) << "there is no run";
}

}  // namespace
}  // namespace App
