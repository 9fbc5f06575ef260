#pragma once
// The program as the system knows it.

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Engine::Application {

const std::string& version();  // two to four numbers

// What follows the program's name on the command line.
const std::vector<std::string>& arguments();
void setArguments(std::vector<std::string> words);

// Where what the player owns is kept; made when it isn't there, if that is possible.
const std::filesystem::path& dataFolder();
void setDataFolder(std::filesystem::path folder);
// Keeps the folder to this program as long as it runs: two would overwrite each other's files. Gives another one a
// moment to end, then raises an error.
void claimDataFolder();

// The language of the system, as "de-DE"; nothing when it doesn't say.
std::optional<std::string> language();
// In the system's browser.
void openAddress(const std::string& address);
// In a box of the system's, for when there is nothing of our own to show it with. Waits until it is closed. Driven runs
// have nobody to tell, and log it.
void tell(const std::string& text);

}  // namespace Engine::Application
