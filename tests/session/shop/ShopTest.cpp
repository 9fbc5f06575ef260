#include <gtest/gtest.h>

#include "assets/EntityFacade.h"
#include "assets/Passives.h"
#include "data/Persistence.h"
#include "database/Database.h"
#include "session/SkillTagManager.h"
#include "session/shop/ShopManager.h"
#include "worlds/WorldManager.h"

namespace Systems {
namespace {
using Managers::WorldManager;

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;

struct Builder final : WorldManager {
  explicit Builder(int slot) : WorldManager(slot) { Create(); }
  void ConstructSingletons() override {}
};

// A run with a player and a shop of its own, and no screen.
struct ShopTest : testing::Test {
  static void SetUpTestSuite() {
    Database::Load("content/Database");
    Database::InitUnmanagedParameters();
  }
  ShopTest() {
    root.GetWorld()->Set(Profile{});
    world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
    world.Set(RND{});
    player.Set(PlayerComponent{});
    player.Set(TargetType{TargetType::PLAYER});
    Begin();
  }
  void Begin() {
    shop = std::make_unique<ShopManager>(world, later);
    later.Publish(world);
    inventory = &shop->GetInventory();
  }
  auto& Model() { return world.Get<Data::Components::Shopping::Shop>(); }
  void Open(int money = 100) { world.Publish(ActivateMessage{1, money}); }

  // Buys one card of the skill, whatever is on offer.
  Entity Buy(const char* name) {
    Model().stock[0] = Database::Skill::GetEntityByKeyNameAndLevel(name, 1)->GetId();
    Model().state.Set(0);
    return shop->Buy(0, ShopType::Shop);
  }
  // "pebble claw2 | beehive": the row, then the stash.
  std::string Cards() {
    std::string text;
    int place = 0;
    for (const Entity card : inventory->GetCards()) {
      const Skill& skill = card.Get<Skill>();
      EXPECT_EQ(card.Get<SortingOrder>().value, place++);
      EXPECT_NE(card.Has<Equipped>(), card.Has<Stashed>());
      text += card.Has<Stashed>() && text.find('|') == text.npos ? "| " : "";
      text += skill.name + (skill.level > 1 ? std::to_string(skill.level.Get()) : "") + " ";
    }
    return text;
  }

  Builder root{Worlds::ROOT}, game{Worlds::GAME};
  World& world = *game.GetWorld();
  Norvec::MessageQueue later;
  const Entity player = world.CreateEntity();
  std::unique_ptr<ShopManager> shop;
  Inventory* inventory = nullptr;
};

TEST_F(ShopTest, ThreeEqualCardsBecomeOne) {
  Open(1000);
  Model().slots.Set(3);
  for (const char* name : {"pebble", "claw", "pebble", "beehive"}) Buy(name);
  EXPECT_EQ(Cards(), "pebble claw pebble | beehive ");
  Buy("pebble");
  EXPECT_EQ(Cards(), "pebble2 claw beehive ");
  for (int i = 0; i < 5; ++i) Buy("pebble");
  EXPECT_EQ(Cards(), "pebble2 claw beehive | pebble2 pebble pebble ");
  const Entity best = Buy("pebble");
  EXPECT_EQ(Cards(), "pebble3 claw beehive ");

  // Nobody needs more of it, until it is sold.
  const RowId pebble = Database::Skill::GetEntityByKeyNameAndLevel("pebble", 1)->GetId();
  const auto isOffered = [&] {
    for (int i = 0; i < 200; ++i) {
      Model().points.Set(1);
      EXPECT_TRUE(shop->Reroll());
      if (std::ranges::find(Model().stock, pebble) != Model().stock.end()) return true;
    }
    return false;
  };
  EXPECT_FALSE(isOffered());
  shop->Sell(best);
  EXPECT_EQ(Cards(), "claw beehive ");
  EXPECT_TRUE(isOffered());
}

TEST_F(ShopTest, CardsHaveTheirPlaces) {
  int full = 0, reordered = 0;
  const auto counting = Engine::join(world.Subscribe<InventoryIsFullMessage>([&](const auto&) { ++full; }),
                                     world.Subscribe<SkillsReorderMessage>([&](const auto&) { ++reordered; }));
  Open(1000);
  const Entity pebble = Buy("pebble");
  EXPECT_EQ(full, 0);
  const Entity claw = Buy("claw"), beehive = Buy("beehive");
  EXPECT_EQ(Cards(), "pebble claw | beehive ");
  EXPECT_EQ(full, 2);
  EXPECT_EQ(reordered, 3);

  inventory->MoveToStash(pebble);
  EXPECT_EQ(Cards(), "claw beehive | pebble ");
  inventory->Switch(pebble, claw);
  EXPECT_EQ(Cards(), "pebble beehive | claw ");
  inventory->Switch(pebble, beehive);
  EXPECT_EQ(Cards(), "beehive pebble | claw ");
  shop->Sell(beehive);
  EXPECT_EQ(Cards(), "pebble | claw ") << "the player has put it there";
  inventory->MoveToRow(claw);
  EXPECT_EQ(Cards(), "pebble claw ");
  for (const Entity card : {pebble, claw}) inventory->MoveToStash(card);
  EXPECT_EQ(Cards(), "| pebble claw ");
  EXPECT_TRUE(shop->Close());
  EXPECT_EQ(Cards(), "pebble claw ");

  while (Buy("thick skin") || Buy("stomp") || Buy("meteorite")) {
  }
  EXPECT_EQ(inventory->GetCards().size(), 6u);
}

TEST_F(ShopTest, NobodyDisarmsHimself) {
  Open(1000);
  const Entity pebble = Buy("pebble"), rush = Buy("sugar rush");
  EXPECT_FALSE(shop->Sell(pebble));
  EXPECT_TRUE(inventory->MoveToStash(pebble));
  EXPECT_FALSE(shop->Sell(pebble)) << "all others are passive";
  Buy("clover");
  EXPECT_EQ(Cards(), "sugar rush clover | pebble ");
  EXPECT_FALSE(inventory->IsArmed());
  shop->Close();
  EXPECT_EQ(Cards(), "sugar rush pebble | clover ");

  EXPECT_TRUE(inventory->Switch(pebble, inventory->GetStash()[0]));
  shop = nullptr;
  Begin();  // as an older run may go on
  EXPECT_EQ(Cards(), "sugar rush pebble | clover ");

  EXPECT_TRUE(shop->Sell(rush));
  EXPECT_EQ(Cards(), "pebble | clover ");
  Open();
  Buy("garlic");
  EXPECT_TRUE(shop->Sell(pebble)) << "an aura that does harm fights, too";
  EXPECT_TRUE(inventory->IsArmed());
}

// With cards that bring places.
struct PocketsTest : ShopTest {
  using Model = Data::Components::Shopping::Shop;
  std::unique_ptr<Norvec::EntitySet> pockets =
      world.GetEntities().With<SlotsBonus, Bonus, Equipped>().Without<Stashed, Constructing, Disposing>().AsSet();
  Norvec::Subscription added = pockets->EntityAdded.Subscribe([this](Entity card) {
    modify<&Model::slots>(world, ModifierType::Additive, static_cast<int>(card.Get<Bonus>().value), card);
    world.Publish(UpgradeShopMessage{});
  });
  Norvec::Subscription removed = pockets->EntityRemoved.Subscribe([this](Entity card) {
    unmodify<&Model::slots>(world, card);
    world.Publish(UpgradeShopMessage{});
  });
};

TEST_F(PocketsTest, StayWhenACardThatFightsComesBack) {
  Open(1000);
  for (const char* name : {"pebble", "clover", "sugar rush", "deep pockets"}) Buy(name);
  EXPECT_TRUE(inventory->MoveToStash(inventory->GetRow()[0]));
  Buy("energy bar");
  inventory->Switch(inventory->GetRow()[2], inventory->GetRow()[3]);
  EXPECT_EQ(Cards(), "clover sugar rush energy bar deep pockets | pebble ");
  shop->Close();
  EXPECT_EQ(Cards(), "clover sugar rush pebble deep pockets | energy bar ");
}

TEST_F(PocketsTest, OthersStayInTheirOrderWhenThreeBecomeOne) {
  Open(1000);
  for (const char* name : {"pebble", "pebble", "claw", "deep pockets"}) Buy(name);
  inventory->Switch(inventory->GetRow()[2], inventory->GetRow()[3]);
  EXPECT_EQ(Cards(), "pebble pebble deep pockets claw ");
  Buy("pebble");
  EXPECT_EQ(Cards(), "pebble2 deep pockets claw ");
  Buy("deep pockets");
  for (const char* name : {"beehive", "stomp", "egg"}) Buy(name);
  const std::string others = " beehive stomp | egg ";
  EXPECT_EQ(Cards(), "pebble2 deep pockets claw deep pockets" + others);
  int stashed = 0;
  const auto stash = world.GetEntities().With<Skill, Stashed>().Without<ChildSkill>().AsSet();
  const Norvec::Subscription moved = stash->EntityAdded.Subscribe([&](Entity) { ++stashed; });
  Buy("deep pockets");
  EXPECT_EQ(Cards(), "pebble2 deep pockets2 claw" + others);
  EXPECT_EQ(stashed, 0) << "not for a moment either";
}

TEST_F(PocketsTest, NoCardLosesItsPlace) {
  Open(1000);
  for (const char* name : {"pebble", "claw", "beehive"}) Buy(name);
  const Entity first = Buy("deep pockets");
  EXPECT_EQ(Cards(), "pebble claw beehive deep pockets ") << "has a place of its own";
  Buy("deep pockets");
  for (const char* name : {"stomp", "meteorite", "egg"}) Buy(name);
  EXPECT_EQ(Cards(), "pebble claw beehive deep pockets deep pockets stomp | meteorite egg ");
  EXPECT_TRUE(shop->Sell(first)) << "the stash has room for one more";
  EXPECT_EQ(Cards(), "pebble claw beehive deep pockets | stomp meteorite egg ");
  Buy("deep pockets");
  for (const char* name : {"match", "thick skin"}) Buy(name);
  EXPECT_FALSE(Buy("snowball"));
  const Entity merged = Buy("deep pockets");
  EXPECT_EQ(Cards(), "pebble claw beehive deep pockets2 stomp | meteorite egg match thick skin ");

  EXPECT_FALSE(shop->Sell(merged));
  EXPECT_FALSE(inventory->MoveToStash(merged));
  EXPECT_FALSE(inventory->Switch(merged, inventory->GetStash()[0]));
  EXPECT_TRUE(shop->Sell(inventory->GetRow()[0]));
  EXPECT_EQ(Cards(), "claw beehive deep pockets2 stomp meteorite | egg match thick skin ");

  // Two of the second level and two of the first bring ten slots, and what they become four.
  for (int i = 0; i < 5; ++i) Buy("deep pockets");
  while (Buy("banana") || Buy("gun") || Buy("icicle") || Buy("clover")) {
  }
  const std::string full = Cards();
  EXPECT_FALSE(Buy("deep pockets"));
  EXPECT_EQ(Cards(), full);
}

TEST_F(ShopTest, OnlyTheBestOfThoseThatDoNotStackWorks) {
  Database::Skill& claw = *Database::Skill::GetEntityByKeyNameAndLevel("claw", 1);
  claw.SetWorkingCopy(Database::Skill::doesNotStackField, true);
  Open();
  const Entity first = Buy("claw"), second = Buy("claw");
  const auto works = [](Entity card) { return !card.IsEnabled<DoesNotStack>(); };
  EXPECT_TRUE(works(first) && !works(second));
  inventory->MoveToStash(first);
  EXPECT_TRUE(works(second));
  claw.SetWorkingCopy(Database::Skill::doesNotStackField, false);
}

TEST_F(ShopTest, GoesOnInARestoredRun) {
  Open();
  Buy("claw");
  world.Publish(ActivateFreeSkillsMessage{1});
  shop->Buy(0, ShopType::FreeSkills).Set<Disposing>();
  const std::vector<RowId> stock = Model().stock;
  world.Publish(BeforeSaveMessage{});
  shop = nullptr;
  std::vector<RowId> told;
  const auto opened = world.Subscribe<OpenShopMessage>([&](const auto& message) {
    told = message.stock;
    EXPECT_FALSE(shop->IsOpen(ShopType::FreeSkills)) << "nothing is left in it";
  });
  Begin();
  EXPECT_EQ(told, stock);
  EXPECT_EQ(Model().points, 97);
  EXPECT_EQ(Cards(), "claw ");
  EXPECT_FALSE(shop->CanBeBought(0, ShopType::Shop));
  EXPECT_TRUE(shop->Buy(1, ShopType::Shop));

  const RowId claw = Database::Skill::GetEntityByKeyNameAndLevel("claw", 1)->GetId();
  root.GetWorld()->Get<Profile>().decks = {{.skills = {claw}}};
  Begin();
  EXPECT_GT(shop->GetShop(ShopType::FreeSkills).SkillLists()[0].Count(), 1) << "another deck is for other runs";
}

TEST_F(ShopTest, OpeningsAndUpgrades) {
  Open(10);
  const int price = Model().upgradeCost;
  EXPECT_EQ(shop->IsUpgradeAvailable().cost, price);
  Open(10);  // another pickup, while the shop is open
  EXPECT_EQ(Model().points, 10);
  EXPECT_FALSE(shop->Close());
  EXPECT_EQ(Model().points, 10 + Model().pointsPerLevel);
  EXPECT_EQ(shop->IsUpgradeAvailable().cost, price - 1);
  EXPECT_TRUE(shop->Close());

  Open(0);
  ASSERT_TRUE(shop->Lock(1));
  const std::vector<RowId> before = Model().stock;
  EXPECT_TRUE(shop->Upgrade());
  EXPECT_EQ(Model().stock.size(), 4u);
  EXPECT_TRUE(std::ranges::equal(before, std::span(Model().stock).first(3))) << "cards on offer stay";
  EXPECT_TRUE(shop->GetShop(ShopType::Shop).IsSkillPresent(3));
  for (int i = 0; i < 5; ++i) shop->Reroll();
  EXPECT_EQ(Model().stock[1], before[1]);
  Model().locks.Set(0b1111);
  EXPECT_FALSE(shop->Reroll()) << "no place would get a new card";
  EXPECT_TRUE(shop->Buy(1, ShopType::Shop));
  EXPECT_FALSE(shop->GetShop(ShopType::Shop).GetLockedState(1) || shop->CanBeBought(1, ShopType::Shop));

  Model().points.Set(0);
  EXPECT_FALSE(shop->Reroll() || shop->Upgrade() || shop->Buy(0, ShopType::Shop));
  Model().upgradeCostDiscount.Set(1000);
  EXPECT_TRUE(shop->Upgrade());
  EXPECT_EQ(Model().points, 0) << "nobody is paid for an upgrade";
}

TEST_F(ShopTest, NothingOpensForTheDying) {
  player.Set(Health{10, 0});  // and dies later in the same step
  Open();
  EXPECT_FALSE(shop->IsOpen(ShopType::Shop));
  player.Set<Dying>();
  Open();
  world.Publish(ActivateFreeSkillsMessage{3});
  EXPECT_FALSE(shop->IsOpen(ShopType::Shop) || shop->IsOpen(ShopType::FreeSkills));
}

TEST_F(ShopTest, TheBoxIsFreeOrPays) {
  int opened = 0;
  const auto counting = world.Subscribe<OpenFreeSkillsMessage>([&](const auto& message) {
    opened = static_cast<int>(std::ranges::count_if(message.stock, &RowId::operator bool));
  });
  world.Publish(ActivateFreeSkillsMessage{3});
  EXPECT_EQ(opened, 3);
  EXPECT_TRUE(shop->Buy(2, ShopType::FreeSkills));
  world.Publish(BeforeSaveMessage{});
  Begin();
  EXPECT_FALSE(shop->Buy(2, ShopType::FreeSkills)) << "a saved run goes on with the same box";
  EXPECT_EQ(Model().points, 0);
  opened = 0;
  world.Publish(ActivateFreeSkillsMessage{1});
  EXPECT_EQ(opened, 0) << "one after the other";
  shop->CloseBox();
  EXPECT_EQ(Model().points, 2 * Model().skillCost) << "two cards were left";
  EXPECT_EQ(opened, 1);
  EXPECT_TRUE(shop->Buy(0, ShopType::FreeSkills));
  for (const Entity card : copyOf(inventory->GetCards())) inventory->MoveToStash(card);
  shop->CloseBox();
  EXPECT_FALSE(shop->IsOpen(ShopType::FreeSkills));
  EXPECT_EQ(inventory->GetRow().size(), 2u) << "nobody goes back to the fight empty-handed";

  opened = 0;
  for (int size : {1, 3}) world.Publish(ActivateFreeSkillsMessage{size});
  EXPECT_TRUE(shop->Buy(0, ShopType::FreeSkills));
  world.Publish(BeforeSaveMessage{});
  Begin();
  EXPECT_EQ(opened, 3) << "nobody is offered an empty box";
  while (shop->IsOpen(ShopType::FreeSkills)) shop->CloseBox();
  Model().points.Set(2 * Model().skillCost);

  for (auto& skills : shop->GetShop(ShopType::FreeSkills).SkillLists()) skills.Init(std::vector<RowId>());
  opened = 0;
  world.Publish(ActivateFreeSkillsMessage{5});
  EXPECT_EQ(opened, 0);
  EXPECT_EQ(Model().points, 7 * Model().skillCost);
}

TEST_F(ShopTest, TagsCountAtTheHighestLevel) {
  SkillTagManager tags;
  game.Construct();
  int added = 0;
  const auto counting = tags.UniqueTagsAdded.Subscribe([&](auto&&...) { ++added; });
  const auto counts = [&] {
    return std::pair(tags.GetTagCount(SkillType::Shot, 1), tags.GetTagCount(SkillType::Shot, 2));
  };
  Open(1000);
  const Entity first = Buy("pebble");
  Buy("pebble");
  EXPECT_EQ(counts(), std::pair(1, 0));
  EXPECT_EQ(added, 1);
  const Entity better = DataAccess::EntityFacade::GetSkill(world, "pebble", 2, player, -1);
  EXPECT_EQ(counts(), std::pair(1, 1));
  shop->Sell(better);
  EXPECT_EQ(counts(), std::pair(1, 0));
  shop->Sell(first);
  EXPECT_EQ(counts(), std::pair(1, 0));
  Buy("claw");
  shop->Sell(inventory->GetCards()[0]);
  EXPECT_EQ(counts(), std::pair(0, 0));
}

}  // namespace
}  // namespace Systems
