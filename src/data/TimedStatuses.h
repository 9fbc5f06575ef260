#pragma once
// Statuses that skills and pickups give for a while. In content, 0 seconds mean "not at this level": nobody gets the
// status then. (A CreateMessage without a time asks for one without end.)

#include "data/Messages.h"
#include "ecs/World.h"

namespace Data {

template <class T>
void giveForAWhile(Norvec::World& world, const Messages::CreateMessage<T>& status) {
  if (status.time > 0) world.Publish(status);
}

}  // namespace Data
