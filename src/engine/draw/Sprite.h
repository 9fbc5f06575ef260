#pragma once
// Pictures cut into sprites, and sprites strung into clips. Beside X.png, X.json lists them:
//
//   { "sprites": { "idle-0": { "rectangle": [0, 0, 20, 16], "pivot": [10, 16], "border": [2, 2, 2, 2] } },
//     "clips": { "idle": { "frames": ["idle-0"], "framesPerSecond": 10, "loop": true, "events": { "bounce": 0.3 } } } }
//
// A rectangle counts pixels from the picture's top left, a pivot from the rectangle's, downwards; it may lie outside,
// and is the middle unless written. A border (left, bottom, right, top) stays unstretched where the sprite is drawn
// sliced. A picture without a list is one sprite, at the picture's own address.

#include <array>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/draw/Texture.h"

namespace Engine {

struct SpriteSheet;

// Sizes are in pixels, of which one makes a unit. Of each sprite there is one: compare them by address.
class Sprite final : public Asset {
 public:
  using Whole = SpriteSheet;

  std::shared_ptr<const Texture> texture;
  glm::ivec2 corner{0};  // the top left one in the texture
  glm::ivec2 size{0};
  glm::vec2 pivot;   // from the lower left corner, upwards
  glm::vec4 border;  // left, bottom, right, top

  glm::vec2 GetExtents() const { return glm::vec2(size) * 0.5f; }
};

struct SpriteClip final : Asset {
  using Whole = SpriteSheet;
  struct Event {
    std::string name;
    float time;  // seconds from the start
  };

  std::vector<const Sprite*> frames;  // of the same sheet
  float framesPerSecond = 10;
  bool loop = false;
  std::vector<Event> events;  // by time

  float GetLength() const { return static_cast<float>(frames.size()) / framesPerSecond; }
  // What is shown at a time: beyond the end the last frame, or round again in a loop.
  const Sprite* At(float seconds) const;
};

struct SpriteSheet final : Asset {
  static constexpr std::array extensions{".png"};
  static std::shared_ptr<SpriteSheet> Read(const AssetFile& file);

  const std::deque<Sprite>& parts(const Sprite*) const { return sprites; }
  const std::deque<SpriteClip>& parts(const SpriteClip*) const { return clips; }

  std::deque<Sprite> sprites;  // in the order of the file, and so the clips
  std::deque<SpriteClip> clips;
};

}  // namespace Engine
