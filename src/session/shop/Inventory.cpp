#include "session/shop/Inventory.h"

#include "data/Messages.h"
#include "database/Tables.h"

namespace Managers {

using namespace Data::Components;
using namespace Data::Messages;

template <class Old, class New>
static void replace(Entity entity) {
  entity.Remove<Old>();
  if (!entity.Has<New>()) entity.Set<New>();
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
      _cards(playerCards(world).AsSortedSet<SortingOrder>()) {
  _subscriptions.push_back(_cards->EntityAdded.Subscribe([this](Entity card) { OnAdded(card); }));
  _subscriptions.push_back(_cards->EntityRemoved.Subscribe([this](Entity) { Arrange(CardsWithout({})); }));
  _subscriptions.push_back(_world.Subscribe<UpgradeShopMessage>([this](const auto&) { Arrange(CardsWithout({})); }));
  if (_cards->Count() > 0) Arrange(CardsWithout({}));
}

size_t Inventory::Slots() const {
  return static_cast<size_t>(std::max(_world.Get<Data::Components::Shopping::Shop>().slots.Get(), 0));
}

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

void Inventory::MoveToStash(Entity card) {
  if (card.Has<Equipped>()) card.Set<PermanentlyStashed>();
  Cards cards = CardsWithout(card);
  cards.push_back(card);
  Arrange(cards);
}

void Inventory::MoveToRow(Entity card) {
  card.Remove<PermanentlyStashed>();
  Cards cards = CardsWithout(card);
  cards.insert(std::ranges::find_if(cards, [](Entity other) { return other.Has<Stashed>(); }), card);
  Arrange(cards);
}

void Inventory::Switch(Entity one, Entity other) {
  if (one.Has<Stashed>() != other.Has<Stashed>()) {
    const auto [intoRow, intoStash] = one.Has<Stashed>() ? std::pair(one, other) : std::pair(other, one);
    intoRow.Remove<PermanentlyStashed>();
    intoStash.Set<PermanentlyStashed>();
  }
  Cards cards = CardsWithout({});
  std::iter_swap(std::ranges::find(cards, one), std::ranges::find(cards, other));
  Arrange(cards);
}

void Inventory::FillEmptyRow() {
  if (_rowCount > 0 || GetCards().empty()) return;
  const Cards cards = CardsWithout({});
  for (const Entity card : std::span(cards).first(std::min(Slots(), cards.size()))) card.Remove<PermanentlyStashed>();
  Arrange(cards);
}

template <class Action>
void Inventory::WithChildren(Entity card, const Action& action) const {
  action(card);
  for (const Entity child : copyOf(_children[{card}])) action(child);
}

void Inventory::Arrange(const Cards& cards) {
  const int arrangement = ++_arrangements;
  const size_t slots = Slots();
  Cards row, stash;
  for (const Entity card : cards) {
    const bool hasRoom = row.size() < slots && !card.Has<PermanentlyStashed>();
    (hasRoom ? row : stash).push_back(card);
  }
  _rowCount = row.size();
  int place = 0;
  for (const Cards* part : {&row, &stash})
    for (const Entity card : *part) card.Set(SortingOrder{place++});

  for (const Entity card : cards) {
    const bool isEquipped = std::ranges::find(row, card) != row.end();
    WithChildren(card, [&](Entity skill) {
      isEquipped ? replace<Stashed, Equipped>(skill) : replace<Equipped, Stashed>(skill);
    });
    // Cards that begin or cease to work may change the number of slots, and everybody's place with it.
    if (arrangement != _arrangements) return;
  }
  KeepOneOfAKind();
  if (_rowCount == slots) _world.Publish(InventoryIsFullMessage{});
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
    WithChildren(card, [&](Entity part) { card == best ? part.Disable<DoesNotStack>() : part.Enable<DoesNotStack>(); });
  }
}

}  // namespace Managers
