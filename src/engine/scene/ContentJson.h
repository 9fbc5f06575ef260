#pragma once
// Reading JSON files of content/. Keys keep their order, and writing one twice is a mistake. For .cpp files only.

#include <functional>

#include <nlohmann/json.hpp>

#include "engine/scene/Assets.h"

namespace Engine {

using Json = nlohmann::ordered_json;

// Raises a ContentError that names file and line.
Json readJson(const AssetFile& file);
// The same for a text whose file the caller names. Whoever wants to hear of every mistake gives `tell`: small ones,
// such as a missing comma, are then told, and the text is read as it was meant.
Json parseJson(std::string text, const std::function<void(const std::string& mistake)>& tell = {});

}  // namespace Engine
