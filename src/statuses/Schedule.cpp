#include "statuses/Schedule.h"

#include "data/Systems.h"

namespace statuses {

using namespace Systems;

void tick(SystemList&) {
  // to come: StatusesSystem
}

}  // namespace statuses
