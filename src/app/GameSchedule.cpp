#include "app/GameSchedule.h"

#include "combat/Schedule.h"
#include "ecs/SystemList.h"
#include "movement/Schedule.h"
#include "passives/Schedule.h"
#include "session/Schedule.h"
#include "sound/Schedule.h"
#include "statuses/Schedule.h"
#include "views/Schedule.h"

namespace App::GameSchedule {

using Norvec::SystemList;

namespace {

constexpr SystemList::Stretch EVERY_FRAME[] = {views::cull, movement::placeViews, views::draw};

constexpr SystemList::Stretch EVERY_STEP[] = {
    // Views take a step, and things remember where they stand.
    views::animate, session::markFighting, views::mark, movement::rememberPlaces,
    // Skills fire, and passive skills change what they have fired.
    combat::passTime, combat::launch, combat::prepare, combat::checkRange, movement::aimEnemies, combat::fireSkills,
    passives::changeOutputs, combat::spreadWaves, passives::spreadDamage, combat::closePayloads,
    // Shots reach somebody.
    combat::hit, combat::unpack, session::spawn, session::collectDrops, combat::spreadAreas, passives::onHits,
    // Who was hurt, who died, and what is over.
    statuses::flashShields, combat::deliverDamage, passives::onKnocks, combat::knockBack, passives::ricochet,
    combat::hurt, passives::protectTheDying, views::shakeOnPain, combat::die, session::reward, combat::forgetTheDying,
    sound::playClips, session::judge, session::dispose,
    // Everybody moves.
    movement::move, combat::aim, movement::turn,
    // The step is over.
    statuses::tick, passives::hurtAround, views::blinkWhenHit, session::closeStep};

}  // namespace

Systems reactive(Norvec::World& world) { return SystemList(world, std::array{combat::react, passives::react}).Take(); }
Systems everyFrame(Norvec::World& world) { return SystemList(world, EVERY_FRAME).Take(); }
Systems everyStep(Norvec::World& world) { return SystemList(world, EVERY_STEP).Take(); }

}  // namespace App::GameSchedule
