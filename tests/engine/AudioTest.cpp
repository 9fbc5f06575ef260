#include "engine/audio/Audio.h"

#include <fstream>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/Assets.h"
#include "engine/scene/Content.h"

namespace Engine {
namespace {

// Content of its own, with a sound of 0.1 s and one of half that, at 1,000 samples a second.
struct AudioTest : testing::Test {
  AudioTest() {
    std::filesystem::create_directories(folder / "Sounds/steps");
    write("Sounds/bell.wav", wave(100));
    write("Sounds/steps/left.wav", wave(100));
    write("Sounds/steps/right.wav", wave(50));
    write("Sounds/rain.wav", wave(100));
    write("Audio.json", R"({
      "buses": { "All": { "mixer": "Effects" } },
      "groups": {
        "bell": { "bus": "All", "voices": 2 },
        "rain": { "bus": "All", "loop": true },
        "steps": { "bus": "All", "variations": ["Sounds/steps/left", "Sounds/steps/right"] } },
      "playlists": { "night": ["Sounds/bell", "Sounds/steps/right"] },
      "snapshots": { "Silence": { "Effects": 0 } } })");
    Content::setRoot(folder);
  }
  ~AudioTest() override {
    Assets::forget();
    Content::setRoot("content");
    std::filesystem::remove_all(folder);
  }

  void write(const char* name, const std::string& bytes) { std::ofstream(folder / name) << bytes; }
  static std::string wave(uint32_t samples) {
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
    return bytes + std::string(samples * 2, '\1');
  }

  std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "AudioTest";
  Loop loop{Loop::Pace::Driven};
};

TEST_F(AudioTest, VoicesEndOnTimeWithoutADevice) {
  Audio audio(loop);
  int ends = 0;
  const auto voice = audio.Play("bell", 0.5f);
  const Subscription finished = voice->Finished.Subscribe([&] { ++ends; });
  for (int frame = 0; frame < 5; ++frame) loop.Step();
  EXPECT_TRUE(voice->IsPlaying());
  voice->Pause();
  for (int frame = 0; frame < 20; ++frame) loop.Step();
  EXPECT_EQ(ends, 0);
  voice->Resume();
  loop.Step();
  loop.Step();
  EXPECT_FALSE(voice->IsPlaying());
  voice->Stop();
  EXPECT_EQ(ends, 1);

  const auto rain = audio.Play("rain");
  float volumeAtEnd = 1;
  rain->FadeTo(0, 0.2f, [&] { volumeAtEnd = rain->GetVolume(); });
  for (int frame = 0; frame < 6; ++frame) loop.Step();
  EXPECT_NEAR(rain->GetVolume(), 0.5f, 1e-4f);
  for (int frame = 0; frame < 60; ++frame) loop.Step();
  EXPECT_EQ(volumeAtEnd, 0);
  EXPECT_TRUE(rain->IsPlaying());
}

TEST_F(AudioTest, FindsGroupsAndVariations) {
  Audio audio(loop);
  EXPECT_EQ(audio.GetVariations("steps"), (std::vector<std::string>{"left", "right"}));
  EXPECT_FLOAT_EQ(audio.Play("steps", 1, "right")->GetLength(), 0.05f);
  EXPECT_FALSE(audio.Play("steps", 1, "middle"));
  EXPECT_FALSE(audio.Play("unknown"));
  EXPECT_TRUE(audio.Play("bell"));
  EXPECT_TRUE(audio.Play("bell"));
  EXPECT_FALSE(audio.Play("bell"));  // it has two voices
  EXPECT_THROW(audio.SetParameter("Music_volume", 0), KeyNotFoundError);
  audio.SetParameter("Effects_volume", -40);
  audio.GoToSnapshot("Silence", 1);
  audio.StartPlaylist("night");
  for (int frame = 0; frame < 60; ++frame) loop.Step();
}

TEST_F(AudioTest, BrokenSoundsNameTheirFile) {
  const auto mistake = [&]() -> std::string {
    try {
      Audio(loop).Play("bell");
    } catch (const ContentError& error) {
      return error.what();
    }
    return "";
  };
  write("Sounds/bell.wav", wave(100).substr(0, 80));
  EXPECT_EQ(mistake(), "Sounds/bell.wav: the sound is cut off");
  write("Sounds/bell.wav", "no sound");
  EXPECT_THAT(mistake(), testing::StartsWith("Sounds/bell.wav: "));
  std::filesystem::remove(folder / "Sounds/bell.wav");
  EXPECT_EQ(mistake(), "Audio.json: groups.bell: there is no sound \"Sounds/bell\"");
}

}  // namespace
}  // namespace Engine
