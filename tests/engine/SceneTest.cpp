#include <gmock/gmock.h>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/device/Controls.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Tween.h"
#include "engine/scene/BoundEvent.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

using testing::HasSubstr;

std::string told;  // what the hooks of the test's components have written down

struct IGreeter {
  virtual ~IGreeter() = default;
  virtual std::string Greet() = 0;
};

class Teller : public Component, public IGreeter {
 public:
  std::string word = "x";
  Ref<SceneObject> friendObject;
  Ref<Teller> friendTeller;
  std::vector<Ref<IGreeter>> greeters;
  BoundEvent<bool> toggled;

  std::string Greet() override { return word; }
  void Show(bool shown) { Tell(shown ? "shown" : "hidden"); }

  void Awake() override { Tell("awake"); }
  void OnEnable() override { Tell("on"); }
  void Start() override { Tell("start"); }
  void OnDisable() override { Tell("off"); }
  void OnDestroy() override { Tell(GetObject().GetParent() ? "end below " + GetObject().GetParent()->name : "end"); }

 private:
  void Tell(const std::string& what) { told += GetObject().name + ":" + what + " "; }

  EDITOR(Teller, Component, word, friendObject, friendTeller, greeters, toggled)
  BINDABLE(Teller, Component, Show)
};

class Ticker : public Component {
 public:
  int fixed = 0, frames = 0, late = 0;
  std::function<void()> then;
  EDITOR(Ticker, Component, frames)

 private:
  void FixedUpdate() override { ++fixed; }
  void Update() override {
    ++frames;
    if (then) then();
  }
  void LateUpdate() override { ++late; }
};

// Lets everything call it that can call a component later.
class Busy : public Component {
 public:
  static inline Event<> noticed;

  void Awake() override {
    Routine::CallEvery(this, 0, [this] { Hear("routine"); });
    Tween::Value<float>(this, 0, 1, 10, [this](float) { Hear("tween"); });
    Work();
    Keep(noticed.Subscribe([this] { Hear("notice"); }));
    Keep(Controls::Get().Pressed(Controls::Get().FindAction("Interact")).Subscribe([this] { Hear("key"); }));
  }

 private:
  Task<> Work() {
    while (true) {
      co_await nextFrame();
      Hear("task");
    }
  }
  void Hear(const char* what) { told += GetObject().name + ":" + what + " "; }

  EDITOR(Busy, Component)
};

// Hears of children, and may do something then.
class Parent : public Component {
 public:
  int changes = 0;
  std::function<void()> then;
  void OnChildrenChanged() override {
    ++changes;
    if (then) then();
  }
  EDITOR(Parent, Component, changes)
};

// Takes something along when it is switched off.
class Taker : public Component {
 public:
  std::function<void()> take;
  void OnDisable() override { take(); }
  EDITOR(Taker, Component)
};

struct SceneTest : testing::Test {
  SceneTest() { told.clear(); }
  std::string Told() { return std::exchange(told, {}); }
  Loop loop{Loop::Pace::Driven};
};

TEST_F(SceneTest, HooksRunParentsFirstAndWaitForTheFirstActivation) {
  SceneObject& parent = CreateObject("parent");
  parent.SetActive(false);
  SceneObject& child = CreateObject("child", &parent);
  child.AddComponent<Teller>();
  parent.AddComponent<Teller>();
  EXPECT_EQ(Told(), "");
  parent.SetActive(true);
  EXPECT_EQ(Told(), "parent:awake child:awake parent:on child:on ");
  loop.Step();
  EXPECT_EQ(Told(), "parent:start child:start ");
  parent.SetActive(false);
  parent.SetActive(true);
  loop.Step();
  EXPECT_EQ(Told(), "parent:off child:off parent:on child:on ");
  Destroy(parent);
  EXPECT_EQ(Told(), "parent:off child:off parent:end child:end below parent ");
}

TEST_F(SceneTest, DestroyedThingsAreGoneAtOnceAndHarmless) {
  SceneObject& parent = CreateObject("parent");
  SceneObject& child = CreateObject("child", &parent);
  auto& ticker = child.AddComponent<Ticker>();
  const Ref<Ticker> held = &ticker;
  const Ref<SceneObject> heldObject = &child;
  ticker.then = [&] {
    Destroy(parent);
    EXPECT_FALSE(held);
    EXPECT_EQ(heldObject.Get(), nullptr);
    EXPECT_EQ(Scenes::findObject("child"), nullptr);
    EXPECT_EQ(ticker.GetObject().name, "child");  // running code may finish
    Destroy(child);
    Destroy(ticker);
    EXPECT_THROW(held->frames++, InvalidOperationError);
  };
  loop.Step();
  loop.Step();
  EXPECT_FALSE(held);
  EXPECT_FALSE(Ref<IGreeter>());
}

TEST_F(SceneTest, NothingReachesTheDestroyed) {
  const Controls controls(loop);
  SceneObject& object = CreateObject("busy");
  const Ref<Busy> held = &object.AddComponent<Busy>();
  const auto callAll = [&] {
    told.clear();
    Busy::noticed();
    Devices::press(Key::Enter);
    loop.Step();
    Devices::release(Key::Enter);
    loop.Step();
    return Told();
  };
  const std::string before = callAll();
  for (const char* what : {"routine", "tween", "task", "notice", "key"}) EXPECT_THAT(before, HasSubstr(what));
  Destroy(object);
  EXPECT_EQ(callAll(), "");
  EXPECT_EQ(callAll(), "");  // now that its memory is free
  EXPECT_FALSE(held);
}

TEST_F(SceneTest, NeverAwakeComponentsStillHearOfTheirEnd) {
  SceneObject& object = CreateObject("sleeper");
  object.SetActive(false);
  object.AddComponent<Teller>();
  Destroy(object);
  EXPECT_EQ(Told(), "sleeper:end ");
}

TEST_F(SceneTest, AnObjectMayCloseItsSceneWhileThatCloses) {
  Scene& scene = Scenes::add("closing");
  Scenes::setActive(scene);
  CreateObject("taker").AddComponent<Taker>().take = [&] { Scenes::unload(scene); };
  CreateObject("teller").AddComponent<Teller>();
  told.clear();
  Scenes::unload(scene);
  EXPECT_EQ(Told(), "teller:off teller:end ");
  EXPECT_EQ(Scenes::find("closing"), nullptr);
  loop.Step();
}

TEST_F(SceneTest, ChildrenComeAndGoWhateverTheirParentsDo) {
  SceneObject& before = CreateObject("before");
  auto& parent = before.AddComponent<Parent>();
  parent.then = [] { throw Error("broken"); };
  LogCapture log;
  SceneObject& child = CreateObject("child", &before);
  EXPECT_EQ(parent.changes, 1);
  EXPECT_EQ(log.lines.size(), 1u);
  SceneObject& sleeping = CreateObject("sleeping");
  sleeping.SetActive(false);
  child.AddComponent<Taker>().take = [&] { Destroy(before); };
  child.SetParent(&sleeping);
  EXPECT_EQ(parent.changes, 1);  // it was gone by then
}

TEST_F(SceneTest, FrameCallsReachOnlyWhatIsEnabledAndStopAtTimeScaleZero) {
  auto& ticker = CreateObject("ticker").AddComponent<Ticker>();
  for (int i = 0; i < 60; ++i) loop.Step();
  EXPECT_EQ(ticker.fixed, 50);
  EXPECT_EQ(ticker.frames, 60);
  EXPECT_EQ(ticker.late, 60);
  Clock::setTimeScale(0);
  loop.Step();
  EXPECT_EQ(ticker.fixed, 50);
  EXPECT_EQ(ticker.frames, 61);
  EXPECT_EQ(Clock::deltaTime(), 0);
  EXPECT_GT(Clock::unscaledDeltaTime(), 0);
  ticker.SetEnabled(false);
  loop.Step();
  EXPECT_EQ(ticker.frames, 61);
}

TEST_F(SceneTest, AnErrorInAHookIsLoggedAndTheOthersGoOn) {
  auto& first = CreateObject("first").AddComponent<Ticker>();
  auto& second = CreateObject("second").AddComponent<Ticker>();
  first.then = [] { throw Error("broken"); };
  LogCapture log;
  loop.Step();
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text, "broken");
  EXPECT_EQ(second.frames, 1);
}

TEST_F(SceneTest, CopiesTurnInnerReferencesToThemselves) {
  SceneObject& outside = CreateObject("outside");
  SceneObject& original = CreateObject("original");
  SceneObject& part = CreateObject("part", &original);
  auto& root = original.AddComponent<Teller>();
  auto& inner = part.AddComponent<Teller>();
  root.word = "hello";
  root.friendTeller = &inner;
  root.greeters = {&inner, &root};
  inner.friendObject = &outside;
  Teller& copy = Instantiate(root);
  EXPECT_EQ(copy.word, "hello");
  ASSERT_TRUE(copy.friendTeller);
  EXPECT_EQ(&copy.friendTeller->GetObject(), &copy.GetObject().Find("part"));
  EXPECT_EQ(copy.greeters[1], &copy);
  EXPECT_EQ(copy.friendTeller->friendObject, &outside);
  Destroy(original);
  EXPECT_EQ(copy.greeters[0]->Greet(), "x");
}

TEST_F(SceneTest, FindsByClassContractNameAndTag) {
  SceneObject& root = CreateObject("root");
  SceneObject& hidden = CreateObject("hidden", &root);
  SceneObject& leaf = CreateObject("leaf", &hidden);
  auto& teller = leaf.AddComponent<Teller>();
  hidden.tag = "Secret";
  EXPECT_EQ(Scenes::findWithTag("Secret"), &hidden);
  EXPECT_EQ(&root.Find("hidden/leaf"), &leaf);
  EXPECT_EQ(root.TryFind("leaf"), nullptr);
  EXPECT_EQ(hidden.TryGetComponent<Teller>(), nullptr);
  const auto tells = [](const char* what) { return testing::ThrowsMessage<MissingComponentError>(what); };
  EXPECT_THAT([&] { hidden.Find("stem"); }, tells("\"root/hidden\" has no \"stem\" below it"));
  EXPECT_THAT([&] { hidden.GetComponent<Teller>(); }, tells("\"root/hidden\" has no Teller"));
  EXPECT_EQ(root.GetComponentInChildren<IGreeter>(), &teller);
  EXPECT_EQ(leaf.GetComponentInParent<IGreeter>(), &teller);
  hidden.SetActive(false);
  EXPECT_EQ(root.GetComponentInChildren<IGreeter>(), nullptr);
  EXPECT_EQ(root.GetComponentInChildren<IGreeter>(true), &teller);
  EXPECT_EQ(Scenes::findComponent<Teller>(), nullptr);
  EXPECT_EQ(Scenes::findComponents<IGreeter>(true).size(), 1u);
  EXPECT_EQ(&findClass("Teller"), &teller.GetClass());
}

TEST_F(SceneTest, PlacesFollowTheParent) {
  SceneObject& parent = CreateObject("parent");
  SceneObject& child = CreateObject("child", &parent);
  parent.transform.SetPosition({10, 0, 0});
  parent.transform.SetEulerAngles({0, 0, 90});
  parent.transform.SetLocalScale({2, 2, 1});
  child.transform.SetLocalPosition({1, 0, 0});
  EXPECT_LT(glm::distance(child.transform.GetPosition(), {10, 2, 0}), 1e-5f);
  EXPECT_LT(glm::distance(child.transform.ToLocal({10, 4, 0}), {1, 0, 0}), 1e-5f);
  child.SetParent(nullptr);
  EXPECT_LT(glm::distance(child.transform.GetPosition(), {10, 2, 0}), 1e-5f);
  EXPECT_LT(glm::distance(child.transform.GetEulerAngles(), {0, 0, 90}), 1e-3f);
  // About z first, then x: (45, 0, 90) turns a standing picture in its plane, then tilts it.
  const glm::vec3 turned = rotationOf({45, 0, 90}) * glm::vec3(1, 0, 0);
  EXPECT_LT(glm::distance(turned, {0, std::sqrt(0.5f), std::sqrt(0.5f)}), 1e-5f);
  for (const glm::vec3& angles : {glm::vec3(45, 0, 90), glm::vec3(300, 20, 10), glm::vec3(0, 180, 0)}) {
    EXPECT_LT(glm::distance(rotationOf(eulerAnglesOf(rotationOf(angles))) * glm::vec3(1, 2, 3),
                            rotationOf(angles) * glm::vec3(1, 2, 3)),
              1e-4f);
  }
}

}  // namespace
}  // namespace Engine
