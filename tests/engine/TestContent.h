#pragma once
// A content folder for one test, and a loop to load it with.

#include <gtest/gtest.h>
#include <png.h>

#include <fstream>

#include "engine/loop/Loop.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Content.h"

namespace Engine {

struct TestContent : testing::Test {
  void Write(const std::string& name, std::string_view text) {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
  }

  // Every pixel a little lighter than the one before.
  void WritePicture(const std::string& name, int width, int height) {
    Write(name, "");
    std::vector<uint8_t> pixels;
    for (int i = 0; i < width * height; ++i) pixels.push_back(static_cast<uint8_t>(i));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<uint32_t>(width);
    image.height = static_cast<uint32_t>(height);
    image.format = PNG_FORMAT_GRAY;
    ASSERT_TRUE(png_image_write_to_file(&image, (folder / name).c_str(), 0, pixels.data(), 0, nullptr));
  }

  // So many samples at 1,000 a second.
  void WriteSound(const std::string& name, uint32_t samples, char byte = 1) {
    std::string bytes = "RIFF";
    const auto number = [&](uint32_t value, int length) {
      for (int i = 0; i < length; ++i) bytes += static_cast<char>(value >> 8 * i);
    };
    number(36 + samples * 2, 4);
    bytes += "WAVEfmt ";
    for (const auto& [value, length] : {std::pair(16, 4), {1, 2}, {1, 2}, {1000, 4}, {2000, 4}, {2, 2}, {16, 2}})
      number(static_cast<uint32_t>(value), length);
    bytes += "data";
    number(samples * 2, 4);
    Write(name, bytes + std::string(samples * 2, byte));
  }

  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / fmt::format("quib-content-{}", getpid());

 private:
  struct Root {
    const std::filesystem::path& folder;
    explicit Root(const std::filesystem::path& path) : folder(path) {
      std::filesystem::remove_all(folder);
      std::filesystem::create_directories(folder);
      std::filesystem::copy("content/Layers.json", folder);
      Content::setRoot(folder);
      Assets::forget();
    }
    ~Root() {
      Content::setRoot("content");
      Assets::forget();
      std::filesystem::remove_all(folder);
    }
  } _root{folder};

 public:
  Loop loop{Loop::Pace::Driven};  // ends before the assets go
};

}  // namespace Engine
