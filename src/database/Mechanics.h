#pragma once
// What rows do beyond their fields: the mechanics of skills, the kinds of pickups and of spawning rules, and the named
// parameters that each of them reads. The factories read by these tables, the check holds content to them, and
// content/Mechanics.md is made from them.

#include <span>

#include "database/Kinds.h"
#include "database/Tables.h"

namespace Database {

struct ParameterKey {
  // A share is 0.3 where a percentage is 30.
  enum Kind { Float, Share, Percent, Int, Bool, Float2, Word, SkillId };

  std::string_view name;
  Kind kind = Float;
  std::optional<float> otherwise = {};                        // none: the row must give it; a Word then is empty
  std::string_view table = {};                                // where a Word names a row
  std::span<const Engine::EnumMember<int32_t>> members = {};  // where it is one of these words
  bool areFlags = false;                                      // or several, joined by '|'
  bool isIdle = false;                           // what it is otherwise does nothing, so content has to give it
  std::string_view owner = {}, ownerValue = {};  // read only where another parameter has this value, or one of these

  bool CanBeLeftOut() const { return otherwise && !isIdle; }
};
using ParameterKeys = std::vector<ParameterKey>;

// How a skill gets to act.
enum class Use : uint8_t {
  Fires,         // by itself, again and again
  Always,        // it only has to be there
  ChangesShots,  // of the skills that its triggertags name, or of the one that it is a subskill of
  ChangesSkills  // that its triggertags name
};

// Whose skills can work by a mechanic. Those of others would do nothing, or something absurd.
ENUM(Holders, None = 0, Cards = 1, SecretSkills = 2, Upgrades = 4,
     Creatures = 8,   // the skills with which the player's creatures are born
     Enemies = 16,    // and helpers
     SubSkills = 32,  // of any of these
     Player = 47, Everybody = 63)
FLAGS(Holders)
std::string namesOf(Holders holders);  // "cards, upgrades"

struct MechanicInfo {
  Use use = Use::Always;
  std::string_view what;  // it does, for designers
  ParameterKeys keys = {};
  Holders holders = Holders::Everybody;
  bool hitsPlace = false;  // and nobody there, unless it is for an area
};

const std::map<Mechanic, MechanicInfo>& mechanics();

const ParameterKeys& parametersOf(Mechanic mechanic);
// With those that tags ask for.
ParameterKeys parametersOf(Mechanic mechanic, SkillType tags);
const ParameterKeys& parametersOf(LocatorType locator);
const ParameterKeys& parametersOf(UnlockMechanic mechanic);
const ParameterKeys& parametersOfDrop(std::string_view name);

// Reads a row's named parameters as the tables say. One that the row lacks is what the table says otherwise, or raises
// an error.
class Parameters {
 public:
  Parameters(Row& row, const ParameterKeys& keys) : _row(row), _keys(keys) {}

  float Number(std::string_view name) const { return _row.GetFloat(name, Otherwise<float>(name)); }
  int32_t Whole(std::string_view name) const { return _row.GetInt(name, Otherwise<int32_t>(name)); }
  bool Is(std::string_view name) const { return _row.GetBool(name, Otherwise<bool>(name)); }
  std::string Word(std::string_view name) const;
  glm::vec2 Vector(std::string_view name) const;
  template <class E>
  E Member(std::string_view name) const {
    return _row.GetEnum<E>(name, Otherwise<E>(name));
  }

 private:
  const ParameterKey& Key(std::string_view name) const;
  template <class T>
  std::optional<T> Otherwise(std::string_view name) const {
    const auto& otherwise = Key(name).otherwise;
    return otherwise ? std::optional(static_cast<T>(*otherwise)) : std::nullopt;
  }

  Row& _row;
  const ParameterKeys& _keys;
};

// The page that tells designers all of this.
std::string describeMechanics();

}  // namespace Database
