#pragma once
// Reading JSON files of content/. Keys keep their order, and writing one twice is a mistake. For .cpp files only.

#include <nlohmann/json.hpp>

#include "engine/scene/Assets.h"

namespace Engine {

using Json = nlohmann::ordered_json;

// Raises a ContentError that names file and line.
Json readJson(const AssetFile& file);

}  // namespace Engine
