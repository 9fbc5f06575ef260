#pragma once
// The player's skill cards in the order in which they are shown: first the row of `Shop.slots` cards that work, then
// the stash, whose cards wait. `SortingOrder`, `Equipped`, `Stashed` and `DoesNotStack` of cards and their children
// follow from it at once, and SkillsReorderMessage tells of every change.
//
// A new card takes the first free slot of the row. When one gets free, the stash fills it with its first card that the
// player hasn't put there by hand. Cards that bring slots have one of their own.
//
// Whatever would leave a card without a place is refused, see HasRoomWithout.

#include "data/Shop.h"
#include "data/Skills.h"
#include "data/Visuals.h"
#include "ecs/EntityContainers.h"

namespace Data::Components::Traits::Shop {
struct PermanentlyStashed {};  // by the player's hand
}  // namespace Data::Components::Traits::Shop
namespace Data::Components {
using Traits::Shop::PermanentlyStashed;
}

namespace Systems {

using Norvec::Entity;
using Norvec::World;

// The skills that the player of a run sees as cards.
Norvec::EntityQueryBuilder playerCards(World& world);

// Acts on a card, and on the skills that it brings.
template <class Action>
void withChildren(Entity card, const Norvec::EntityMultiMap<Data::Components::ChildSkill>& children,
                  const Action& action) {
  action(card);
  for (const Entity child : copyOf(children[{card}])) action(child);
}

class Inventory {
 public:
  static constexpr int STASH_SIZE = 4;

  // The world needs its `Shop` before the first card.
  explicit Inventory(World& world);

  std::span<const Entity> GetCards() const { return _cards->GetEntities(); }
  std::span<const Entity> GetRow() const { return GetCards().first(_rowCount); }
  std::span<const Entity> GetStash() const { return GetCards().subspan(_rowCount); }
  bool IsRowFull() const { return _rowCount >= Slots(); }

  // Moves cards that an earlier version's run has where they can't lie now.
  void Check();

  // The cards that go into a new one of that skill and level.
  std::vector<Entity> PartsOf(std::string_view name, int level) const;
  // Takes these away, and tells the place for the new one. Until it comes everybody else stays where he is: the slots
  // that the parts brought are missing only in between.
  int TakeParts(std::string_view name, int level);
  // Whether there is room for all that are left when these cards go, and one that brings so many slots comes; or at
  // least as much as before.
  bool HasRoomWithout(std::span<const Entity> gone, std::optional<int> newSlots = {}) const;

  void MoveToRow(Entity card);    // to its end; in front of the stash while the row is full
  bool MoveToStash(Entity card);  // to its end; false when it was refused
  bool Switch(Entity one, Entity other);
  // Nobody goes back to the fight unarmed: the stash fills an empty row, and gives one that doesn't fight a card that
  // does.
  void FillEmptyRow();

  bool IsArmed() const;                   // a card in the row fights
  bool IsLastToFight(Entity card) const;  // no other does, in the stash neither

 private:
  using Cards = std::vector<Entity>;

  // How many slots there are, and how many cards need one, whichever card gets which.
  struct Count {
    int slots = 0, forRow = 0, forStash = 0;  // slots with those that the cards for the row bring
    void Add(int slotsOfCard, bool isStashedByHand, int times = 1);
    int Missing() const;
  };

  size_t Slots() const;    // of the row
  int SlotsOfOwn() const;  // that no card brings
  Count CountAll() const;
  bool CanBeStashed(Entity card, Entity instead) const;  // which comes into the row; none: nobody does
  Cards CardsWithout(Entity card) const;
  void OnAdded(Entity card);
  std::pair<Cards, Cards> Divide(const Cards& cards) const;  // into row and stash
  // Gives the cards their places in this order.
  void Arrange(const Cards& cards);
  void KeepOneOfAKind();

  World& _world;
  Norvec::EntityMultiMap<Data::Components::ChildSkill>& _children;
  std::unique_ptr<Norvec::EntitySortedSet<Data::Components::SortingOrder>> _cards;
  std::unique_ptr<Norvec::EntitySet> _pockets;  // cards that bring slots, also while they leave
  size_t _rowCount = 0;
  int _arrangements = 0;
  bool _isMerging = false;  // some have left, and the card that they become is still to come
  std::vector<Norvec::Subscription> _subscriptions;
};

}  // namespace Systems
