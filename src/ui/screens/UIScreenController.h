#pragma once
// Opens and closes the screens. It makes one of each file in content/UI/Screens when the game's scene begins, and then
// does what commands ask for: from each screen they lead where the table in the .cpp file says. Modal screens cover
// each other and stop the game as long as one is open.
//
//   input.Publish(CommandMessage{Command::Settings});              // from here to there
//   input.Publish(BackCommandMessage{ScreenType::MainMenu});       // close what lies above it; None: close all

#include "ui/screens/UIScreen.h"
#include "ui/screens/UIScreenInput.h"

namespace UI {

// Tutorials tell the input world when they begin and end.
template <class T>
struct TutorialActivatingMessage {
  T kind;
};
struct TutorialDeactivatedMessage {
  bool isCompleted = false;
};

class UIScreenController final : public Engine::Component {
 public:
  ScreenType GetCurrentScreen() const { return _current ? _current->model.identity : ScreenType::None; }
  UIScreen* GetView(ScreenType type) const;

  // What a command does from the current screen.
  void Do(Command command);
  static bool DoesAnything(Command command, const UIScreen& from);

  // Whatever the table says.
  void On(ScreenType type, bool enableInput = true);
  void Off(ScreenType type);

  // Makes all of them, before anything else in the scene starts. Raises a ContentError with a line for each mistake,
  // with its file. As screens lean on each other, the scene is then of no use.
  void Begin();
  void LateUpdate() override { _lastCover = 0; }

 private:
  struct Entry {
    UIScreen::Model model;
    Ref<UIScreen> view;
    Ref<UIScreenInput> input;  // few have one
  };

  template <class M, class Act>
  void Listen(Act&& act);
  void Register(const SceneObject& original);
  Entry* Find(ScreenType type) const;

  void BackTo(ScreenType type);
  void Open(Entry& screen, bool hidesCurrent, bool enableInput = true);
  void Close(Entry& screen);

  void Activate(Entry& screen, bool hidesCurrent);
  void Deactivate(Entry& screen);
  void Uncover();
  void Show(Entry& screen);
  void Hide(Entry& screen);
  void Enable(Entry& screen);
  void Disable(Entry& screen);
  bool IsCovered(const Entry& screen) const;

  std::vector<std::unique_ptr<Entry>> _screens;
  std::vector<Entry*> _stack;  // what the current one covers, the uppermost last
  Entry* _current = nullptr;   // the uppermost modal one
  float _lastCover = 0;        // of the screen that has gone in this frame, until another one takes its place

  Norvec::World* _inputWorld = nullptr;
  Global::TutorialKind _runningTutorial = Global::TutorialKind::Undefined;
  Global::FinalScenesKind _runningScene = Global::FinalScenesKind::None;

  EDITOR(UIScreenController, Component)
};

}  // namespace UI
