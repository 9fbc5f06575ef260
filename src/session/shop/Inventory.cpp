#include "session/shop/Inventory.h"

#include "assets/Passives.h"
#include "data/Messages.h"
#include "database/Tables.h"

namespace Systems {

using namespace Data::Components;
using namespace Data::Messages;

template <class Old, class New>
static void replace(Entity entity) {
  entity.Remove<Old>();
  if (!entity.Has<New>()) entity.Set<New>();
}

// How many slots a card adds to the row while it lies there.
static int slotsOf(Entity card) {
  const auto* bonus = card.Has<SlotsBonus>() ? card.TryGet<Bonus>() : nullptr;
  return bonus && !bonus->percentage ? static_cast<int>(std::nearbyint(bonus->value)) : 0;
}

// Whether it hurts enemies without any other skill: it fires, or is an aura that does harm.
static bool fights(Entity card) {
  Database::Skill* row = Database::Skill::GetEntity(card.Get<Skill>().id);
  const auto hurts = [](Database::Skill* part) { return part->GetParameter("handlerType") == "Damage"; };
  return row &&
         (row->isActive() || std::ranges::any_of(row->subSkills().value_or(std::vector<Database::Skill*>()), hurts));
}

Norvec::EntityQueryBuilder playerCards(World& world) {
  return world.GetEntities()
      .With<Skill>()
      .With<Owner>([](const Owner& owner) { return owner.value.Has<PlayerComponent>(); })
      .Without<Constructing, Hidden, ChildSkill, Disposing>();
}

Inventory::Inventory(World& world)
    : _world(world),
      _children(world.GetEntities().Without<Disposing>().SharedMultiMap<ChildSkill>()),
      _cards(playerCards(world).AsSortedSet<SortingOrder>()),
      _pockets(world.GetEntities().With<Skill, SlotsBonus, Bonus>().Without<Hidden, ChildSkill>().AsSet()) {
  _subscriptions.push_back(_cards->EntityAdded.Subscribe([this](Entity card) { OnAdded(card); }));
  _subscriptions.push_back(_cards->EntityRemoved.Subscribe([this](Entity) { Arrange(CardsWithout({})); }));
  _subscriptions.push_back(_world.Subscribe<UpgradeShopMessage>([this](const auto&) { Arrange(CardsWithout({})); }));
  _rowCount = static_cast<size_t>(std::ranges::count_if(GetCards(), [](Entity card) { return card.Has<Equipped>(); }));
}

void Inventory::Check() {
  const Cards cards = CardsWithout({});
  if (!std::ranges::equal(Divide(cards).first, GetRow())) Arrange(cards);
}

size_t Inventory::Slots() const {
  return static_cast<size_t>(std::max(_world.Get<Data::Components::Shopping::Shop>().slots.Get(), 0));
}

int Inventory::SlotsOfOwn() const {
  int slots = static_cast<int>(Slots());
  for (const Entity card : _pockets->GetEntities())
    if (Core::isModified<&Data::Components::Shopping::Shop::slots>(_world, card)) slots -= slotsOf(card);
  return std::max(slots, 0);
}

// --- Room for all

void Inventory::Count::Add(int slotsOfCard, bool isStashedByHand, int times) {
  (isStashedByHand ? forStash : forRow) += times;
  if (!isStashedByHand) slots += slotsOfCard * times;
}

int Inventory::Count::Missing() const { return std::max(forStash + std::max(forRow - slots, 0) - STASH_SIZE, 0); }

Inventory::Count Inventory::CountAll() const {
  Count count{.slots = SlotsOfOwn()};
  for (const Entity card : GetCards()) count.Add(slotsOf(card), card.Has<PermanentlyStashed>());
  return count;
}

bool Inventory::HasRoomWithout(std::span<const Entity> gone, std::optional<int> newSlots) const {
  const Count before = CountAll();
  Count after = before;
  for (const Entity card : gone) after.Add(slotsOf(card), card.Has<PermanentlyStashed>(), -1);
  if (newSlots) after.Add(*newSlots, false);
  return after.Missing() <= before.Missing();
}

bool Inventory::CanBeStashed(Entity card, Entity instead) const {
  const Count before = CountAll();
  Count after = before;
  after.Add(slotsOf(card), false, -1);
  after.Add(0, true);
  if (instead) {
    after.Add(slotsOf(instead), instead.Has<PermanentlyStashed>(), -1);
    after.Add(slotsOf(instead), false);
  }
  return after.Missing() <= before.Missing();
}

std::vector<Entity> Inventory::PartsOf(std::string_view name, int level) const {
  Cards parts;
  if (level < 2) return parts;
  std::ranges::copy_if(GetCards(), std::back_inserter(parts), [&](Entity card) {
    const Skill& skill = card.Get<Skill>();
    return skill.name == name && skill.level < level;
  });
  return parts;
}

// --- Changes

Inventory::Cards Inventory::CardsWithout(Entity card) const {
  Cards others(GetCards().begin(), GetCards().end());
  std::erase(others, card);
  return others;
}

void Inventory::OnAdded(Entity card) {
  Cards cards = CardsWithout(card);
  const int wanted = card.Get<SortingOrder>().value;  // below 0: a new card, else the place of those it was made of
  const size_t place = wanted < 0 ? _rowCount : static_cast<size_t>(wanted);
  const bool isBehind = wanted < 0 && _rowCount >= Slots();
  cards.insert(isBehind ? cards.end() : cards.begin() + static_cast<ptrdiff_t>(std::min(place, cards.size())), card);
  Arrange(cards);
}

int Inventory::TakeParts(std::string_view name, int level) {
  const Cards parts = PartsOf(name, level);
  const int place = parts.front().Get<SortingOrder>().value;
  _rowCount -= static_cast<size_t>(std::ranges::count_if(parts, [](Entity part) { return part.Has<Equipped>(); }));
  _isMerging = true;
  for (const Entity part : parts) part.Set<Disposing>();
  _isMerging = false;
  return place;
}

bool Inventory::MoveToStash(Entity card) {
  if (card.Has<Equipped>()) {
    if (!CanBeStashed(card, {})) return false;
    card.Set<PermanentlyStashed>();
  }
  Cards cards = CardsWithout(card);
  cards.push_back(card);
  Arrange(cards);
  return true;
}

void Inventory::MoveToRow(Entity card) {
  card.Remove<PermanentlyStashed>();
  Cards cards = CardsWithout(card);
  cards.insert(std::ranges::find_if(cards, [](Entity other) { return other.Has<Stashed>(); }), card);
  Arrange(cards);
}

bool Inventory::Switch(Entity one, Entity other) {
  if (one.Has<Stashed>() != other.Has<Stashed>()) {
    const auto [intoRow, intoStash] = one.Has<Stashed>() ? std::pair(one, other) : std::pair(other, one);
    if (!CanBeStashed(intoStash, intoRow)) return false;
    intoRow.Remove<PermanentlyStashed>();
    intoStash.Set<PermanentlyStashed>();
  }
  Cards cards = CardsWithout({});
  std::iter_swap(std::ranges::find(cards, one), std::ranges::find(cards, other));
  Arrange(cards);
  return true;
}

void Inventory::FillEmptyRow() {
  const Cards cards = CardsWithout({});
  if (_rowCount == 0 && !cards.empty()) {
    for (const Entity card : std::span(cards).first(std::min(Slots(), cards.size()))) card.Remove<PermanentlyStashed>();
    Arrange(cards);
  }
  const auto fighter = std::ranges::find_if(cards, fights);
  if (IsArmed() || fighter == cards.end()) return;
  if (!IsRowFull()) return MoveToRow(*fighter);
  const Cards row(GetRow().begin(), GetRow().end());
  for (const Entity passive : row | std::views::reverse)  // one that brings slots would take the new place with it
    if (slotsOf(passive) == 0 && Switch(*fighter, passive)) return;
}

bool Inventory::IsArmed() const { return std::ranges::any_of(GetRow(), fights); }

bool Inventory::IsLastToFight(Entity card) const {
  return fights(card) && std::ranges::count_if(GetCards(), fights) == 1;
}

std::pair<Inventory::Cards, Inventory::Cards> Inventory::Divide(const Cards& cards) const {
  const auto bringsItsOwn = [](Entity card) { return slotsOf(card) > 0 && !card.Has<PermanentlyStashed>(); };
  int free = SlotsOfOwn();  // for cards that bring none
  for (const Entity card : cards)
    if (bringsItsOwn(card)) free += slotsOf(card) - 1;
  Cards row, stash;
  for (const Entity card : cards) {
    const bool hasRoom = bringsItsOwn(card) || (!card.Has<PermanentlyStashed>() && free-- > 0);
    (hasRoom ? row : stash).push_back(card);
  }
  return {row, stash};
}

void Inventory::Arrange(const Cards& cards) {
  if (_isMerging) return;
  const int arrangement = ++_arrangements;
  const auto& [row, stash] = Divide(cards);
  _rowCount = row.size();
  int place = 0;
  for (const Cards* part : {&row, &stash})
    for (const Entity card : *part) card.Set(SortingOrder{place++});

  for (const Entity card : cards) {
    const bool isEquipped = std::ranges::find(row, card) != row.end();
    withChildren(card, _children, [&](Entity skill) {
      isEquipped ? replace<Stashed, Equipped>(skill) : replace<Equipped, Stashed>(skill);
    });
    // Cards that begin or cease to work may change the number of slots, and everybody's place with it.
    if (arrangement != _arrangements) return;
  }
  KeepOneOfAKind();
  if (IsRowFull()) _world.Publish(InventoryIsFullMessage{});
  _world.Publish(SkillsReorderMessage{});
}

// Of skills that do not stack only the best copy in the row works.
void Inventory::KeepOneOfAKind() {
  const Cards row(GetRow().begin(), GetRow().end());
  for (const Entity card : row) {
    const Skill& skill = card.Get<Skill>();
    const Database::Skill* kind = Database::Skill::GetEntity(skill.id);
    if (!kind || !kind->doesNotStack()) continue;
    const Entity best = *std::ranges::max_element(row, {}, [&](Entity other) {
      const Skill& copy = other.Get<Skill>();
      return copy.name == skill.name ? copy.level.Get() : 0;
    });
    withChildren(card, _children,
                 [&](Entity part) { card == best ? part.Disable<DoesNotStack>() : part.Enable<DoesNotStack>(); });
  }
}

}  // namespace Systems
