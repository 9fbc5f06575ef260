#include "engine/draw/Sprite.h"

#include "engine/scene/ContentJson.h"

namespace Engine {
namespace {

struct WrittenSprite {
  std::array<int, 4> rectangle{};
  std::optional<glm::vec2> pivot;
  glm::vec4 border;
};

struct WrittenClip {
  std::vector<std::string> frames;
  float framesPerSecond = 10;
  bool loop = false;
  std::map<std::string, float> events;
};

void addSprite(SpriteSheet& sheet, const std::shared_ptr<const Texture>& texture, const ContentValue& value,
               const WrittenSprite& written) {
  const auto [x, y, width, height] = written.rectangle;
  if (x < 0 || y < 0 || width <= 0 || height <= 0 || x > texture->GetWidth() - width ||
      y > texture->GetHeight() - height) {
    value.Fail(fmt::format("the rectangle must lie within {} x {} pixels", texture->GetWidth(), texture->GetHeight()));
  }
  Sprite& sprite = sheet.sprites.emplace_back();
  sprite.texture = texture;
  sprite.corner = {x, y};
  sprite.size = {width, height};
  const glm::vec2 pivot = written.pivot.value_or(sprite.GetExtents());
  sprite.pivot = {pivot.x, static_cast<float>(height) - pivot.y};
  sprite.border = written.border;
}

void addClip(SpriteSheet& sheet, const ContentValue& value, const WrittenClip& written) {
  SpriteClip& clip = sheet.clips.emplace_back();
  if (written.frames.empty()) value.Fail("a clip needs a frame");
  if (!(written.framesPerSecond > 0 && std::isfinite(written.framesPerSecond)))
    value.Fail("framesPerSecond must be above 0");
  for (const std::string& name : written.frames) {
    const auto frame = std::ranges::find(sheet.sprites, name, &Sprite::name);
    if (frame == sheet.sprites.end()) value.Fail(fmt::format("there is no sprite \"{}\"", name));
    clip.frames.push_back(&*frame);
  }
  clip.framesPerSecond = written.framesPerSecond;
  clip.loop = written.loop;
  for (const auto& [name, time] : written.events) clip.events.push_back({name, time});
  std::ranges::stable_sort(clip.events, {}, &SpriteClip::Event::time);
}

}  // namespace

const Sprite* SpriteClip::At(float seconds) const {
  const float frame = seconds * framesPerSecond + 1e-3f;
  const auto count = static_cast<float>(frames.size());
  const float shown = loop ? std::fmod(frame, count) : std::min(frame, count - 1);
  return frames[shown > 0 ? static_cast<size_t>(shown) : 0];  // also for times that are no numbers
}

std::shared_ptr<SpriteSheet> SpriteSheet::Read(const AssetFile& file) {
  const auto sheet = std::make_shared<SpriteSheet>();
  const auto texture = Assets::load<Texture>(file.address);
  const AssetFile list{file.address, std::filesystem::path(file.path).replace_extension(".json")};
  const auto name = [&](Asset& part, std::string_view called) {
    part.name = called;
    part.address = fmt::format("{}/{}", file.address, called);
  };
  if (!std::filesystem::exists(list.path)) {
    Sprite& whole = sheet->sprites.emplace_back();
    whole.name = file.path.stem().string();
    whole.address = file.address;
    whole.texture = texture;
    whole.size = {texture->GetWidth(), texture->GetHeight()};
    whole.pivot = whole.GetExtents();
    return sheet;
  }
  const Json json = readJson(list);
  const PlainSource source(list.GetName());
  const ContentValue root(&json, source);
  root.RequireKeysOf({"sprites", "clips"});
  if (const auto sprites = root.Find("sprites")) {
    for (size_t i = 0; i < sprites->Count(); ++i) {
      const ContentValue value = (*sprites)[i];
      addSprite(*sheet, texture, value, readAs<WrittenSprite>(value));
      name(sheet->sprites.back(), sprites->KeyAt(i));
    }
  }
  if (const auto clips = root.Find("clips")) {
    for (size_t i = 0; i < clips->Count(); ++i) {
      const ContentValue value = (*clips)[i];
      addClip(*sheet, value, readAs<WrittenClip>(value));
      name(sheet->clips.back(), clips->KeyAt(i));
    }
  }
  return sheet;
}

}  // namespace Engine
