#include "engine/scene/Template.h"

#include "engine/scene/Lifecycle.h"
#include "engine/scene/ObjectReader.h"
#include "engine/scene/TileMap.h"

namespace Engine {

// Beside a picture stands the list of its sprites.
bool Template::Accepts(const std::filesystem::path& file) {
  return !std::filesystem::exists(std::filesystem::path(file).replace_extension(".png"));
}

std::shared_ptr<Template> Template::Read(const AssetFile& file) {
  auto read = std::make_shared<Template>();
  read->_json = std::make_shared<Json>(readJson(file));
  read->_file = file.GetName();
  return read;
}

void Template::Finish() {
  const auto json = std::exchange(_json, nullptr);
  if (_file.ends_with(".tmj")) {
    const PlainSource source(_file);
    _original = &buildTileMap(ContentValue(json.get(), source), address);
  } else {
    ObjectReader reader(_file, *static_cast<const Json*>(json.get()));
    _original = &reader.Create(name);
    reader.Fill();
  }
  _isComplete = true;
}

Template::~Template() {
  if (_original) Lifecycle::Discard(*_original);
}

}  // namespace Engine
