#include "engine/scene/Keyframes.h"

#include "engine/loop/Clock.h"
#include "engine/scene/ContentJson.h"
#include "engine/scene/Lifecycle.h"

namespace Engine {
namespace {

struct Moment {
  float time;
  const Json* value;
};

struct Track {
  std::string object;     // the path to it
  std::string component;  // none: `field` is one of the object's own
  std::string field;
  std::vector<Moment> moments;
};

struct State {
  std::string name;
  float seconds = 0;
  bool loop = false;
  bool disableAfter = false;
  std::string then;
  std::map<std::string, std::string> on, when;
  std::map<std::string, float> events;
  std::vector<Track> tracks;
};

Track readTrack(std::string_view target, const ContentValue& value, const Json& json) {
  Track track;
  const size_t space = target.rfind(' ');
  if (space != target.npos) track.object = target.substr(0, space);
  target.remove_prefix(space == target.npos ? 0 : space + 1);
  const size_t dot = target.rfind('.');
  if (dot != target.npos) track.component = target.substr(0, dot);
  track.field = target.substr(dot == target.npos ? 0 : dot + 1);
  if (!value.IsList() || value.Count() == 0) value.Fail("a list of moments is expected, each as [time, value]");
  for (size_t i = 0; i < value.Count(); ++i) {
    const ContentValue moment = value[i];
    if (!moment.IsList() || moment.Count() != 2) moment.Fail("a moment is expected, as [time, value]");
    const auto time = static_cast<float>(moment[0].AsNumber());
    if (i > 0 && time <= track.moments.back().time) moment.Fail("moments stand in order");
    track.moments.push_back({time, &json[i][1]});
  }
  return track;
}

// Between two values of the same shape; what are no numbers stays as the first one.
Json blend(const Json& a, const Json& b, double share) {
  if (a.is_number() && b.is_number()) return a.get<double>() + (b.get<double>() - a.get<double>()) * share;
  if (!a.is_array() || !b.is_array() || a.size() != b.size()) return a;
  Json blended = Json::array();
  for (size_t i = 0; i < a.size(); ++i) blended.push_back(blend(a[i], b[i], share));
  return blended;
}

Json valueAt(const Track& track, float time) {
  const auto next = std::ranges::upper_bound(track.moments, time, {}, &Moment::time);
  if (next == track.moments.begin()) return *next->value;
  const auto last = std::prev(next);
  if (next == track.moments.end()) return *last->value;
  return blend(*last->value, *next->value, (time - last->time) / (next->time - last->time));
}

void setField(SceneObject& object, const Track& track, const ContentValue& value) {
  if (track.component.empty()) {
    if (track.field == "active") return object.SetActive(value.AsFlag());
    const auto place = readAs<glm::vec3>(value);
    if (track.field == "position") return object.transform.SetLocalPosition(place);
    if (track.field == "rotation") return object.transform.SetLocalEulerAngles(place);
    if (track.field == "scale") return object.transform.SetLocalScale(place);
    value.Fail(fmt::format("objects have no \"{}\"", track.field));
  }
  const ComponentClass& type = findClass(track.component);
  for (Component* component : object.GetComponents()) {
    if (&component->GetClass() != &type) continue;
    if (track.field == "enabled") return component->SetEnabled(value.AsFlag());
    if (const EditorField* field = type.FindField(track.field)) return field->read(*component, value);
  }
  value.Fail(fmt::format("there is no {}.{}", track.component, track.field));
}

}  // namespace

struct Keyframes::Machine {
  PlainSource source;
  Json json;
  std::vector<State> states;
  size_t start = 0;
  std::map<std::string, std::string> on;

  const State* Find(std::string_view name) const {
    const auto found = std::ranges::find(states, name, &State::name);
    return found == states.end() ? nullptr : &*found;
  }
  size_t IndexOf(std::string_view name) const { return static_cast<size_t>(Find(name) - states.data()); }

  // Fails where the value of that key, or one of several, names no state.
  void RequireStates(const ContentValue& owner, std::string_view key) const {
    const auto require = [this](const ContentValue& name) {
      if (!Find(name.AsText())) name.Fail(fmt::format("there is no state \"{}\"", name.AsText()));
    };
    const auto names = owner.Find(key);
    if (names && names->IsText()) return require(*names);
    for (size_t i = 0; names && i < names->Count(); ++i) require((*names)[i]);
  }
};

Keyframes::~Keyframes() = default;

std::shared_ptr<Keyframes> Keyframes::Read(const AssetFile& file) {
  auto machine = std::make_unique<Machine>(Machine{PlainSource(file.GetName()), readJson(file)});
  const ContentValue root(&machine->json, machine->source);
  const auto fill = [](const ContentValue& owner, std::string_view key, auto& field) {
    if (const auto value = owner.Find(key)) readField(*value, field);
  };
  root.RequireKeysOf({"start", "states", "on"});
  const auto states = root.Find("states");
  if (!states || states->Count() == 0) root.Fail("there are no states");
  for (size_t i = 0; i < states->Count(); ++i) {
    const ContentValue written = (*states)[i];
    written.RequireKeysOf({"seconds", "loop", "disableAfter", "then", "on", "when", "events", "set"});
    State& state = machine->states.emplace_back();
    state.name = states->KeyAt(i);
    fill(written, "seconds", state.seconds);
    fill(written, "loop", state.loop);
    fill(written, "disableAfter", state.disableAfter);
    fill(written, "then", state.then);
    fill(written, "on", state.on);
    fill(written, "when", state.when);
    fill(written, "events", state.events);
    const auto set = written.Find("set");
    for (size_t j = 0; set && j < set->Count(); ++j)
      state.tracks.push_back(
          readTrack(set->KeyAt(j), (*set)[j], machine->json["states"][state.name]["set"][std::string(set->KeyAt(j))]));
  }
  fill(root, "on", machine->on);
  std::string start = machine->states[0].name;
  fill(root, "start", start);
  for (const char* key : {"start", "on"}) machine->RequireStates(root, key);
  for (size_t i = 0; i < states->Count(); ++i)
    for (const char* key : {"then", "on", "when"}) machine->RequireStates((*states)[i], key);
  machine->start = machine->IndexOf(start);
  auto read = std::make_shared<Keyframes>();
  read->machine = std::move(machine);
  return read;
}

// Sets each field once on an object that nobody sees, so that mistakes are told before anything moves.
void Keyframes::Finish() {
  const ContentValue root(&machine->json, machine->source), states = *root.Find("states");
  for (size_t i = 0; i < machine->states.size(); ++i) {
    const ContentValue state = states[i];
    const auto set = state.Find("set");
    for (size_t j = 0; set && j < set->Count(); ++j) {
      const ContentValue moments = (*set)[j];
      const Track& track = machine->states[i].tracks[j];
      const Lifecycle::Original sample(&Lifecycle::Create("", nullptr, nullptr));
      try {
        if (!track.component.empty()) Lifecycle::Attach(*sample, findClass(track.component));
      } catch (const Error& error) {
        moments.Fail(error.what());
      }
      for (size_t k = 0; k < moments.Count(); ++k) {
        const ContentValue moment = moments[k];
        setField(*sample, track, moment[1]);
      }
    }
  }
}

void KeyframeController::SetKeyframes(const Keyframes* keyframes) {
  _keyframes = keyframes;
  _triggers.clear();
  if (keyframes && IsActiveAndEnabled()) Enter(keyframes->machine->start);
}

void KeyframeController::SetTrigger(std::string name) { _triggers.insert(std::move(name)); }

void KeyframeController::ResetTrigger(std::string_view name) {
  if (const auto found = _triggers.find(name); found != _triggers.end()) _triggers.erase(found);
}

void KeyframeController::SetFlag(const std::string& name, bool value) {
  if (value) {
    _flags.insert(name);
  } else {
    _flags.erase(name);
  }
}

void KeyframeController::Play(std::string_view state) {
  if (!_keyframes || !_keyframes->machine->Find(state))
    throw ArgumentError(fmt::format("\"{}\" has no state \"{}\"", GetObject().name, state));
  Enter(_keyframes->machine->IndexOf(state));
}

std::string_view KeyframeController::GetState() const {
  return _keyframes ? std::string_view(_keyframes->machine->states[_state].name) : "";
}

void KeyframeController::OnEnable() {
  if (_keyframes) Enter(_keyframes->machine->start);
}

void KeyframeController::Enter(size_t state) {
  _state = state;
  _time = 0;
  ++_entries;
  Show(-1, 0);
}

// Goes where a trigger or flag leads from here.
bool KeyframeController::Follow() {
  const Keyframes::Machine& machine = *_keyframes->machine;
  const State& state = machine.states[_state];
  const auto go = [&](const std::string& target) {
    if (state.disableAfter) SetEnabled(false);
    Enter(machine.IndexOf(target));
    return true;
  };
  for (const auto* routes : {&state.on, &machine.on})
    for (const auto& [trigger, target] : *routes)
      if (_triggers.erase(trigger)) return go(target);
  for (const auto& [flag, target] : state.when) {
    const bool wanted = !flag.starts_with('!');
    if (_flags.contains(std::string_view(flag).substr(wanted ? 0 : 1)) == wanted) return go(target);
  }
  if (state.loop || state.then.empty() || _time < state.seconds) return false;
  return go(state.then);
}

void KeyframeController::Update() {
  if (!_keyframes || Follow()) return;
  const State& state = _keyframes->machine->states[_state];
  const float before = _time;
  _time += unscaled ? Clock::unscaledDeltaTime() : Clock::deltaTime();
  if (state.loop && state.seconds > 0 && _time >= state.seconds) {
    if (!Show(before, state.seconds)) return;
    _time = std::fmod(_time, state.seconds);
    Show(-1, _time);
    return;
  }
  Show(before, _time);
}

// Sets the fields as they are at `to`, and calls what happened after `from`. False when that led to another state.
bool KeyframeController::Show(float from, float to) {
  const unsigned entries = _entries;
  const Keyframes::Machine& machine = *_keyframes->machine;
  const State& state = machine.states[_state];
  for (const Track& track : state.tracks) {
    const Json value = valueAt(track, to);
    const ContentValue written(&value, machine.source);
    SceneObject* object = track.object.empty() ? &GetObject() : GetObject().TryFind(track.object);
    if (!object) {
      SetEnabled(false);  // or else it would be told in every frame
      written.Fail(fmt::format("states.{}: \"{}\" has no \"{}\"", state.name, GetObject().name, track.object));
    }
    setField(*object, track, written);
  }
  for (const auto& [name, time] : state.events) {
    if (time <= from || time > to) continue;
    const std::vector<Component*> components(GetObject().GetComponents().begin(), GetObject().GetComponents().end());
    for (Component* component : components)
      if (const Operation* operation = component->GetClass().FindOperation(name); operation && component->IsAlive())
        operation->call(*component, {});
    if (entries != _entries) return false;
  }
  return true;
}

}  // namespace Engine
