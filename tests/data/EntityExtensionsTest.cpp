#include "data/EntityExtensions.h"

#include <gtest/gtest.h>

#include "data/Cloners.h"

namespace Data {
namespace {

using namespace Components;
using namespace Messages;

struct Ping {
  int value{};
};
struct Watcher {};

TEST(EntityExtensions, MarksAreAnnouncedUnlessSilent) {
  World world;
  const Entity e = world.CreateEntity();
  int changes = 0;
  const auto heard = world.Store(Norvec::typeOf<Marker<Watcher>>()).changed.Subscribe([&](int) { ++changes; });
  Mark<Watcher, Ping>(e, true);
  EXPECT_TRUE((IsMarked<Watcher, Ping>(e)));
  EXPECT_EQ(changes, 0);
  Mark<Watcher, Disposing>(e);
  UnMark<Watcher, Ping>(e, true);
  EXPECT_EQ(changes, 2);
  UnMark<Watcher, Disposing>(e, true);
  EXPECT_FALSE(e.Has<Marker<Watcher>>());
}

TEST(EntityExtensions, RelaysOneWayWhileBothWorldsLive) {
  World from;
  auto to = std::make_unique<World>();
  int heard = 0;
  const auto a = from.Subscribe<Ping>([&](const Ping& m) { heard += m.value; });
  const auto b = to->Subscribe<Ping>([&](const Ping& m) { heard += 100 * m.value; });
  Relay<Ping>(from, *to);
  from.Publish(Ping{1});
  to->Publish(Ping{2});
  EXPECT_EQ(heard, 301);
  to.reset();
  from.Publish(Ping{1});
  EXPECT_EQ(heard, 302);
}

TEST(EntityExtensions, TellsTheDeadFromTheNeverBorn) {
  World world;
  const Entity e = world.CreateEntity();
  EXPECT_EQ(GetName(e), e.ToText());
  SetName(e, "skill");
  EXPECT_EQ(GetName(e), "skill");
  e.Dispose();
  EXPECT_TRUE(e.IsDisposed() && HasWorld(e));
  EXPECT_FALSE(Entity().IsDisposed() || HasWorld({}) || TryGetSceneObject(e));
}

TEST(Cloners, PayloadsOfACopiedContainerNameEachOther) {
  World world;
  const auto payloads = world.GetEntities().AsMultiMap<Payload>();
  const Entity container = world.CreateEntity(), stranger = world.CreateEntity();
  const Entity damage = world.CreateEntity(), clones = world.CreateEntity();
  container.Set(PayloadContainer{});
  damage.Set(Payload{container});
  clones.Set(Payload{container});
  clones.Set(ClonePayloads{.damage = damage, .clonesCount = 2, .clonees = {damage, stranger}});

  std::vector<Entity> originals;
  const auto cloned = world.Subscribe<Norvec::EntityCloned>([&](const auto& m) { originals.push_back(m.original); });
  PayloadCloner cloner;
  const Entity copy = cloner.Clone(world, container, *payloads);
  EXPECT_EQ(originals, (std::vector{container, damage, clones}));
  ASSERT_EQ(payloads->Count({copy}), 2);
  const Entity damageCopy = (*payloads)[{copy}][0], clonesCopy = (*payloads)[{copy}][1];
  EXPECT_EQ(clonesCopy.Get<ClonePayloads>().damage, damageCopy);
  EXPECT_EQ(clonesCopy.Get<ClonePayloads>().clonees, (Engine::PooledList<EntityLink>{damageCopy, stranger}));

  const Entity sibling = cloner.CloneWithinSameContainer(clones);
  EXPECT_EQ(sibling.Get<Payload>().owner, container);
  EXPECT_EQ(sibling.Get<ClonePayloads>().damage, damage) << "pairs of an earlier copy are forgotten";
}

TEST(Cloners, IgnoredTypesStayBehind) {
  World world;
  world.SetCopyProcessor<WaitingInteraction>(std::make_shared<WaitingInteractionCopyProcessor>());
  const Entity e = world.CreateEntity();
  e.Set(Cooldown{2.f});
  e.Set(WaitingInteraction{});
  IgnoreComponentCloner<Cooldown> cloner;
  const Entity copy = e.CopyTo(world, cloner);
  EXPECT_TRUE(copy.Has<WaitingInteraction>());
  EXPECT_FALSE(copy.Has<Cooldown>());

  int waits = 0;
  const auto heard = world.Subscribe<WaitingSameAsMessage>([&](const auto& m) { waits += m.referenceAwaiter == e; });
  PayloadCloner deep;
  e.CopyTo(world, deep);
  e.Disable<WaitingInteraction>();
  e.CopyTo(world, deep);
  EXPECT_EQ(waits, 1);
}

}  // namespace
}  // namespace Data
