#include "engine/audio/Sound.h"

#include <cstring>

#include <sndfile.h>

namespace Engine {
namespace {

// Decoders take files that were cut off and play what is left; whoever made the file wants to know.
bool isWhole(std::string_view bytes) {
  if (bytes.starts_with("RIFF") && bytes.size() >= 8) {
    uint32_t length = 0;
    std::memcpy(&length, bytes.data() + 4, sizeof length);
    return length + 8 <= bytes.size();
  }
  if (bytes.starts_with("OggS")) {
    constexpr size_t flags = 5;
    constexpr char lastPage = 4;
    const size_t page = bytes.rfind("OggS");
    return page + flags < bytes.size() && (bytes[page + flags] & lastPage);
  }
  return true;
}

struct Memory {
  std::string_view bytes;
  sf_count_t at = 0;
};

SF_VIRTUAL_IO memoryReader() {
  SF_VIRTUAL_IO io{};
  io.get_filelen = [](void* data) { return static_cast<sf_count_t>(static_cast<Memory*>(data)->bytes.size()); };
  io.seek = [](sf_count_t offset, int whence, void* data) {
    auto& memory = *static_cast<Memory*>(data);
    const auto size = static_cast<sf_count_t>(memory.bytes.size());
    const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? memory.at : size;
    return memory.at = std::clamp<sf_count_t>(from + offset, 0, size);
  };
  io.read = [](void* to, sf_count_t count, void* data) {
    auto& memory = *static_cast<Memory*>(data);
    count = std::min(count, static_cast<sf_count_t>(memory.bytes.size()) - memory.at);
    std::memcpy(to, memory.bytes.data() + memory.at, static_cast<size_t>(count));
    memory.at += count;
    return count;
  };
  io.write = [](const void*, sf_count_t, void*) -> sf_count_t { return 0; };
  io.tell = [](void* data) { return static_cast<Memory*>(data)->at; };
  return io;
}

// Whole numbers come as they are. Of fractions, which go from -1 to 1, the decoder would leave nothing but silence.
sf_count_t readSamples(SNDFILE& sound, const SF_INFO& info, std::vector<int16_t>& samples) {
  const int form = info.format & SF_FORMAT_SUBMASK;
  if (form != SF_FORMAT_FLOAT && form != SF_FORMAT_DOUBLE) return sf_readf_short(&sound, samples.data(), info.frames);
  std::vector<float> fractions(samples.size());
  const sf_count_t frames = sf_readf_float(&sound, fractions.data(), info.frames);
  std::ranges::transform(fractions, samples.begin(), [](float sample) {
    return static_cast<int16_t>(std::nearbyint(std::min(std::max(-1.f, sample), 1.f) * INT16_MAX));
  });
  return frames;
}

}  // namespace

std::shared_ptr<Sound> Sound::Read(const AssetFile& file) {
  const std::string bytes = file.GetBytes();
  Memory memory{bytes};
  SF_VIRTUAL_IO io = memoryReader();
  SF_INFO info{};
  const std::unique_ptr<SNDFILE, decltype(&sf_close)> sound(sf_open_virtual(&io, SFM_READ, &info, &memory), sf_close);
  if (!sound) file.Fail(sf_strerror(nullptr));
  if (!isWhole(bytes)) file.Fail("the sound is cut off");
  if (info.channels < 1 || info.channels > 2) file.Fail("a sound has one or two channels");
  constexpr sf_count_t longest = 3600;
  if (info.samplerate <= 0 || info.frames / info.samplerate > longest) file.Fail("a sound lasts an hour at most");
  auto read = std::make_shared<Sound>();
  read->channels = info.channels;
  read->rate = info.samplerate;
  read->samples.resize(static_cast<size_t>(info.frames * info.channels));
  const sf_count_t frames = readSamples(*sound, info, read->samples);
  if (frames <= 0) file.Fail("the sound is empty");
  if (frames < info.frames) file.Fail("the sound is cut off");
  return read;
}

}  // namespace Engine
