#pragma once
// A recorded sound, whole in memory.

#include <array>
#include <cstdint>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

struct Sound final : Asset {
  static constexpr std::array extensions{".wav", ".ogg", ".flac"};
  static std::shared_ptr<Sound> Read(const AssetFile& file);

  float GetLength() const {  // seconds
    return static_cast<float>(samples.size()) / static_cast<float>(channels * rate);
  }

  std::vector<int16_t> samples;  // of all channels in turn
  int channels = 1;              // or 2
  int rate = 44100;
};

}  // namespace Engine
