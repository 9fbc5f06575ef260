#pragma once
// Moves the selection of a screen from element to element. A NavigationResolver turns directions that keys and pads
// send into steps, a NavigationRouter takes the steps among the Navigables that stand nearest below it:
//
//   { "name": "panel", "UIContext": { "_default": "@panel/play" }, "NavigationResolver": {}, "NavigationRouter": {},
//     "children": [ { "name": "play", "Navigable": {} }, { "name": "quit", "Navigable": {} } ] }
//
// An element's neighbours are those that lie that way on the screen, unless content or code names them.

#include "engine/canvas/Rect.h"
#include "engine/loop/Clock.h"
#include "input/routing/AContextableComponent.h"

namespace InputRouting {

using Global::NavigationDirection;

// Whether it has scrolled out of sight. For who stands in its list nothing has: the list follows him.
bool isScrolledAway(const SceneObject& object, const SceneObject* from = nullptr);

class INavigable {
 public:
  virtual SceneObject& GetContainer() const = 0;
  // May be gone to now: it is there, and a control that can be used. Others don't show that they are marked.
  bool IsActive() const;
  virtual INavigable* GetNeighbour(NavigationDirection direction) const = 0;
  virtual void SetNavigable(NavigationDirection direction, INavigable* neighbour) = 0;
  virtual bool HasNeighbours() const = 0;  // somebody has said who they are, or that there are none

 protected:
  ~INavigable() = default;
};

// The neighbours of one kind of navigables, by direction.
template <class T>
class Neighbours : public INavigable {
 public:
  INavigable* GetNeighbour(NavigationDirection direction) const override {
    const OptionalRef<T> Neighbours::*const place = PlaceOf(direction);
    return place ? (this->*place).Get() : nullptr;
  }
  void SetNavigable(NavigationDirection direction, INavigable* neighbour) override {
    OptionalRef<T> Neighbours::*const place = PlaceOf(direction);
    if (!place) return;
    this->*place = dynamic_cast<T*>(neighbour);
    _isSet = true;
  }
  bool HasNeighbours() const override { return _isSet || _left || _right || _up || _down || _previous || _next; }

 protected:
  ~Neighbours() = default;
  OptionalRef<T> _left, _right, _up, _down, _previous, _next;

 private:
  static OptionalRef<T> Neighbours::*PlaceOf(NavigationDirection direction) {
    switch (direction) {
      case NavigationDirection::Left:
        return &Neighbours::_left;
      case NavigationDirection::Right:
        return &Neighbours::_right;
      case NavigationDirection::Up:
        return &Neighbours::_up;
      case NavigationDirection::Down:
        return &Neighbours::_down;
      case NavigationDirection::Prev:
        return &Neighbours::_previous;
      case NavigationDirection::Next:
        return &Neighbours::_next;
      default:
        return nullptr;
    }
  }
  bool _isSet = false;
};

class Navigable final : public AContextableComponent, public Neighbours<Navigable> {
 public:
  SceneObject& GetContainer() const override { return GetObject(); }
  EDITOR(Navigable, AContextableComponent, _left, _right, _up, _down, _previous, _next)
};

class NavigationRouter : public AContextableComponent,
                         public IDataRouter<NavigationData>,
                         public IDataRouter<HierarchyChangedData>,
                         public IDataRouter<BecomeActiveData>,
                         public IDataRouter<ScreenActivationData> {
 public:
  // In this frame the player has asked for a way, by keys or a pad: where the mark goes now, he has led it.
  static bool IsLed() { return _led == Engine::Clock::frame(); }

  void Start() override;
  void NavigateTo(SceneObject& container);

  void LateUpdate() override;
  bool OnBecameActive() override;
  void On(Handleable<NavigationData>& routed) override;
  void On(Handleable<HierarchyChangedData>& routed) override;
  void On(Handleable<BecomeActiveData>& routed) override;
  void On(Handleable<ScreenActivationData>& routed) override;

 protected:
  virtual bool Navigate(NavigationDirection direction);
  void Step(const SceneObject* from, SceneObject& to);
  // The next one that way that may be gone to.
  INavigable* FindNext(INavigable& from, NavigationDirection direction) const;

 private:
  void Collect();
  void Add(INavigable& navigable, bool includeInactive);
  INavigable* FindStart() const;
  INavigable* FindFirst() const;
  INavigable* FindNearest(const glm::vec4& area) const;
  INavigable* FindByPlace(const INavigable& from, NavigationDirection direction) const;
  INavigable* FindOtherEnd(INavigable& from, NavigationDirection direction) const;

  bool _activateContext = true;  // a step in a context that isn't active makes it so
  bool _trackNavigable = false;  // comes back to the element that was selected last
  bool _wraps = false;           // a step beyond the last element leads to the first

  static inline uint64_t _led = 0;

  std::vector<Ref<INavigable>> _navigables;
  Ref<SceneObject> _lastNavigated;
  std::optional<glm::vec4> _markedArea;  // where keys have marked something last
  bool _hasStarted = false;

  EDITOR(NavigationRouter, AContextableComponent, _activateContext, _trackNavigable, _wraps)
};

// The router of a panel that hands the selection on to the panels beside it. Take it for grids side by side: between
// them it keeps the row or column.
class LinkedNavigationRouter final : public NavigationRouter, public Neighbours<LinkedNavigationRouter> {
 public:
  SceneObject& GetContainer() const override { return GetObject(); }

 protected:
  bool Navigate(NavigationDirection direction) override;

 private:
  SceneObject& FindEntrance(LinkedNavigationRouter& panel, NavigationDirection direction) const;

  EDITOR(LinkedNavigationRouter, NavigationRouter, _left, _right, _up, _down, _previous, _next)
};

// --- From keys to steps

class ANavigationResolver : public AContextableComponent, public IDataRouter<InputData> {
 public:
  void On(Handleable<InputData>& routed) override;

 protected:
  virtual NavigationDirection DirectionOf(int32_t action) const = 0;  // None: it isn't one of its own

 private:
  bool IsAtWork() const;

  bool _worksAlways = true;           // also while its context isn't active
  bool _worksOnlyWhenActive = false;  // only while the selection lies within its object
  PublishMode _publishMode = PublishMode::PublishLocal;

  EDITOR(ANavigationResolver, AContextableComponent, _worksAlways, _worksOnlyWhenActive, _publishMode)
};

class NavigationResolver final : public ANavigationResolver {
 protected:
  NavigationDirection DirectionOf(int32_t action) const override;

 private:
  // The D-pad and arrows, the left stick and W A S D, the right stick.
  bool _useNavigation1 = true, _useNavigation2 = true, _useNavigation3 = false;
  EDITOR(NavigationResolver, ANavigationResolver, _useNavigation1, _useNavigation2, _useNavigation3)
};

// The shoulder buttons and triggers: take it for pages that one leafs through.
class PrevNextResolver final : public ANavigationResolver {
 protected:
  NavigationDirection DirectionOf(int32_t action) const override;
  EDITOR(PrevNextResolver, ANavigationResolver)
};

}  // namespace InputRouting
