/*
 * Checks the rules for decks against the skills of the content database, which is loaded once for
 * the suite and sorted into one list per quality. MakeDeck draws from the front of these lists and
 * the tests offer a card from the back, which differs from the deck's own as long as the list is
 * longer than its count. The second test follows a profile from its first filling to having no
 * decks.
 */
#include "save/Decks.h"

#include <gtest/gtest.h>

#include "database/Database.h"

namespace Save::Decks {
namespace {

using Database::Skill;

class DecksTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    Database::Load("content/Database");
    Database::InitUnmanagedParameters();
    Skill::ForEachEntity([](Skill& skill) {
      // A quality below 1 has no list: less 1 it would wrap round to a huge index.
      if (skill.quality() >= 1 && skill.level() >= 1)
        skills[static_cast<size_t>(skill.quality() - 1)].push_back(&skill);
    });
  }

  static Deck MakeDeck(const std::array<size_t, QUALITIES>& counts) {
    Deck deck;
    for (size_t quality = 0; quality < QUALITIES; ++quality)
      for (size_t i = 0; i < counts[quality]; ++i) deck.skills.push_back(skills[quality].at(i)->GetId());
    return deck;
  }

  static inline std::array<std::vector<Skill*>, QUALITIES> skills;
};

TEST_F(DecksTest, LastPlacesAreKeptForMissingQualities) {
  struct Case {
    std::array<size_t, QUALITIES> counts;
    bool isComplete, takesLowest, takesHighest;
  };
  // Three cards of each quality complete a deck. 10 + 9 + 10 + 8 + 2 is 39 cards, so the last
  // place is open to the highest quality, which still lacks its third card, but not to the lowest.
  for (const auto& [counts, complete, takesLowest, takesHighest] : {
           Case{{}, false, true, true},
           Case{{3, 3, 3, 3, 2}, false, true, true},
           Case{{3, 3, 3, 3, 3}, true, true, true},
           Case{{10, 9, 10, 8, 2}, false, false, true},
           Case{{10, 9, 10, 8, 3}, true, false, false},
       }) {
    const Deck deck = MakeDeck(counts);
    EXPECT_EQ(isComplete(deck), complete);
    EXPECT_EQ(hasSpaceFor(deck, *skills.front().back()), takesLowest);
    EXPECT_EQ(hasSpaceFor(deck, *skills.back().back()), takesHighest);
  }
}

TEST_F(DecksTest, FirstOfANewProfileIsComplete) {
  Profile profile;
  EXPECT_TRUE(fill(profile));
  EXPECT_FALSE(fill(profile));
  ASSERT_EQ(profile.decks.size(), size_t{COUNT});
  EXPECT_EQ(profile.decks.back().name, "5");
  EXPECT_EQ(getFullDecks(profile), std::vector{0});
  profile.decks[3] = MakeDeck({3, 4, 3, 3, 3});
  EXPECT_EQ(getFullDecks(profile), (std::vector{0, 3}));
  // A full current deck stays current. Deck 1 isn't full and -1 is no deck, so both give way to
  // the first full one.
  for (const auto& [current, taken] : {std::pair(3, 3), {1, 0}, {-1, 0}}) {
    profile.currentDeck = current;
    EXPECT_TRUE(takeFullDeck(profile));
    EXPECT_EQ(profile.currentDeck, taken);
  }
  profile.decks.clear();
  EXPECT_FALSE(takeFullDeck(profile));
}

}  // namespace
}  // namespace Save::Decks
