/*
 * Fixes the binary form of saved values byte by byte, in the MessagePack encoding, so that records
 * on disk stay readable. Values are packed and compared with hex text, then read back and packed
 * again; other tests feed in hand-written bytes that differ from what pack gives, or that must be
 * refused. References to entities need a reader that knows the saved entities, and chains of
 * modifiers also need the world. The last test turns the same packed bytes into JSON and back.
 */
#include "save/Formatter.h"

#include <gtest/gtest.h>
#include <openssl/sha.h>

#include "assets/Passives.h"
#include "core/Guid.h"
#include "data/Catalogue.h"
#include "data/ModifierManager.h"
#include "engine/Log.h"

namespace Save {
namespace {

using namespace Data;
using namespace Data::Components;

std::string hex(std::span<const uint8_t> bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += fmt::format("{:02X}", byte);
  return text;
}

// Blanks may stand between bytes but not inside one, as digits are taken in pairs.
std::vector<uint8_t> bytes(std::string_view hexText) {
  std::vector<uint8_t> result;
  for (size_t i = 0; i < hexText.size(); i += 2)
    if (hexText[i] == ' ') {
      // Together with the loop's step of two this moves on by one, past the blank: in "82 A3" the
      // blank at 2 sets i to 1, and the next pair starts at 3.
      --i;
    } else {
      result.push_back(static_cast<uint8_t>(std::stoi(std::string(hexText.substr(i, 2)), nullptr, 16)));
    }
  return result;
}

// Checks both directions at once: the value must pack to the expected text, and what is read from
// those bytes must pack to the same text again. T needs no comparison of its own for this.
template <class T>
void expectForm(const T& value, std::string expected) {
  std::erase(expected, ' ');
  const auto packed = pack(value);
  EXPECT_EQ(hex(packed), expected) << Engine::typeName<T>;
  // Pairs each entity with itself, so references come back unchanged. Values passed in here may
  // refer to the entities 7, 8 and 9.
  const SavedEntities entities{{{1, 1, 8}, {1, 1, 8}}, {{1, 1, 9}, {1, 1, 9}}, {{1, 1, 7}, {1, 1, 7}}};
  ValueReader reader(packed);
  reader.entities = &entities;
  EXPECT_EQ(hex(pack(read<T>(reader))), expected) << Engine::typeName<T>;
  // A reader that stops early would garble whatever follows the value in a real record.
  EXPECT_TRUE(reader.IsAtEnd());
}

template <class T>
T readHex(std::string_view text) {
  return unpack<T>(bytes(text));
}

TEST(Formatter, WritesWhatOldSavesHold) {
  expectForm(Health{50.f}, "82 A36D6178 91CA42480000 A763757272656E74 91CA42480000");
  expectForm(AutoAim{}, "94 91C2 09 91CA00000000 91CA00000000");
  expectForm(Num(2.5f), "91CA40200000");
  // A single member still gets an array round it: 91 opens an array of one and 07 is the number.
  expectForm(NumInt(7), "9107");
  expectForm(NumBool(true), "91C3");
  // Integers take the shortest form that holds them: -1 is the single byte FF, 200 needs CC and
  // one byte, 256 needs CD and two.
  expectForm(SortingOrder{-1}, "91FF");
  expectForm(SortingOrder{200}, "91CCC8");
  expectForm(NativeTriggerProvider{256}, "91CD0100");
  expectForm(DamageType::Heal, "10");
  expectForm(UnitClass::Universal, "CE0001869F");
  expectForm(Disabled{}, "90");
  expectForm(LevelInfo{}, "82 A96C6576656C4E616D65 C0 B0706C61796572506172616D734E616D65 C0");
  expectForm(SoundClip{"abc", "", true, SoundClipInterruptMode::FadeOut}, "94 A3616263 C0 C3 02");
  expectForm(SimpleAnimation{.key = 2, .time = 0.25f},
             "84 A36B6579 02 A474696D65 CA3E800000 AE6E6578744576656E74496E646578 00 A57370656564 CA3F800000");
  expectForm(Position::Of({3, 4}, 0.5f), "82 A576616C7565 92 CA40400000 CA40800000 A6686569676874 CA3F000000");
  expectForm(DamageAccumulator{}, "81 AB616363756D756C61746564 90");
  expectForm(DamageAccumulator{{{DamageType::Physical, 2.5f}}}, "81 AB616363756D756C61746564 91 92 04 CA40200000");
  expectForm(WaitingInteraction{AbortBehaviour::Dispose}, "81 A76F6E41626F7274 01");
  expectForm(RuleSetState{1.5f, 2, 0}, "93 CA3FC00000 02 00");
  // Markable and ProtectedMarkable add nothing to their value, while Limit below puts it in an
  // array of one.
  expectForm(Markable<float, Lifetime>{1.5f}, "CA3FC00000");
  expectForm(ProtectedMarkable<int32_t, Dying>{5}, "05");
  expectForm(Limit<int32_t>{5}, "9105");
  expectForm(TriggeredBy<SkillType>{}, "00");
  expectForm(ModifierRemover<Health>{1, {1, 1, 8}, {1, 1, 9}}, "93 01 93080101 93090101");
  expectForm(ClonePayloads{{1, 1, 7}, 2, 2, {{1, 1, 8}, {1, 1, 9}}}, "93070101 91CA40000000 92 93080101 93090101");
  // Having no list, C0, and having an empty one, 90, are told apart.
  expectForm(AffectedTargets{}, "91C0");
  expectForm(AffectedTargets::Get(), "9190");
  expectForm(Interactions::Marker<int>{}, "C0");
  const Core::Guid guid = Core::Guid::Of("a2a4893b-CCA7-4759-0000-00000000000F");
  // The text may mix upper and lower case. The second half is just 0F and therefore shrinks to one
  // byte.
  expectForm(guid, "92 CFA2A4893BCCA74759 0F");
  expectForm(Shared::Shared<Core::Guid, float>{{{guid, 1.5f}}}, "81 92 CFA2A4893BCCA74759 0F CA3FC00000");
  // Entries are written in the order given: 4 stays before 2.
  expectForm(Shared::Shared<int, float>{{{4, 1.5f}, {2, 1.f}}}, "82 04 CA3FC00000 02 CA3F800000");
  expectForm(SimpleAnimationLayers{{{"a", {1, 1, 8}}}}, "91 81 A161 93080101");

  using Bridge = std::shared_ptr<IDamageBridge>;
  const Bridge plain = std::make_shared<DamageBridge>();
  // A value behind an interface is a pair of a number for its type and its members. The number is
  // written in four bytes after D2 even where one would do, and a missing inner bridge is C0
  // instead of a pair.
  expectForm(Bridge(std::make_shared<HealBridge>(plain)), "92 D200000001 91 92 D200000000 90");
  expectForm(Bridge(std::make_shared<HealBridge>(nullptr)), "92 D200000001 91 C0");
  expectForm(std::shared_ptr<ITimingRule>(std::make_shared<ExactTimeRule>(1.f)), "92 D200000001 91 CA3F800000");
  expectForm(std::shared_ptr<ILocatorRule>(std::make_shared<WallRule>(1.f, true, 2, false)),
             "92 D200000002 84 A844697374616E6365 CA3F800000 AA4973566572746963616C C3 A74D6178526F7773 02 "
             "AA55736554616E67656E74 C2");
}

// Size and hash cover the whole default profile, so a changed default, member name or order shows
// up here even if no other test looks at that member.
TEST(Formatter, WritesAFreshProfileAsEver) {
  const auto packed = pack(Profile{.version = Core::Version::FromText("1.0.0"), .alwaysTrue = true});
  std::array<uint8_t, SHA256_DIGEST_LENGTH> sum{};
  SHA256(packed.data(), packed.size(), sum.data());
  EXPECT_EQ(packed.size(), 428u);
  EXPECT_EQ(hex(sum), "D5E6D438E198A6F248E089908CB35C3B4A95B737C98B5DB41091E3439EC2B406");
}

TEST(Formatter, ReadsWhatOtherVersionsWrote) {
  // Other order, unknown names, missing members, other widths.
  EXPECT_EQ(readHex<TagCondition>("82 A5636F756E74 02 A86D696E4C6576656C 03").minLevel, 3);
  // The unknown name comes first and has a nested value, which must be skipped as a whole for the
  // count behind it to be found. The count itself takes two bytes, CC02, where one would do.
  EXPECT_EQ(readHex<TagCondition>("82 A1FF 92 81 A161 C0 C3 A5636F756E74 CC02").count, 2);
  // Haste ignores the surplus second element; the arrays further down are too short, and their
  // members keep the defaults.
  EXPECT_EQ(readHex<Haste>("92 02 90").value, 2);
  EXPECT_FALSE(readHex<DuplicateProjectilesBonus>("80").equidistant);
  EXPECT_FALSE(readHex<Interactor>("90").abortOnDispose);
  EXPECT_EQ(readHex<Radius>("90").value, 0.f);
  EXPECT_EQ(readHex<SimpleAnimation>("80").speed, 1.f);
  EXPECT_EQ(readHex<Profile>("80").currentQuib, "3");
  EXPECT_TRUE(readHex<Profile>("81 AD756E6C6F636B6564536B696C6C73 C0").unlockedSkills.IsEmpty());
  // No rule has the number 07. Alone it is read as null, in a list it is left out: of the two
  // elements below, one remains. The type numbers are accepted in one byte here.
  EXPECT_EQ(readHex<std::shared_ptr<ILocatorRule>>("92 07 91 C0"), nullptr);
  EXPECT_EQ(readHex<std::vector<std::shared_ptr<ITimingRule>>>("92 92 07 91 C0 92 01 91 CA3F800000").size(), 1u);
  EXPECT_TRUE(readHex<std::shared_ptr<ITimingRule>>("92 01 91 CA3F800000"));
  EXPECT_EQ(pack(readHex<Disabled>("93 01 02 03")).size(), 1u);
}

TEST(Formatter, RefusesWhatCannotBe) {
  // Gives the message of the error, so that texts can be compared. Other kinds of exception pass
  // through and fail the test.
  const auto errorOf = [](auto&& action) -> std::string {
    try {
      action();
    } catch (const Engine::Error& error) {
      return error.what();
    }
    return "no error";
  };
  EXPECT_EQ(errorOf([] { readHex<Health>("C0"); }), "typecode is null, struct not supported");
  EXPECT_EQ(errorOf([] { readHex<Disabled>("C0"); }), "typecode is null, struct not supported");
  // Unlike Haste, this type insists on its exact number of elements.
  EXPECT_EQ(errorOf([] { readHex<glm::vec2>("93 01 02 03"); }), "Struct length mismatch.");
  EXPECT_EQ(errorOf([] { readHex<ModifierRemover<Health>>("92 01 93000000"); }), "Struct length mismatch.");
  EXPECT_EQ(errorOf([] { readHex<std::shared_ptr<ITimingRule>>("93 01 C0 C0"); }),
            "Invalid Union data was detected. Type:global::Data.Components.Spawning.Rules.Contracts.ITimingRule");
  // Reading applies the rule's own condition, which equal times break as well.
  EXPECT_EQ(errorOf([] { readHex<std::shared_ptr<ITimingRule>>("92 02 92 05 05"); }),
            "Start time has to be less than finish time.");
  // DDFFFFFFFF announces more than four billion elements and then ends. That has to be an error,
  // not an attempt to make room for them.
  for (const char* damaged : {"", "91", "DDFFFFFFFF", "9F00", "C1", "82A36D6178", "DFFFFFFFFF00"})
    EXPECT_NE(errorOf([&] { readHex<Health>(damaged); }), "no error") << damaged;
  // Nested far beyond reason, once in something that is skipped and once in something that is read.
  EXPECT_NE(errorOf([] { readHex<Disabled>(std::string(200'000, '9')); }), "no error");
  std::string bridges;
  // Each piece opens a HealBridge whose one member is the next bridge, 10,000 deep, with C0 as the
  // innermost. Following them without a limit could exhaust the stack, which no handler would
  // catch.
  for (int i = 0; i < 10'000; ++i) bridges += "920191";
  EXPECT_NE(errorOf([&] { readHex<std::shared_ptr<IDamageBridge>>(bridges + "C0"); }), "no error");
}

TEST(Formatter, GoesOnWithSavedIdsAndSequences) {
  const int id = Interaction::Next().id;
  // Reading an id above the counter moves the counter there: after id + 100 the next one is id +
  // 101, so new interactions can't share an id with saved ones. The eight digits fill the four
  // bytes that CE requires.
  readHex<Interaction>(fmt::format("81 A26964 91 CE{:08X}", id + 100));
  EXPECT_EQ(Interaction::Next().id, id + 101);

  Core::RND source;
  for (int i = 0; i < 70; ++i) source.Next(5);
  // The copy must continue where the source stands after 70 draws. Drawing changes the state, so
  // both make the same calls in the same order below.
  auto restored = unpack<Core::RND>(pack(source));
  EXPECT_EQ(restored.NextDirection(), source.NextDirection());
  EXPECT_EQ(restored.Next(1000), source.Next(1000));
}

TEST(Formatter, KeepsChainsOfModifiers) {
  Norvec::World world;
  Entity unit = world.CreateEntity();
  for (int i = 0; i < 4; ++i) unit = world.CreateEntity();
  // The fifth entity is replaced by a new one, so the expected form has numbers other than zero on
  // both sides of the world's.
  unit.Dispose();
  unit = world.CreateEntity();
  unit.Set(Health{10.f});
  Num& max = unit.Get<Health>().max;
  modify<&Health::max>(unit, ModifierType::Additive, 1, {});
  // The value is saved as its base and the modifiers on it: the 10 from Health comes first and the
  // added 1 comes last, with no sum of 11 anywhere. The empty source appears as three zeros.
  std::string expected = fmt::format(
      "92CA41200000919 8BC446174612E436F6D706F6E656E74732E4865616C74682C2044617461D00000CE00000064D200000000 "
      "9305{}01 93000000 91CA3F800000",
      hex(pack(world.WorldId)));
  std::erase(expected, ' ');
  EXPECT_EQ(hex(pack(max)), expected);

  // Of two resets the later one counts, so 9 is expected after restoring.
  for (const float amount : {4.f, 9.f}) modify<&Health::max>(unit, ModifierType::Reset, amount, unit);
  unit.Set(Velocity{});
  modify<&Velocity::value>(unit, ModifierType::Reset, glm::vec2(1, 2), unit);
  const SavedEntities entities{{unit, unit}};
  const auto restore = [&]<class T>(const T& value) {
    const auto packed = pack(value);
    // The chain names the unit that its modifiers came from, so this reader gets the world and the
    // saved entities, which unpack isn't given.
    ValueReader reader(packed);
    reader.world = &world;
    reader.entities = &entities;
    return read<T>(reader);
  };
  EXPECT_EQ(restore(max), 9.f);
  // An equal number isn't enough: the restored value must have the same chain, or later changes to
  // it would differ.
  EXPECT_EQ(hex(pack(restore(max))), hex(pack(max)));
  EXPECT_EQ(restore(unit.Get<Velocity>().value).Get(), glm::vec2(1, 2));
}

TEST(Json, RendersValuesAndReadsThemBack) {
  const Settings settings{.version = Core::Version::FromText("1.0.0"), .alwaysTrue = true};
  const std::string json = toJson(pack(settings));
  EXPECT_EQ(json,
            R"({"FullScreen":true,"MusicVolume":0.2,"Language":"en-US","SFXVolume":0.2,"WindowSize":[1280,720],)"
            R"("Stretch":true,"VSync":true,"MaxFPS":0,"Tutorial":true,"PlatformLanguage":null,"AutoAimSwitch":true,)"
            R"("XPCounter":false,"InvertY":false,"InvertX":false,"FixedCamera":false,"EnableCorpses":false,)"
            R"("CameraShake":true,"version":"1.0.0","alwaysTrue":true})");
  // The three bytes in front are the UTF-8 byte order mark, which has to be accepted. Comparing
  // packed bytes also shows that a number printed as 0.2 comes back as exactly the same float.
  EXPECT_EQ(pack(unpack<Settings>(fromJson("\xEF\xBB\xBF" + json))), pack(settings));
  EXPECT_THROW(fromJson("{\"a\":"), Engine::Error);
  // The brackets match, so the depth alone must cause the error.
  EXPECT_THROW(fromJson(std::string(5000, '[') + std::string(5000, ']')), Engine::Error);
}

}  // namespace
}  // namespace Save
