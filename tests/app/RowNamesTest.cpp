#include <gtest/gtest.h>

#include <set>

#include "core/EnumExtensions.h"
#include "database/Database.h"
#include "database/Kinds.h"
#include "engine/audio/Audio.h"
#include "engine/draw/Sprite.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Template.h"

namespace Engine {
namespace {

namespace EnumExtensions = Core::EnumExtensions;

// Whatever rows name in other files: pictures, sounds and maps. A misspelled name would show as a thing that cannot be
// seen or heard, long after start-up.
class Names {
 public:
  void Check() {
    Database::Unit::ForEachEntity([this](const Database::Unit& row) {
      const std::string unitClass = Core::ToString(row.unitClass().Get());
      const std::string folder = has(row.type(), Global::UnitType::Player) ? "Creatures/" : "Transitions/";
      const bool isLikeClass = row.name() == unitClass || !Assets::tryLoad<SpriteSheet>(folder + row.name());
      ExpectClips(row, "unitClass", folder + (isLikeClass ? unitClass : row.name()),
                  {"idle", "run", "attack", "recovery", "cast", "cast-recovery", "death"});
      Expect<Sprite>(row, "name",
                     "Icons/Avatars/" + (isLikeClass ? EnumExtensions::GetAvatarName(row.unitClass()) : row.name()));
      for (const Database::sounds* sound : row.sounds().value_or(std::vector<Database::sounds*>()))
        ExpectSound(row, "sounds", sound->groupName());
    });
    Database::Projectile::ForEachEntity([this](const Database::Projectile& row) {
      const std::string address = "Projectiles/" + row.address().value_or("");
      ExpectClips(row, "address", address, {Assets::tryLoad<SpriteClip>(address + "/channel") ? "start" : "move"});
      ExpectSound(row, "name", "hit-" + row.name());
    });
    Database::Drop::ForEachEntity([this](const Database::Drop& row) {
      ExpectClips(row, "address", "Pickups/" + row.address().value_or(""), {"idle"});
      ExpectSound(row, "name", "drop-" + row.name());
    });
    Database::Effect::ForEachEntity([this](const Database::Effect& row) {
      const std::string address = row.address().value_or("");
      if (row.simple() && !row.loop()) {
        ExpectClips(row, "address", "Effects/Simple", {address});
      } else {
        ExpectClips(row, "address", "Effects/" + address, {row.loop() ? "loop" : "run"});
      }
    });
    Database::Skill::ForEachEntity([this](Database::Skill& row) {
      if (row.icon()) Expect<Sprite>(row, "icon", "Icons/Skills/" + *row.icon());
      ExpectSound(row, "sound", row.sound());
      const bool isTrigger = row.mechanic().Get() == Database::Mechanic::EffectTrigger;
      const auto* effect = isTrigger ? Database::Effect::GetEntity(row.GetString("effect")) : row.effect();
      const bool isSummon = row.mechanic().Get() == Database::Mechanic::Summon;  // it hurts nobody
      if (effect && !isSummon &&
          (has(row.tags().Get(), Global::SkillType::Aoe) || row.mechanic().Get() == Database::Mechanic::Splash))
        ExpectSize(row, *effect, row.GetFloat("radius"));
    });
    Database::Upgrade::ForEachEntity([this](const Database::Upgrade& row) {
      Expect<Sprite>(row, "icon", "Icons/Skills/" + row.icon().value_or(""));
    });
    Database::SkillUnlock::ForEachEntity([this](Database::SkillUnlock& row) {
      if (const Database::Skill* secret = row.PlatformSkill())
        Expect<Sprite>(*secret, "icon", "Icons/SecretSkills/" + secret->icon().value_or(""));
    });
    Database::Level::ForEachEntity([this](const Database::Level& row) {
      const std::string address = "Maps/" + row.map().value_or("");
      Expect<Template>(row, "map", address);
      const auto map = Assets::tryLoad<Template>(address);
      const std::string start = fmt::format("Grid/misc/{} (TRS)", row.origin().value_or(""));
      if (map && !map->GetOriginal().Find(start)) Add(row, "origin", fmt::format("{} has no {}", address, start));
    });
    for (const auto& [name, tag] : enumMembers<Global::SkillType>) {
      const std::string icon(EnumExtensions::GetTagIconName(tag));
      if (!Assets::tryLoad<Sprite>("Icons/Tags/" + icon)) _mistakes.insert("Icons/Tags.json: there is no " + icon);
    }
  }
  const std::set<std::string>& GetMistakes() const { return _mistakes; }

 private:
  // How far the pictures of an effect reach that is drawn in several sizes.
  static std::vector<float> GetSizes(const Database::Effect& effect) {
    std::vector<float> sizes;
    const std::string address = fmt::format("Effects/{}/run-", effect.address().value_or(""));
    while (const auto clip = Assets::tryLoad<SpriteClip>(address + std::to_string(sizes.size()))) {
      float widest = 0;
      for (const Sprite* sprite : clip->frames) widest = std::max(widest, sprite->GetExtents().x);
      sizes.push_back(widest);
    }
    return sizes;
  }
  // Players trust that a blast hurts as far as they see it.
  void ExpectSize(const Database::Row& row, const Database::Effect& effect, float radius) {
    const auto fits = [radius](float size) { return std::abs(size - radius) <= 0.12f * radius; };
    if (const auto sizes = GetSizes(effect); std::ranges::none_of(sizes, fits))
      Add(row, "radius",
          fmt::format("effects.py draws no \"{}\" of {}, but {}", effect.name(), radius, fmt::join(sizes, ", ")));
  }
  void Add(const Database::Row& row, const char* field, std::string what) {
    _mistakes.insert(TableMistake{row.GetTable().GetName() + ".json", row.name(), field, std::move(what)}.ToText());
  }
  template <class T>
  void Expect(const Database::Row& row, const char* field, const std::string& address) {
    if (!Assets::tryLoad<T>(address)) Add(row, field, "there is no " + address);
  }
  void ExpectClips(const Database::Row& row, const char* field, const std::string& sheet,
                   std::initializer_list<std::string> clips) {
    for (const std::string& clip : clips)
      if (!Assets::tryLoad<SpriteClip>(fmt::format("{}/{}-0", sheet, clip)))  // the first of several
        Expect<SpriteClip>(row, field, sheet + "/" + clip);
  }
  void ExpectSound(const Database::Row& row, const char* field, const Database::Text& group) {
    if (group && !_audio.HasGroup(*group)) Add(row, field, fmt::format("Audio.json has no group \"{}\"", *group));
  }

  Loop _loop{Loop::Pace::Driven};
  Audio _audio{_loop};
  std::set<std::string> _mistakes;  // those of a skill's levels are often the same
};

TEST(Content, RowsFindWhatTheyName) {
  Database::Load("content/Database");
  Database::InitUnmanagedParameters();
  Names names;
  names.Check();
  for (const std::string& mistake : names.GetMistakes()) {
    fmt::print("{}\n", mistake);
    ADD_FAILURE();
  }
}

}  // namespace
}  // namespace Engine
