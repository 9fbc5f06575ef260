#include "save/Upgrades.h"

namespace Save::Upgrades {

bool isUnlocked(const Profile& profile, const Upgrade& first) {
  const auto* condition = first.unlockCondition();
  return !condition || profile.achievements.Get(condition->GetId());
}

int getOwnedLevel(const Profile& profile, Upgrade& first) {
  for (Upgrade* row = &first; row; row = row->Next())
    if (profile.activeMetaSkills.Contains(row->GetId())) return row->level();
  return 0;
}

Upgrade* getOffer(const Profile& profile, Upgrade& first) {
  const int owned = getOwnedLevel(profile, first);
  Upgrade* row = &first;
  while (row && row->level() <= owned) row = row->Next();
  return row;
}

bool canBuy(const Profile& profile, Upgrade& first) {
  const Upgrade* offer = getOffer(profile, first);
  return offer && isUnlocked(profile, first) && profile.coins >= offer->cost();
}

bool buy(Profile& profile, Upgrade& first) {
  if (!canBuy(profile, first)) return false;
  Upgrade& offer = *getOffer(profile, first);
  profile.coins.Set(profile.coins - offer.cost());
  if (const Upgrade* previous = offer.Previous()) profile.activeMetaSkills.Remove(previous->GetId());
  profile.activeMetaSkills.Add(offer.GetId());
  return true;
}

float improved(const Profile& profile, float number, Engine::FunctionRef<bool(Upgrade&)> counts, float sign) {
  float more = 0, times = 1;
  for (const Engine::RowId id : profile.activeMetaSkills) {
    Upgrade* row = Upgrade::GetEntity(id);
    if (!row || !counts(*row)) continue;
    const float value = sign * row->GetFloat("value");
    row->GetBool("percentage", false) ? times *= 1 + value / 100 : more += value;
  }
  return (number + more) * times;
}

}  // namespace Save::Upgrades
