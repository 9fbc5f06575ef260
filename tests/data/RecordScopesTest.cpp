#include "data/RecordScopes.h"

#include <gtest/gtest.h>

#include "engine/Log.h"

namespace Data {
namespace {

struct Value {
  int value{};
};

TEST(RecordScopes, TellOfFailuresAndEarlyEnds) {
  World world;
  Norvec::RecordManager manager;
  LogScope logs(manager);
  TrackDisposedEntitiesScope ends(manager);
  const auto first = logs.Open();
  auto second = ends.Open();
  const Entity a = world.CreateEntity(), b = world.CreateEntity();

  Engine::LogCapture log;
  manager.Record(a).Set(Value{1});
  manager.Execute();
  a.Dispose();
  EXPECT_TRUE(log.lines.empty()) << "what was played is tracked no more";
  manager.Record(b);
  b.Dispose();
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text, fmt::format("[{0}]({0}) is disposed while it's tracked by recorder.", b.ToText()));
  second.Dispose();

  world.SetMaxCapacity<Value>(0);
  manager.Record(world).CreateEntity().Set(Value{2});
  EXPECT_THROW(manager.Execute(), Engine::InvalidOperationError);
  ASSERT_EQ(log.lines.size(), 5u);  // one line for each recording since the start
  EXPECT_EQ(log.lines[1].text, "Accumulated recorder logs before exception is thrown [next 3 logs] ==>");
  EXPECT_TRUE(log.lines[2].text.starts_with("1: Record on entity[Entity "));
}

}  // namespace
}  // namespace Data
