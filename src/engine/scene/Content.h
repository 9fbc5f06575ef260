#pragma once
// The files under content/, everything the program loads. An asset's address is its path there, without its extension.

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine::Content {

// The folder itself: `content` where the program was started, unless somebody says otherwise.
const std::filesystem::path& root();
void setRoot(std::filesystem::path folder);

// A whole file, its name counted from the root. Raises FileNotFoundError.
std::string readFile(std::string_view name);

}  // namespace Engine::Content
