#pragma once

#include <string>

namespace UI {

// Any of the group's, from everywhere. Silent as long as there is no sound.
void playSound(const std::string& group);

}  // namespace UI
