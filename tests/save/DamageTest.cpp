// Damaged and hostile files end in an error or in a value; never in a crash, a hang or a huge allocation. The same runs
// for a minute with `ctest -C Slow`.

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <chrono>
#include <random>

#include "data/Catalogue.h"
#include "engine/Log.h"
#include "save/WorldFormatter.h"

namespace Save {
namespace {

using namespace Data;
using namespace Data::Components;

// Runs a reader over damaged copies of a good file. Memory is capped for the length of a test, so
// a size read from damaged bytes cannot lead to a huge allocation unnoticed: it fails with an
// exception that Try does not catch.
class Damage : public testing::Test {
 protected:
  Damage() {
    getrlimit(RLIMIT_AS, &_limit);
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
    // 4 GiB of address space. Only the soft limit is lowered, so the destructor can raise it
    // again. Sanitizers reserve far more than this for themselves, hence the condition around it.
    const rlimit little{rlim_t{4} << 30, _limit.rlim_max};
    setrlimit(RLIMIT_AS, &little);
#endif
  }
  ~Damage() override { setrlimit(RLIMIT_AS, &_limit); }

  // Engine::Error is the one accepted way to fail. Any other exception leaves this function and
  // fails the test.
  template <class Read>
  void Try(const std::vector<uint8_t>& bytes, Read&& read) {
    try {
      read(bytes);
    } catch (const Engine::Error&) {
    }
  }

  // Cuts, every byte changed, and then whatever chance brings.
  template <class Read>
  void Run(const std::vector<uint8_t>& whole, Read&& read) {
    // Every length short of the whole, from zero on. For 100 bytes this makes 100 reads, and the
    // loop below adds 5 for each byte, 500 more.
    for (size_t length = 0; length < whole.size(); ++length) Try({whole.begin(), whole.begin() + length}, read);
    for (size_t i = 0; i < whole.size(); ++i) {
      for (const int value : {whole[i] ^ 1, whole[i] ^ 0x80, 0xc0, 0xdd, 0xdf}) {
        auto damaged = whole;
        damaged[i] = static_cast<uint8_t>(value);
        Try(damaged, read);
      }
    }
    // Without the variable the time is 0 and the random part is skipped. The seed is fixed, so the
    // damage comes in the same order each time; only how far it gets depends on the clock.
    const char* const seconds = std::getenv("QUIB_DAMAGE_SECONDS");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 0);
    for (std::mt19937 random(1); std::chrono::steady_clock::now() < end;) {
      auto damaged = whole;
      for (size_t left = 1 + random() % 8; left > 0; --left) {
        // The remainder needs a file that is not empty.
        const size_t place = random() % damaged.size(), from = random() % whole.size();
        if (random() % 3 == 0) {  // some other part of the file in place of this one
          std::copy_n(whole.begin() + from,
                      std::min<size_t>({random() % 40, whole.size() - from, damaged.size() - place}),
                      damaged.begin() + place);
        } else {
          damaged[place] = static_cast<uint8_t>(random());
        }
      }
      Try(damaged, read);
    }
  }

 private:
  Engine::LogCapture _log;
  rlimit _limit{};
};

TEST_F(Damage, OfAWorld) {
  Norvec::World world;
  world.Set(RND{});
  world.Set(Components::Shopping::Shop{.name = "one", .stock = {{1, 2}}});
  const Entity unit = world.CreateEntity(), other = world.CreateEntity();
  unit.Set(Health{10.f});
  // The modifier, the shared health and the targets below make the two entities refer to each
  // other, so damage can hit references as well as plain values.
  modify<&Health::max>(unit, ModifierType::Additive, 3, other);
  other.SetSameAs<Health>(unit);
  other.Set(AffectedTargets::Get());
  other.Get<AffectedTargets>().set.Add(unit);
  other.Set<IDamageBridge>(std::make_shared<HealBridge>(nullptr));
  other.Set(RuleSet{.timingRules = {std::make_shared<IntervalRule>(1.f, 2.f)}});
  other.Set(ClonePayloads{.damage = unit, .clonees = {unit}});
  Shared::Shared<Entity, float>::Set(other, unit, 1);
  ValueWriter writer;
  writeWorld(writer, world);
  Run(writer.bytes, [](const auto& bytes) { readWorld(bytes); });
}

TEST_F(Damage, OfAProfile) {
  Profile profile;
  profile.killCountsByClass[UnitClass::Universal] = 3;
  profile.decks.push_back({"mine", {{1, 2}}, 1});
  profile.unlockedSkillsByReward[{3, 4}].Add({1, 2});
  profile.version = Core::Version::FromText("1.0.0");
  Run(pack(profile), [](const auto& bytes) { unpack<Profile>(bytes); });
}

TEST_F(Damage, OfSettings) {
  // Settings are stored as text, so damage has to get through fromJson before unpack sees it.
  const std::string json = toJson(pack(Settings{.PlatformLanguage = "german"}));
  Run({json.begin(), json.end()}, [](const auto& bytes) {
    unpack<Settings>(fromJson({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
  });
}

}  // namespace
}  // namespace Save
