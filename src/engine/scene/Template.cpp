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
  const auto json = std::make_shared<Json>(readJson(file));
  read->_json = json;
  read->_file = file.GetName();
  if (read->IsMap()) read->_tiles = readTiles(ContentValue(json.get(), PlainSource(read->_file)), file.address);
  return read;
}

void Template::Finish() {
  const auto json = std::exchange(_json, nullptr);
  if (IsMap()) {
    const PlainSource source(_file);
    _original = &buildTileMap(ContentValue(json.get(), source), address, std::exchange(_tiles, nullptr));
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
