#include "engine/audio/Audio.h"

#include "TestContent.h"
#include "engine/Log.h"

namespace Engine {
namespace {

// With a sound of 0.1 s and one of half that.
struct AudioTest : TestContent {
  AudioTest() {
    for (const char* name : {"Sounds/bell.wav", "Sounds/steps/left.wav", "Sounds/rain.wav"}) WriteSound(name, 100);
    WriteSound("Sounds/steps/right.wav", 50);
    Write("Audio.json", R"({
      "buses": { "All": { "mixer": "Effects" } },
      "groups": {
        "bell": { "bus": "All", "voices": 2 },
        "rain": { "bus": "All", "loop": true },
        "steps": { "bus": "All", "variations": ["Sounds/steps/left", "Sounds/steps/right"] } },
      "playlists": { "night": ["Sounds/bell", "Sounds/steps/right", "Sounds/steps/left"], "day": ["Sounds/rain"] },
      "snapshots": { "Silence": { "Effects": 0 } } })");
  }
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

TEST_F(AudioTest, AStoppedVoiceLetsGoOfWhoeverWaitsForItsFade) {
  Audio audio(loop);
  const auto waiting = std::make_shared<int>();
  const auto voice = audio.Play("rain");
  voice->FadeTo(0, 0.2f, [waiting, voice] {});
  voice->Stop();
  voice->FadeTo(0, 0.2f, [waiting, voice] {});
  EXPECT_EQ(waiting.use_count(), 1);
}

TEST_F(AudioTest, FindsGroupsAndVariations) {
  Audio audio(loop);
  EXPECT_EQ(audio.GetVariations("steps"), (std::vector<std::string>{"left", "right"}));
  EXPECT_FLOAT_EQ(audio.Play("steps", 1, "right")->GetLength(), 0.05f);
  EXPECT_FALSE(audio.Play("steps", 1, "middle"));
  EXPECT_FALSE(audio.Play("unknown"));
  const auto bell = audio.Play("bell");
  EXPECT_TRUE(audio.Play("bell"));
  EXPECT_FALSE(audio.Play("bell"));  // it has two voices
  bell->Stop();
  audio.Play("bell")->Pause();  // nobody is left to let it go on
  loop.Step();
  EXPECT_TRUE(audio.Play("bell"));
  EXPECT_THROW(audio.SetParameter("Music_volume", 0), KeyNotFoundError);
  audio.SetParameter("Effects_volume", -40);
  audio.GoToSnapshot("Silence", 1);
  audio.StartPlaylist("night");
  for (int frame = 0; frame < 60; ++frame) loop.Step();
}

TEST_F(AudioTest, APlaylistThatIsStartedTwicePlaysOnceAndKeepsNoTitle) {
  Audio audio(loop);
  const auto first = Assets::load<Sound>("Sounds/bell");
  audio.StartPlaylist("night");
  audio.StartPlaylist("night");
  for (int frame = 0; frame < 4; ++frame) loop.Step();
  EXPECT_EQ(first.use_count(), 2);  // here and by one voice
  for (int frame = 0; frame < 4; ++frame) loop.Step();
  EXPECT_EQ(first.use_count(), 1);
}

TEST_F(AudioTest, APlaylistGoesOnWithoutReadingItsTitleAnew) {
  Audio audio(loop);
  const auto title = Assets::load<Sound>("Sounds/bell");
  const auto holdersAfter = [&](int frames) {
    while (frames-- > 0) loop.Step();
    return title.use_count();
  };
  audio.StartPlaylist("night");
  EXPECT_EQ(holdersAfter(3), 2);
  audio.StartPlaylist("day");
  EXPECT_EQ(holdersAfter(3), 2) << "it is kept ready";
  audio.StartPlaylist("night");
  EXPECT_EQ(holdersAfter(1), 2);
  EXPECT_EQ(holdersAfter(6), 1) << "it was played from where it was left, and is over";
}

TEST_F(AudioTest, DamagedTitlesArePassedOver) {
  Write("Sounds/bell.wav", "no sound at all");
  Audio audio(loop);
  const auto second = Assets::load<Sound>("Sounds/steps/right");
  LogCapture log;
  audio.StartPlaylist("night");
  for (int frame = 0; frame < 3; ++frame) loop.Step();
  EXPECT_EQ(second.use_count(), 2) << "it plays";
  EXPECT_EQ(log.lines.size(), 1u);
}

TEST_F(AudioTest, ASingleTitleGoesRoundAndOthersStartAnewWhenRewound) {
  Audio audio(loop);
  const auto single = Assets::load<Sound>("Sounds/rain");
  audio.StartPlaylist("day");
  for (int frame = 0; frame < 60; ++frame) loop.Step();
  EXPECT_EQ(single.use_count(), 2) << "it was never read anew";
  audio.StartPlaylist("night");
  for (int frame = 0; frame < 9; ++frame) loop.Step();
  audio.StartPlaylist("day");
  audio.RewindPlaylists();
  const auto first = Assets::load<Sound>("Sounds/bell");
  audio.StartPlaylist("night");
  for (int frame = 0; frame < 3; ++frame) loop.Step();
  EXPECT_EQ(first.use_count(), 2) << "it plays";
}

TEST_F(AudioTest, ImportantSoundsTakeTheVoicesOfOthers) {
  Write("Audio.json", R"({
    "voices": 2,
    "buses": { "Steps": { "mixer": "All", "gap": 0.01 }, "Bells": { "mixer": "All", "priority": 1 } },
    "groups": {
      "left": { "bus": "Steps", "variations": ["Sounds/steps/left"] },
      "rain": { "bus": "Steps" },
      "bell": { "bus": "Bells" } } })");
  Audio audio(loop);
  const auto step = audio.Play("left"), rain = audio.Play("rain");
  EXPECT_FALSE(audio.Play("left")) << "it has just begun";
  const auto bell = audio.Play("bell");
  EXPECT_FALSE(step->IsPlaying());
  EXPECT_TRUE(rain->IsPlaying());
  EXPECT_TRUE(audio.Play("bell"));
  EXPECT_TRUE(bell->IsPlaying() && !rain->IsPlaying()) << "the least important one goes";
  EXPECT_FALSE(audio.Play("left"));
  audio.StopMixer("All", 0.05f);
  for (int frame = 0; frame < 5; ++frame) loop.Step();
  EXPECT_FALSE(bell->IsPlaying());
}

TEST_F(AudioTest, SamplesMayBeFractions) {
  std::string bytes = Content::readFile("Sounds/bell.wav").substr(0, 44);  // the header
  for (const auto& [at, value] : {std::pair(20, 3), {32, 4}, {34, 32}}) bytes[size_t(at)] = char(value);
  const std::array<float, 50> samples{0.5f, -1, 3};
  Write("Sounds/bell.wav", bytes.append(reinterpret_cast<const char*>(samples.data()), sizeof samples));
  const auto sound = Assets::load<Sound>("Sounds/bell");
  ASSERT_EQ(sound->samples.size(), samples.size());
  EXPECT_EQ(sound->samples[0], 16384);
  EXPECT_EQ(sound->samples[1], -32767);
  EXPECT_EQ(sound->samples[2], 32767);
}

TEST_F(AudioTest, ABrokenSoundIsToldOnceAndSilent) {
  Write("Sounds/bell.wav", "no sound");
  Audio audio(loop);
  LogCapture log;
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(audio.Play("bell"));
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text.substr(0, 16), "Sounds/bell.wav:");
}

}  // namespace
}  // namespace Engine
