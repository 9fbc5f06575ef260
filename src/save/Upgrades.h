#pragma once
// The permanent upgrades that coins buy between runs: what the player owns of them, and what he can have next. Each
// upgrade stands for all its levels, and is known by the row of the first.

#include "data/Persistence.h"
#include "database/Tables.h"

namespace Save::Upgrades {

using Data::Components::Profile;
using Database::Upgrade;

bool isUnlocked(const Profile& profile, const Upgrade& first);
int getOwnedLevel(const Profile& profile, Upgrade& first);  // 0: not bought yet
// The next level, whether it can be paid or not; none when all are owned.
Upgrade* getOffer(const Profile& profile, Upgrade& first);
bool canBuy(const Profile& profile, Upgrade& first);
// The next level takes the place of the one before. False when it can't be bought.
bool buy(Profile& profile, Upgrade& first);

}  // namespace Save::Upgrades
