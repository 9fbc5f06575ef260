#include <gtest/gtest.h>

#include "engine/Enum.h"
#include "engine/Errors.h"
#include "engine/Event.h"
#include "engine/Log.h"

namespace Engine {
namespace {

ENUM(Shadow, None, Small = 4, Middle, Every = -1, Far = 0x10, Last)

TEST(Enum, KnowsNamesAndValues) {
  static_assert(enumMembers<Shadow>.size() == 6);
  EXPECT_EQ(enumName(Shadow::Middle), "Middle");
  EXPECT_EQ(enumName(Shadow{99}), "");
  EXPECT_EQ(enumFromName<Shadow>("Every"), Shadow::Every);
  EXPECT_EQ(enumFromName<Shadow>("Last"), Shadow{17});
  EXPECT_EQ(enumFromName<Shadow>("small"), std::nullopt);
}

TEST(Event, CallsThoseWhoWereThereLessThoseRemovedMeanwhile) {
  Event<int> event;
  std::string heard;
  Subscription second, late;
  const Subscription first = event.Subscribe([&](int) {
    heard += 'a';
    second.Dispose();
    late = event.Subscribe([&](int) { heard += 'c'; });
  });
  second = event.Subscribe([&](int) { heard += 'b'; });
  event(1);
  EXPECT_EQ(heard, "a");
}

TEST(Event, TellsTheOthersWhenOneFails) {
  Event<> event;
  int heard = 0;
  const Subscription failing = event.Subscribe([] { throw Error("no"); });
  const Subscription other = event.Subscribe([&] { ++heard; });
  EXPECT_THROW(event(), Error);
  EXPECT_EQ(heard, 1);
}

TEST(Event, SubscriptionOutlivesItsEvent) {
  auto event = std::make_unique<Event<>>();
  Subscription subscription = event->Subscribe([] {});
  event.reset();
  subscription.Dispose();
}

TEST(Log, CaptureStandsInForTheHandler) {
  LogCapture capture;
  Log::error("no such key: {}", "x");
  ASSERT_EQ(capture.lines.size(), 1u);
  EXPECT_EQ(capture.lines[0].text, "no such key: x");
}

}  // namespace
}  // namespace Engine
