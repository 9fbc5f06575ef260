#pragma once
// Pickups on the battlefield: each kind is a component that says what collecting it does.

#include "data/TargetType.h"

// clang-format off
namespace Data::Components {
namespace Drops {

struct Drop          { ECS(256, 4096) std::string address; };
struct DropCollector { Num radius; };
struct Drops         { ECS(1024, 4096) RowId id; Num chance; };  // what a unit leaves when it dies

struct Heal      { ECS(256, 4096) MODIFIABLE Num value; };
struct Coins     { ECS(256, 4096) MODIFIABLE Num value; };
struct HighSpeed { ECS(32, 4096) MODIFIABLE Num value, time; };
struct Shield    { ECS(32, 4096) MODIFIABLE Num time; };
struct Explosive { ECS(32, 4096) MODIFIABLE Num damage, radius, knockbackSpeed, knockbackAcceleration, invulnerabilityTime; };
struct Shop      { ECS(32, 4096) NumInt money; };
struct Treasure  { ECS(32, 4096) NumInt money; };
struct FreeSkills { ECS(32, 4096) Num delay; };
struct Flower    { ECS(32, 4096) };
struct Phone     { ECS(32, 4096) };

}  // namespace Drops
using Drops::Coins;
using Drops::Drop;
using Drops::DropCollector;
using Drops::Explosive;
using Drops::Flower;
using Drops::FreeSkills;
using Drops::Heal;
using Drops::HighSpeed;
using Drops::Phone;
using Drops::Treasure;
}  // namespace Data::Components
// clang-format on
