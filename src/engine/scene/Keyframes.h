#pragma once
// Small state machines that move things along: lids that open, lamps that glow. A file describes the states, what each
// does to which fields over time, and what leads from one to another:
//
//   { "start": "closed",
//     "states": {
//       "closed": { "on": { "open": "opening" }, "set": { "lid active": [[0, true]] } },
//       "opening": { "seconds": 0.4, "then": "open", "events": { "card_create": 0.2 },
//                    "set": { "lid Rect.position": [[0, [0, 0]], [0.4, [0, 20]]] } },
//       "open": { "seconds": 1, "loop": true, "when": { "locked": "closed" } } },
//     "on": { "reset": "closed" } }
//
// - "set" names an object below the controller's ("" is its own) and a field of one of its components, or the object's
//   active, position, rotation or scale. Numbers run evenly from one point in time to the next; everything else changes
//   when it is due.
// - "on" tells which trigger leads where; the one beside "states" holds in all of them. "when" does the same for flags,
//   "!locked" for a flag that is off. "then" follows at the end, which otherwise stays as it is.
// - "events" call the operation of that name of the controller's own object.
// - "disableAfter": the controller switches itself off when it leaves this state.

#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "engine/Event.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Component.h"

namespace Engine {

struct Keyframes final : Asset {
  static constexpr std::array extensions{".json"};
  static std::shared_ptr<Keyframes> Read(const AssetFile& file);
  void Finish();
  ~Keyframes() override;

  struct Machine;
  std::unique_ptr<const Machine> machine;
};

class KeyframeController : public Component {
 public:
  bool unscaled = false;  // goes on at time scale 0

  // Another machine begins at its start.
  void SetKeyframes(const Keyframes* keyframes);
  // Waits for the first state that listens to it.
  void SetTrigger(std::string name);
  void ResetTrigger(std::string_view name);  // it no longer waits
  void SetFlag(const std::string& name, bool value);
  // Goes to a state at once, wherever it is.
  void Play(std::string_view state);
  std::string_view GetState() const;

  void OnEnable() override;
  void Update() override;

  EDITOR(KeyframeController, Component, _keyframes, unscaled)
  BINDABLE(KeyframeController, Component, SetTrigger)

 private:
  void Enter(size_t state);
  bool Follow();
  bool Show(float from, float to);

  const Keyframes* _keyframes = nullptr;
  size_t _state = 0;
  float _time = 0;
  unsigned _entries = 0;  // counts the states it went to
  std::set<std::string, std::less<>> _triggers, _flags;
};

}  // namespace Engine
