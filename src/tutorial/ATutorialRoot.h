#pragma once
// Plays tutorials, one at a time, on the canvas of its object. Which one comes next, and when, is up to the classes
// that derive from it: the guided tour (TutorialRoot.h) and whoever else wants to interrupt the game with a few words.
//
//   "MyRoot": { "_tutorials": { "Fighting": "UI/Tutorial/Fighting" } }
//
// While one runs, the input world holds its kind as a component.

#include "engine/Log.h"
#include "tutorial/ATutorial.h"
#include "ui/screens/UIScreenController.h"

namespace Tutorials {

class ATutorialRoot : public Engine::Component {
 public:
  void Start() override;
  void OnDestroy() override;

  UI::UIScreenController& GetScreens() const { return *_screens; }
  Norvec::World& GetInputWorld() const { return *_inputWorld; }
  Norvec::World* GetGameWorld() const;  // none between runs
  ATutorial* GetCurrent() const { return _current.Get(); }

  // For the running tutorial: the player leaves it, and it is over.
  virtual void OnLeft() {}
  void End(bool isCompleted);

 protected:
  // Each new run, and none when it has gone. What belongs to a run ends with it.
  virtual void OnGameWorld(Norvec::World* game);
  // Waits for whatever begins the next one. Called at the start, for each run, and after one that was left.
  virtual void SubscribeNextTutorial() = 0;
  virtual void OnTutorialDeactivated(bool isCompleted) = 0;

  bool Begin(const ATutorial& original);  // false when this is no moment for it

  Norvec::World* _inputWorld = nullptr;
  std::shared_ptr<Core::TextVariables> _vars;  // of the texts

 private:
  virtual void Announce(bool isRunning) = 0;

  Ref<UI::UIScreenController> _screens;
  Ref<ATutorial> _current;
  EDITOR(ATutorialRoot, Component)
};

// The tutorials of one enumeration, whose member 0 means none.
template <class Kind>
class ATutorialRootOf : public ATutorialRoot {
 public:
  Kind GetCurrentKind() const { return _kind; }

  // Nothing while another one runs, or when it may not begin now.
  void StartTutorial(Kind kind) {
    if (_kind != Kind{}) return;
    const auto found = _tutorials.find(kind);
    if (found == _tutorials.end() || !found->second)
      return Engine::Log::error("There is no tutorial {}", Engine::enumName(kind));
    if (!CouldStartTutorial(kind)) return;
    _kind = kind;
    if (!Begin(*found->second)) _kind = {};
  }

 protected:
  virtual bool CouldStartTutorial(Kind kind) = 0;

  std::map<Kind, Ref<ATutorial>> _tutorials;

 private:
  void Announce(bool isRunning) override {
    if (isRunning) {
      _inputWorld->Set(_kind);
      _inputWorld->Publish(UI::TutorialActivatingMessage<Kind>{_kind});
    } else {
      _kind = {};
      _inputWorld->Remove<Kind>();
    }
  }

  Kind _kind{};
};

}  // namespace Tutorials
