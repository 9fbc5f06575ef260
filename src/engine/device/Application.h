#pragma once
// The program as the system knows it.

#include <filesystem>
#include <optional>
#include <string>

namespace Engine::Application {

const std::string& version();  // two to four numbers

// Where what the player owns is kept; made when it isn't there.
const std::filesystem::path& dataFolder();
void setDataFolder(std::filesystem::path folder);

// The language of the system, as "de-DE"; nothing when it doesn't say.
std::optional<std::string> language();
// Whether the device is on any network.
bool isOnline();
// In the system's browser.
void openAddress(const std::string& address);
// In a box of the system's, for when there is nothing of our own to show it with. Waits until it is closed.
void tell(const std::string& text);

}  // namespace Engine::Application
