#pragma once
// The permanent upgrades that coins buy between runs: what the player owns of them, and what he can have next. Each
// upgrade stands for all its levels, and is known by the row of the first.

#include "data/Persistence.h"
#include "database/Tables.h"
#include "engine/FunctionRef.h"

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

// What a number is in a new run, by those of the owned upgrades that count for it. With -1 for `sign`, they take away.
float improved(const Profile& profile, float number, Engine::FunctionRef<bool(Upgrade&)> counts, float sign = 1);

}  // namespace Save::Upgrades
