#pragma once

#include <memory>
#include <string>

namespace Data::Contracts {
class ISoundToken;
}

namespace UI {

// Any of the group's, from everywhere. Silent as long as there is no sound.
void playSound(const std::string& group);
// The same for who may want to end it. None without sound.
std::shared_ptr<Data::Contracts::ISoundToken> startSound(const std::string& group);

}  // namespace UI
