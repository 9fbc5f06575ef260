#pragma once
// Reading JSON files of content/. Keys keep their order, and writing one twice is a mistake. For .cpp files only.

#include <nlohmann/json.hpp>

#include "engine/scene/Assets.h"

namespace Engine {

using Json = nlohmann::ordered_json;

// Raises a ContentError that names file and line.
Json readJson(const AssetFile& file);
// The same for a text whose file the caller names.
Json parseJson(const std::string& text);

}  // namespace Engine
