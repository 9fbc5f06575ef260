#pragma once
// Maps drawn in the tile editor, as scene objects. A .tmj file is a template: its original has a TileMap, and a child
// for every layer and object, named as in the editor, in the editor's order.
//
// Places count pixels from the map's upper left corner, x to the right and y up, so everything on the map lies below 0.
// Cells do the same: the map's upper left one is (0, -1).
//
// - A tile layer has a TileLayer. A hidden one is there, but isn't drawn.
// - An object has a MapObject, and " (TRS)" behind its name. If its type names a component, it has that too, with the
//   object's properties as its fields, and a collider of the object's shape.
// - An object of type "Border" outlines the part of the map where one can go: its collider is all around that.
// - What has properties in the editor has MapProperties.

#include <deque>
#include <span>

#include "engine/draw/Renderer.h"
#include "engine/scene/Component.h"
#include "engine/shape/Area.h"

namespace Engine {

ENUM(MapRenderOrder, RightDown, RightUp, LeftDown, LeftUp)

class TileMap : public Component {
 public:
  glm::ivec2 size{0};      // in tiles
  glm::ivec2 tileSize{0};  // in pixels
  MapRenderOrder renderOrder = MapRenderOrder::RightDown;
  bool isInfinite = false;

  EDITOR(TileMap, Component, size, tileSize, renderOrder, isInfinite)
};

class MapProperties : public Component {
 public:
  struct Property {
    std::string name;
    std::string text;  // as written; "true" and "false" for flags
    float number = 0;  // 1 for true
  };
  std::vector<Property> all;

  const Property* Find(std::string_view name) const;
  float GetNumber(std::string_view name, float otherwise) const;
  bool GetFlag(std::string_view name) const { return GetNumber(name, 0) != 0; }

  EDITOR(MapProperties, Component, all)
};

class MapObject : public Component {
 public:
  std::string type;
  glm::vec2 size{0};  // to the right and down from its place

  EDITOR(MapObject, Component, type, size)
};

// Outlines that keep the order of their points, whichever way round they go.
class MapOutlines : public Component {
 public:
  std::vector<Outline> outlines;

  EDITOR(MapOutlines, Component, outlines)
};

struct MapTile {
  const Sprite* sprite = nullptr;  // none: an empty cell
  bool flipX = false, flipY = false;
  bool isTurned = false;  // mirrored along the falling diagonal, before the flips
};

struct TileGrid;

class TileLayer : public Renderer {
 public:
  glm::ivec2 GetLowestCell() const;  // the lower left one
  glm::ivec2 GetHighestCell() const;
  // Cells outside are empty.
  const MapTile& GetTile(glm::ivec2 cell) const;
  bool HasTile(glm::ivec2 cell) const { return GetTile(cell).sprite; }

  // Copies a tile as it lies to a place in another picture, whose pixels count from the upper left.
  void PaintTile(glm::ivec2 cell, Texture& picture, glm::ivec2 corner) const;
  // All tiles as they lie beside each other; there must be some.
  const Texture& GetPicture() const;
  Bounds GetBounds() const override;
  void Draw(Painter& painter) const override;

  std::shared_ptr<const TileGrid> grid;  // shared by all copies of a map

  EDITOR(TileLayer, Renderer, grid)
};

void readContent(const ContentValue& value, std::shared_ptr<const TileGrid>& grid);

// All tiles of a map file, by their number in the file less one, with their pictures. For any thread.
std::shared_ptr<const std::deque<Sprite>> readTiles(const ContentValue& map, std::string_view address);
// The original of the file.
SceneObject& buildTileMap(const ContentValue& map, std::string_view address,
                          const std::shared_ptr<const std::deque<Sprite>>& tiles);

}  // namespace Engine
