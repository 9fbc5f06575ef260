#pragma once
// How entities refer to each other. Each relationship is a component of its own, so systems can ask for it.

#include "core/Global.h"
#include "core/UnmanagedParameter.h"
#include "engine/tables/RowId.h"

namespace Data {

using namespace Core;
using namespace Global;
using Engine::RowId;
using Norvec::Entity;
using EntityLink = Norvec::Entity;

// What an effect releases at the moments of its animation.
ENUM(Events, In, Main, Out)

// clang-format off
namespace Components {
namespace Relationships {

struct Owner            { ECS(1024, 4096) EntityLink value; };   // of a skill: its unit; of a projectile or status: who made it
struct Source           { ECS(1024, 4096) EntityLink value; };   // where an attack, effect or payload comes from
struct Target           { ECS(512, 4096)  EntityLink value; };
struct CreatedBy        { ECS(1024, 4096) EntityLink value; };
struct ChildSkill       { ECS(32, 4096)   EntityLink parent; };
struct Payload          { ECS(512, 4096)  EntityLink owner; };   // the entity is a packed payload of that container
struct PayloadContainer { ECS(256, 4096)  EntityLink host; };
struct Awaiter          { ECS(512, 4096)  EntityLink value; };
struct Follows          { EntityLink target; };
struct EventTransmitter { std::vector<EntityLink> payloadContainers; };  // by Events
struct Untriggered      { ECS(1, 1024) };                        // a passive skill that is always active
struct WorksOnParent    { ECS(1, 4096) };                        // the skill acts on its parent

template <class T>
struct TriggeredBy      { ECS(32, 4096) SAVED(Alone) UnmanagedEnum<T> value; };  // what activates a passive skill

}  // namespace Relationships
using namespace Relationships;
}  // namespace Components
// clang-format on

}  // namespace Data
