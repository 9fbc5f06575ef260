#pragma once
// Runs the program from a script: presses its keys, looks at it and checks it. A line is a time in seconds of the
// program, a command and its words; what follows a # is a remark.
//
//   0    window 1280 720
//   0    profile fresh    # the player's files: new ones, or those of a folder beside what the script writes
//   0    scene Gallery    # in place of the game
//   0    frames 50        # a second, in place of 60: one for each fixed step is enough where nobody looks
//   1.5  press D          # also release, tap, type; keys, buttons and axes by their names in Key.h
//   2    click new game   # presses the middle of what is called so; `move` only points at it
//   2    touch volume     # a finger lands there or moves there, until `touch end`; `touch volume 2` is another one
//   2    click volume 0.9 0.5   # not its middle: parts of its width and height, from its top left
//   2    click 640 360    # where nothing has a name: pixels from the top left, as in a picture
//   2.5  command help     # a line for the console, see Console.h
//   3    screenshot walk.png
//   3.5  restart          # kills the program and starts it anew; what comes next goes on from here
//   4    quit
//
// Things of the interface are named by the end of their path: "buy", or "bar/close" where several are called "close".
// Of siblings with one name the second is "slot#2". A number belongs to the name if something is called so: "hat 3".
// What can't be pressed fails the run, and says what lies there.
//
// Whoever knows more adds commands of their own. The run has failed when a check fails or the log holds an error that
// no `allow TEXT` has announced.

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/Event.h"
#include "engine/Log.h"
#include "engine/loop/Clock.h"

namespace Engine {

class Display;
class Loop;

class Drive {
 public:
  using Words = std::vector<std::string>;
  using Command = std::function<void(const Words& words)>;

  // Reads the script. What it writes goes to the output folder.
  Drive(const std::filesystem::path& script, std::filesystem::path output);
  ~Drive();
  Drive(const Drive&) = delete;
  Drive& operator=(const Drive&) = delete;

  glm::ivec2 GetWindowSize() const { return _windowSize; }
  double GetFrame() const { return _frame; }              // what one lasts, in seconds
  const std::string& GetScene() const { return _scene; }  // the one to begin with
  const std::string& GetProfile() const { return _profile; }

  // Acting commands run at the beginning of a frame, before the devices are read; looking ones when it is complete.
  // An error that a command lets out fails the run.
  void AddAct(const std::string& name, Command command) { _acts[name] = std::move(command); }
  void AddLook(const std::string& name, Command command) { _looks[name] = std::move(command); }
  std::filesystem::path GetOutput(const std::string& file) const { return _output / file; }
  // For commands about things of the interface: a name, which may have blanks, and so goes on to the next condition, or
  // number that isn't part of it. That is where `next` stands afterwards.
  static std::string TakeName(const Words& words, size_t& next);

  // Begins with the loop's next frame. To be called before the controls are made, who read the devices after it.
  void Start(Loop& loop, Display& display);
  void Fail(const std::string& what);
  bool HasFailed() const { return _hasFailed; }

 private:
  struct Line {
    int number;
    double time;
    Words words;
  };

  void Prepare(const Line& line);
  void AddDeviceCommands(Loop& loop);
  void Restart() const;
  void Run(const std::map<std::string, Command>& commands);

  std::string _script;
  std::filesystem::path _output;
  std::vector<Line> _lines;
  size_t _next = 0;
  int _firstLine = 0;  // the restart that this program came from, and its time
  double _firstTime = 0;
  glm::ivec2 _windowSize{1280, 720};
  double _frame = Clock::drivenFrame;
  std::string _scene = "Start";
  std::string _profile;
  std::filesystem::path _freshProfile;  // goes with the run
  std::vector<std::string> _allowed;
  std::map<std::string, Command> _acts, _looks;
  std::vector<std::function<void()>> _later;  // at the beginning of the next frame
  bool _hasFailed = false;
  LogHandler _logBefore;
  Subscription _begin, _end;
};

}  // namespace Engine
