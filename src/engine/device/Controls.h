#pragma once
// Turns keys into what they mean: actions with numbers, as content/Input.json maps them. Listeners are called at the
// start of a frame, each at most once a frame, in the order in which they came for their action.
//
//   _pressed = Controls::Get().Pressed(10).Subscribe([this] { … });
//   const glm::vec2 direction = Controls::Get().GetAxes("MoveHorizontal", "MoveVertical");

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/device/Devices.h"
#include "engine/loop/Loop.h"

namespace Engine {

class Controls {
 public:
  struct Binding {
    Key key;
    int action;
    float scale;  // -1 turns an axis round
  };
  // The keys of one kind of controller for one purpose.
  struct Map {
    std::string name;
    std::vector<Binding> bindings;
    bool isEnabled = true;
  };

  explicit Controls(Loop& loop);
  ~Controls();
  Controls(const Controls&) = delete;
  Controls& operator=(const Controls&) = delete;
  static Controls& Get();

  // An action begins with the first of its keys and ends with the last one; or without effect, see
  // Devices::cancelPresses, as it does when the program loses the focus. Those that nobody holds are cancelled, too:
  // what began or ended in this frame may not be carried out yet.
  Event<>& Pressed(int action) { return _actions[action].pressed; }
  Event<>& Released(int action) { return _actions[action].released; }
  Event<>& Cancelled(int action) { return _actions[action].cancelled; }
  // Every frame while the axis is off its rest, and once when it is back.
  Event<>& Moved(int action) { return _actions[action].moved; }

  float GetAxis(int action) const;  // from -1 to 1
  // By their names in content; both from -1 to 1.
  glm::vec2 GetAxes(std::string_view horizontal, std::string_view vertical) const;
  int FindAction(std::string_view name) const;

  // Keys of maps that are switched off mean nothing, and what they held ends. Bindings may be changed at any time.
  std::vector<Map>& GetMaps() { return _maps; }
  void SetMapsEnabled(bool enabled);

  // Another kind of device is used than before, or another pad; see Devices::lastUsed and lastPad.
  Event<> LastUsedChanged;

 private:
  struct Action {
    struct State {
      float value = 0;
      bool isDown = false;  // also by keys of a map that is switched off
      bool isHeld = false;
      bool isTapped = false;  // down and up again since the last frame
    };
    Event<> pressed, released, cancelled, moved;
    float value = 0;
    bool isHeld = false;
    bool isNew = false;   // begins right now
    bool isOver = false;  // still down, but means nothing until it comes up
    State next;
  };

  void Read();
  void Update();
  void CancelPresses();

  std::map<std::string, int, std::less<>> _numbers;
  std::map<int, Action> _actions;
  std::vector<Map> _maps;
  std::vector<const Event<>*> _told;
  using Used = std::pair<ControllerKind, int>;  // and the pad's number
  static Used LastUsed();
  Used _lastUsed;
  Loop& _loop;
  bool _wasFocused = true;
  Subscription _devices, _frameEnd, _cancelled;
};

}  // namespace Engine
