#include "engine/scene/TileMap.h"

#include "engine/scene/Assets.h"
#include "engine/scene/Lifecycle.h"
#include "engine/shape/Collider2D.h"

namespace Engine {

struct TileGrid {
  glm::ivec2 size{0};
  glm::ivec2 tileSize{0};
  std::vector<MapTile> tiles;  // by rows, the upper one first
  std::shared_ptr<const std::deque<Sprite>> sprites;
  mutable std::unique_ptr<const Texture> picture;  // of the whole layer, from the first time it is seen
};

namespace {

template <class T>
T read(const ContentValue& owner, std::string_view key, T otherwise = {}) {
  const auto value = owner.Find(key);
  return value ? readAs<T>(*value) : otherwise;
}

constexpr int largestSide = 8192;  // of a layer, in pixels: it is drawn as one picture

int readCount(const ContentValue& owner, std::string_view key, int least, int most = largestSide) {
  const auto value = owner.Find(key);
  if (!value) owner.Fail(fmt::format("there is no {}", key));
  return static_cast<int>(value->AsInteger(least, most));
}

}  // namespace

std::shared_ptr<const std::deque<Sprite>> readTiles(const ContentValue& map, std::string_view address) {
  const auto sprites = std::make_shared<std::deque<Sprite>>();
  const auto sets = map.Find("tilesets");
  for (size_t i = 0; sets && i < sets->Count(); ++i) {
    const ContentValue set = (*sets)[i];
    const auto image = set.Find("image");
    if (!image) set.Fail("embed the tileset in the map");
    const auto path = (std::filesystem::path(address).parent_path() / image->AsText()).lexically_normal();
    const std::string picture = std::filesystem::path(path).replace_extension().generic_string();
    const auto texture = Assets::tryLoad<Texture>(picture);
    if (!texture) image->Fail(fmt::format("there is no picture {}", path.generic_string()));
    Assets::forget<Texture>(picture);  // it goes with the map
    constexpr int mostTiles = 1000000;
    const int width = readCount(set, "tilewidth", 1), height = readCount(set, "tileheight", 1);
    const int margin = readCount(set, "margin", 0), spacing = readCount(set, "spacing", 0);
    const int columns = readCount(set, "columns", 1), count = readCount(set, "tilecount", 1, mostTiles);
    const int first = readCount(set, "firstgid", static_cast<int>(sprites->size()) + 1, mostTiles);
    sprites->resize(static_cast<size_t>(first) - 1);
    for (int tile = 0; tile < count; ++tile) {
      Sprite& sprite = sprites->emplace_back();
      sprite.texture = texture;
      sprite.size = {width, height};
      sprite.corner = {margin + tile % columns * (width + spacing), margin + tile / columns * (height + spacing)};
      if (sprite.corner.x + width > texture->GetWidth() || sprite.corner.y + height > texture->GetHeight())
        set.Fail("there are more tiles than fit in the picture");
    }
  }
  return sprites;
}

namespace {

void addProperties(const ContentValue& owner, SceneObject& object) {
  const auto written = owner.Find("properties");
  if (!written || written->Count() == 0) return;
  auto& properties = object.AddComponent<MapProperties>();
  for (size_t i = 0; i < written->Count(); ++i) {
    const ContentValue entry = (*written)[i];
    const auto value = entry.Find("value");
    if (!value) entry.Fail("the property has no value");
    MapProperties::Property property{.name = read<std::string>(entry, "name")};
    if (value->IsFlag()) {
      property.number = value->AsFlag();
      property.text = value->AsFlag() ? "true" : "false";
    } else if (value->IsNumber()) {
      property.number = static_cast<float>(value->AsNumber());
      property.text = fmt::format("{}", value->AsNumber());
    } else {
      property.text = value->AsText();
    }
    properties.all.push_back(std::move(property));
  }
}

void addTypedComponent(const ContentValue& owner, const ComponentClass& type, SceneObject& object) {
  Component& component = object.AddComponent(type);
  const auto properties = owner.Find("properties");
  for (size_t i = 0; properties && i < properties->Count(); ++i) {
    const ContentValue entry = (*properties)[i];
    if (const EditorField* field = type.FindField(read<std::string>(entry, "name")))
      field->read(component, *entry.Find("value"));
  }
}

Outline readOutline(const ContentValue& owner, glm::vec2 size) {
  const auto points = owner.Find("polygon");
  if (!points) return {{0, -size.y}, {size.x, -size.y}, {size.x, 0}, {0, 0}};
  if (points->Count() < 3) points->Fail("an outline has three points or more");
  Outline outline;
  for (size_t i = 0; i < points->Count(); ++i) {
    const ContentValue point = (*points)[i];
    outline.emplace_back(read<float>(point, "x"), -read<float>(point, "y"));
  }
  return outline;
}

// Walls in whoever walks inside of the outline.
void addBorder(Outline inner, SceneObject& object) {
  constexpr float width = 1000;
  if (signedArea(inner) > 0) std::ranges::reverse(inner);
  glm::vec2 low(INFINITY), high(-INFINITY);
  for (const glm::vec2& point : inner) low = min(low, point - width), high = max(high, point + width);
  const std::vector<Outline> frame{{low, {high.x, low.y}, high, {low.x, high.y}}, std::move(inner)};
  object.AddComponent<PolygonCollider2D>().SetPaths(frame);
  object.AddComponent<MapOutlines>().outlines = frame;
}

void readObject(const ContentValue& written, SceneObject& layer) {
  const auto name = read<std::string>(written, "name");
  const auto type = read<std::string>(written, "type");
  SceneObject& object = Lifecycle::Create(name.empty() ? type : name + " (TRS)", &layer, nullptr);
  object.transform.SetLocalPosition({read<float>(written, "x"), -read<float>(written, "y"), 0});
  object.transform.SetLocalEulerAngles({0, 0, -read<float>(written, "rotation")});
  object.SetActive(read(written, "visible", true));
  auto& mapObject = object.AddComponent<MapObject>();
  mapObject.type = type;
  mapObject.size = {read<float>(written, "width"), read<float>(written, "height")};
  addProperties(written, object);
  if (written.Find("gid") || written.Find("ellipse")) written.Fail("draw it as a rectangle, polygon or point");

  if (type == "Border") return addBorder(readOutline(written, mapObject.size), object);
  const ComponentClass* component = tryFindClass(type);
  if (!component) return;
  if (!component->create) written.Fail(fmt::format("{} is abstract", type));
  addTypedComponent(written, *component, object);
  if (written.Find("polygon")) {
    object.AddComponent<PolygonCollider2D>().SetPaths({readOutline(written, mapObject.size)});
  } else if (mapObject.size != glm::vec2(0)) {
    auto& box = object.AddComponent<BoxCollider2D>();
    box.SetSize(mapObject.size);
    box.SetOffset(glm::vec2(mapObject.size.x, -mapObject.size.y) * 0.5f);
  }
}

std::shared_ptr<const TileGrid> readGrid(const ContentValue& layer, glm::ivec2 tileSize,
                                         std::shared_ptr<const std::deque<Sprite>> sprites) {
  const auto grid = std::make_shared<TileGrid>();
  grid->size = {readCount(layer, "width", 1, largestSide / tileSize.x),
                readCount(layer, "height", 1, largestSide / tileSize.y)};
  grid->tileSize = tileSize;
  grid->sprites = sprites;
  const auto data = layer.Find("data");
  if (!data || !data->IsList()) layer.Fail("save the map as finite, with its layers as CSV");
  if (data->Count() != static_cast<size_t>(grid->size.x) * static_cast<size_t>(grid->size.y))
    data->Fail("there are not as many tiles as the layer has cells");
  for (size_t i = 0; i < data->Count(); ++i) {
    // The three highest bits tell how the tile is placed.
    const auto number = static_cast<uint32_t>((*data)[i].AsInteger(0, UINT32_MAX));
    const uint32_t tile = number & 0x0fffffff;
    const Sprite* const sprite = tile && tile <= sprites->size() ? &(*sprites)[tile - 1] : nullptr;
    if (tile && (!sprite || !sprite->texture)) (*data)[i].Fail("no tileset has this tile");
    grid->tiles.push_back({.sprite = sprite,
                           .flipX = (number >> 31 & 1) != 0,
                           .flipY = (number >> 30 & 1) != 0,
                           .isTurned = (number >> 29 & 1) != 0});
  }
  return grid;
}

void readLayers(const ContentValue& owner, SceneObject& parent, const TileMap& map,
                const std::shared_ptr<const std::deque<Sprite>>& sprites, int& order) {
  const auto layers = owner.Find("layers");
  for (size_t i = 0; layers && i < layers->Count(); ++i) {
    const ContentValue layer = (*layers)[i];
    const auto type = read<std::string>(layer, "type");
    const bool isVisible = read(layer, "visible", true);
    SceneObject& object = Lifecycle::Create(read<std::string>(layer, "name"), &parent, nullptr);
    object.transform.SetLocalPosition({read<float>(layer, "offsetx"), -read<float>(layer, "offsety"), 0});
    addProperties(layer, object);
    if (type == "tilelayer") {
      auto& tiles = object.AddComponent<TileLayer>();
      tiles.grid = readGrid(layer, map.tileSize, sprites);
      tiles.order = order++;
      tiles.SetEnabled(isVisible);
      continue;
    }
    object.SetActive(isVisible);
    if (type == "group") {
      readLayers(layer, object, map, sprites, order);
    } else if (type == "objectgroup") {
      const auto objects = layer.Find("objects");
      for (size_t j = 0; objects && j < objects->Count(); ++j) readObject((*objects)[j], object);
    } else {
      layer.Fail("layers are tiles, objects or groups");
    }
  }
}

void paint(const MapTile& tile, glm::ivec2 tileSize, Texture& picture, glm::ivec2 corner) {
  if (!tile.sprite) return;
  const glm::ivec2 from = tile.sprite->corner;
  if (!tile.flipX && !tile.flipY && !tile.isTurned)
    return picture.Copy(*tile.sprite->texture, from.x, from.y, tileSize.x, tileSize.y, corner.x, corner.y);
  for (int y = 0; y < tileSize.y; ++y) {
    for (int x = 0; x < tileSize.x; ++x) {
      glm::ivec2 at(tile.flipX ? tileSize.x - 1 - x : x, tile.flipY ? tileSize.y - 1 - y : y);
      if (tile.isTurned) std::swap(at.x, at.y);
      picture.Set(corner.x + x, corner.y + y, tile.sprite->texture->Get(from.x + at.x, from.y + at.y));
    }
  }
}

std::vector<Pixel> paint(const TileGrid& grid) {
  Texture picture(grid.size.x * grid.tileSize.x, grid.size.y * grid.tileSize.y);
  for (size_t i = 0; i < grid.tiles.size(); ++i) {
    const glm::ivec2 cell(static_cast<int>(i) % grid.size.x, static_cast<int>(i) / grid.size.x);
    paint(grid.tiles[i], grid.tileSize, picture, cell * grid.tileSize);
  }
  for (const Sprite& tile : *grid.sprites)
    if (tile.texture) tile.texture->Release();  // the whole is all that is shown
  return std::move(picture).TakePixels();
}

}  // namespace

const MapProperties::Property* MapProperties::Find(std::string_view name) const {
  const auto found = std::ranges::find(all, name, &Property::name);
  return found == all.end() ? nullptr : &*found;
}

float MapProperties::GetNumber(std::string_view name, float otherwise) const {
  const Property* property = Find(name);
  return property ? property->number : otherwise;
}

glm::ivec2 TileLayer::GetLowestCell() const { return {0, grid ? -grid->size.y : 0}; }
glm::ivec2 TileLayer::GetHighestCell() const { return {grid ? grid->size.x - 1 : -1, -1}; }

const MapTile& TileLayer::GetTile(glm::ivec2 cell) const {
  static const MapTile empty;
  const int row = -1 - cell.y;
  if (!grid || cell.x < 0 || row < 0 || cell.x >= grid->size.x || row >= grid->size.y) return empty;
  return grid->tiles[static_cast<size_t>(row) * static_cast<size_t>(grid->size.x) + static_cast<size_t>(cell.x)];
}

void TileLayer::PaintTile(glm::ivec2 cell, Texture& picture, glm::ivec2 corner) const {
  paint(GetTile(cell), grid->tileSize, picture, corner);
}

const Texture& TileLayer::GetPicture() const {
  if (!grid->picture) {
    const glm::ivec2 size = grid->size * grid->tileSize;
    grid->picture = std::make_unique<Texture>(size.x, size.y, [of = grid.get()] { return paint(*of); });
  }
  return *grid->picture;
}

Bounds TileLayer::GetBounds() const {
  const glm::vec2 size = grid ? glm::vec2(grid->size * grid->tileSize) : glm::vec2(0);
  return Bounds::Of({0, -size.y, size.x, size.y}, GetTransform().GetMatrix());
}

void TileLayer::Draw(Painter& painter) const {
  if (!grid || grid->tiles.empty()) return;
  const glm::vec2 size(grid->size * grid->tileSize);
  painter.Draw(GetPicture(), {0, 0, size}, {0, -size.y, size}, {.place = GetTransform().GetMatrix()});
}

void readContent(const ContentValue& value, std::shared_ptr<const TileGrid>&) {
  value.Fail("tiles come from map files");
}

SceneObject& buildTileMap(const ContentValue& map, std::string_view address,
                          const std::shared_ptr<const std::deque<Sprite>>& tiles) {
  SceneObject& root = Lifecycle::Create(address.substr(address.rfind('/') + 1), nullptr, nullptr);
  try {
    auto& tileMap = root.AddComponent<TileMap>();
    tileMap.size = {readCount(map, "width", 1), readCount(map, "height", 1)};
    tileMap.tileSize = {readCount(map, "tilewidth", 1), readCount(map, "tileheight", 1)};
    tileMap.isInfinite = read<bool>(map, "infinite");
    if (read<std::string>(map, "orientation") != "orthogonal") map.Fail("only orthogonal maps are shown");
    addProperties(map, root);
    int drawnBefore = -1000;  // the ground lies below all that stands on it
    readLayers(map, root, tileMap, tiles, drawnBefore);
  } catch (...) {
    Lifecycle::Discard(root);
    throw;
  }
  return root;
}

}  // namespace Engine
