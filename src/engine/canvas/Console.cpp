#include "engine/canvas/Console.h"

#include "engine/Errors.h"
#include "engine/device/Devices.h"
#include "engine/device/Screen.h"
#include "engine/draw/Display.h"
#include "engine/text/TextLayout.h"

namespace Engine {
namespace {

Console* current = nullptr;

constexpr size_t keptLines = 100;

std::string toUpper(std::string_view text) {
  std::string upper(text);
  for (char& letter : upper)
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
  return upper;
}

}  // namespace

Event<bool> Console::Toggled;

Console::Console(Loop& loop, bool hasKey) : _hasKey(hasKey) {
  if (current) throw InvalidOperationError("There is a console already");
  current = this;
  _logBefore = Log::setHandler([this](const LogEntry& entry) {
    _logBefore(entry);
    constexpr std::string_view colours[] = {"#fffdf2", "#ffb730", "#ff946e", "#ff946e"};
    const std::scoped_lock guard(_lock);
    _lines.push_back(fmt::format("<color={}>{}{}{}</color>", colours[static_cast<size_t>(entry.level)], entry.context,
                                 entry.context.empty() ? "" : ": ", entry.text));
    if (_lines.size() > keptLines) _lines.pop_front();
  });
  _devices = loop.Devices.Subscribe([this] { ReadKeys(); });
  _drawing = Display::Overlay.Subscribe([this](Painter& painter) { Draw(painter); });
}

Console::~Console() {
  Log::setHandler(_logBefore);  // a copy: until then other threads may still need it
  current = nullptr;
}

Console& Console::Get() {
  if (!current) throw InvalidOperationError("There is no console");
  return *current;
}

void Console::Add(std::unique_ptr<ConsoleCommand> command) { _commands[toUpper(command->name)] = std::move(command); }

void Console::Run(std::string_view line) {
  if (_history.empty() || _history.back() != line) _history.emplace_back(line);
  _recalled = _history.size();
  std::vector<std::string> words;
  for (size_t start = 0; start <= line.size();) {
    const bool isQuoted = line.substr(start).starts_with('"');
    start += isQuoted;
    const size_t end = std::min(line.find(isQuoted ? '"' : ' ', start), line.size());
    words.emplace_back(line.substr(start, end - start));
    start = end + 1 + isQuoted;
  }
  const std::string name = std::move(words.front());
  words.erase(words.begin());

  const auto command = _commands.find(toUpper(name));
  if (command == _commands.end())
    return toUpper(name) == "HELP" ? Help(words) : Log::error("Unknown Command: {}", name);
  try {
    command->second->Execute(words);
  } catch (const std::exception& error) {
    Log::exception(error, command->second->name);
  }
}

void Console::Help(const std::vector<std::string>& words) const {
  const auto wanted = words.empty() ? _commands.end() : _commands.find(toUpper(words[0]));
  if (wanted != _commands.end()) return Log::message("{}", wanted->second->help);
  for (const auto& [name, command] : _commands) Log::message("{}: {}", command->name, command->summary);
}

void Console::SetOpen(bool open) {
  if (open == std::exchange(_isOpen, open)) return;
  _input.clear();
  Devices::takeText(open);
  Toggled(open);
}

void Console::ReadKeys() {
  // What the key itself would write is left out.
  if (_hasKey && Devices::wentDown(Key::Backquote)) return SetOpen(!_isOpen);
  if (!_isOpen) return;
  _input += Devices::typedText();
  if (Devices::wentDown(Key::Backspace)) {
    while (!_input.empty() && (_input.back() & 0xc0) == 0x80) _input.pop_back();  // the rest of a letter
    if (!_input.empty()) _input.pop_back();
  }
  const size_t before = _recalled;
  if (Devices::wentDown(Key::Up) && _recalled > 0) --_recalled;
  if (Devices::wentDown(Key::Down) && _recalled < _history.size()) ++_recalled;
  if (_recalled != before) _input = _recalled < _history.size() ? _history[_recalled] : "";
  if (Devices::wentDown(Key::Enter) && !_input.empty()) Run(std::exchange(_input, {}));
}

// The upper half of the screen, the newest line at its end.
void Console::Draw(Painter& painter) {
  if (!_isOpen) return;
  const glm::ivec2 screen = Screen::size();
  const float scale = static_cast<float>(std::max(screen.x / 640, 1)), margin = 4;
  const glm::vec2 size = glm::vec2(screen) / scale * glm::vec2(1, 0.5f);
  const Painter::Look look{.place = glm::scale(glm::translate(glm::mat4(1), {0, size.y * scale, 0}), glm::vec3(scale))};
  Painter::Look ground = look;
  ground.colour = {0.09f, 0.07f, 0.17f, 0.9f};
  painter.Fill({0, 0, size}, ground);

  std::string text;
  {
    const std::scoped_lock guard(_lock);
    for (const std::string& line : _lines) text += line + '\n';
  }
  const auto font = Assets::load<Font>("Fonts/Plain");
  TextLayout layout;
  layout.Arrange(text + "> " + _input + '_', {.font = font.get(), .anchor = TextAnchor::LowerLeft},
                 {margin, margin, size - 2 * margin});
  layout.Draw(painter, look);
}

}  // namespace Engine
