#include "movement/WallManager.h"

#include <set>

#include "core/Global.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/TileMap.h"

namespace Systems {

using namespace Engine;
namespace Const = Global::Const;
using glm::ivec2;

namespace {

constexpr int TILE = 24;           // pixels, and ground units
constexpr int BOTTOM_OFFSET = 14;  // pixels of floor below the front
constexpr int WALL_HEIGHT = 40;
constexpr float RAISED = 28.28426f;  // how high the front's upper edge is, as it leans by 45 degrees

using Block = std::vector<ivec2>;  // cells

// The cells that hang together with one, taken out of those that are left.
Block takeRegion(std::set<std::pair<int, int>>& left) {
  Block region;
  std::vector<ivec2> open;
  const auto take = [&](ivec2 cell) {
    if (left.erase({cell.x, cell.y}) > 0) open.push_back(cell);
  };
  take({left.begin()->first, left.begin()->second});
  while (!open.empty()) {
    const ivec2 cell = open.back();
    open.pop_back();
    region.push_back(cell);
    for (const ivec2& step : {ivec2(-1, 0), ivec2(1, 0), ivec2(0, 1), ivec2(0, -1)}) take(cell + step);
  }
  return region;
}

// A front must be straight: a block is a row of neighbouring columns that begin at the same height. What stands in a
// column above a gap is a block of its own.
void cutRegion(const Block& region, std::vector<Block>& blocks) {
  std::map<int, std::vector<int>> columns;  // by x: heights
  for (const ivec2& cell : region) columns[cell.x].push_back(cell.y);
  std::map<int, std::vector<int>> byBottom;  // x of columns, from left to right
  for (auto& [x, heights] : columns) {
    std::sort(heights.begin(), heights.end());
    byBottom[heights[0]].push_back(x);
  }
  for (const auto& [bottom, row] : byBottom) {
    std::vector<Block> fronts, upper;
    for (size_t i = 0; i < row.size(); ++i) {
      if (i == 0 || row[i] - row[i - 1] > 1) fronts.emplace_back();
      Block* block = &fronts.back();
      int before = bottom;
      for (const int y : columns[row[i]]) {
        if (y - before > 1) block = &upper.emplace_back();
        block->push_back({row[i], y});
        before = y;
      }
    }
    blocks.insert(blocks.end(), fronts.begin(), fronts.end());
    blocks.insert(blocks.end(), upper.begin(), upper.end());
  }
}

std::vector<Block> findBlocks(const TileLayer& layer) {
  std::set<std::pair<int, int>> left;
  const ivec2 low = layer.GetLowestCell(), high = layer.GetHighestCell();
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      if (layer.HasTile({x, y})) left.insert({x, y});
  std::vector<Block> blocks;
  while (!left.empty()) cutRegion(takeRegion(left), blocks);
  return blocks;
}

struct Walls {
  std::string mapName;
  Ref<SceneObject> root;
  std::deque<Sprite> sprites;
};

void addSprite(Walls& walls, const std::shared_ptr<Texture>& picture, int bottom, int height, const glm::vec3& place,
               float lean, float stretch) {
  Sprite& sprite = walls.sprites.emplace_back();
  sprite.texture = picture;
  sprite.size = {picture->GetWidth(), height};
  sprite.corner = {0, picture->GetHeight() - bottom - height};
  sprite.pivot = {static_cast<float>(picture->GetWidth()) / 2, 0};
  SceneObject& object = CreateObject("wall", walls.root.Get());
  object.transform.SetLocalPosition(place);
  object.transform.SetLocalEulerAngles({lean, 0, 0});
  object.transform.SetLocalScale({1, stretch, 1});
  auto& renderer = object.AddComponent<SpriteRenderer>();
  renderer.sprite = &sprite;
  renderer.isScenery = true;
}

void putUp(Walls& walls, const Block& block, const TileLayer& flat) {
  ivec2 min = block[0], max = min;
  for (const ivec2& cell : block) {
    min = glm::min(min, cell);
    max = glm::max(max, cell);
  }
  const ivec2 size = (max - min + 1) * TILE;
  const auto picture = std::make_shared<Texture>(size.x, size.y);
  for (const ivec2& cell : block)  // rows of pixels count downwards
    flat.PaintTile(cell, *picture, ivec2(cell.x - min.x, max.y - cell.y) * TILE);

  const glm::vec3 place(min.x * TILE + size.x / 2.f,
                        static_cast<float>((min.y - 1) * TILE + BOTTOM_OFFSET) * Const::ZStretch, 0);
  addSprite(walls, picture, BOTTOM_OFFSET, std::min(WALL_HEIGHT, size.y - BOTTOM_OFFSET), place, -45, 1);
  const int top = BOTTOM_OFFSET + WALL_HEIGHT;
  if (size.y > top)
    addSprite(walls, picture, top, size.y - top, place + glm::vec3(0, RAISED, -RAISED), 0, Const::ZStretch);
}

Walls walls;  // of the last map

}  // namespace

void WallManager::CreateWalls(const std::string& mapName, const SceneObject& map) {
  if (!walls.root || walls.mapName != mapName) {
    if (walls.root) Destroy(*walls.root);
    walls = {.mapName = mapName, .root = &CreateObject("3DWalls")};
    walls.root->transform.SetPosition(map.transform.GetPosition());
    walls.root->transform.SetRotation(map.transform.GetRotation());
    const SceneObject* layer = map.TryFind("Grid/walls");
    const auto* tiles = layer ? layer->TryGetComponent<TileLayer>() : nullptr;
    if (tiles)
      for (const Block& block : findBlocks(*tiles)) putUp(walls, block, *tiles);
  }
  walls.root->SetActive(true);
}

void WallManager::HideWalls() {
  if (walls.root) walls.root->SetActive(false);
}

}  // namespace Systems
