#pragma once
// What gives a scene object its looks and behaviour. A class derives from `Component`, overrides the hooks it needs and
// ends with `EDITOR(Class, Base, fields…)`, which makes it known to content by its name.
//
//   class Blinker : public Component {
//     void Update() override { if ((_left -= Clock::deltaTime()) < 0) _image->SetEnabled(false); }
//     float _left = 1;
//     Ref<Image> _image;
//     EDITOR(Blinker, Component, _left, _image)
//   };
//
// Constructors must not look at the world: content keeps unused originals of every component it describes.

#include "engine/scene/Editor.h"
#include "engine/scene/Ref.h"

namespace Engine {

class SceneObject;
class Transform;
struct ComponentClass;

class Component : public Mortal {
 public:
  // Once, inside the call that creates the component; on an inactive object at its first activation.
  virtual void Awake() {}
  virtual void OnEnable() {}
  // Once, before the first frame in which the component runs.
  virtual void Start() {}
  // Only for enabled components of active objects.
  virtual void FixedUpdate() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void OnDisable() {}
  // Also for components that never woke. Handles to the component still read, and so does its way up.
  virtual void OnDestroy() {}

  virtual void OnParentChanged() {}
  virtual void OnChildrenChanged() {}  // added, removed or in another order
  virtual void OnApplicationFocus(bool) {}
  virtual void OnApplicationQuit() {}

  SceneObject& GetObject() const { return *_object; }
  Transform& GetTransform() const;
  template <class T>
  T* TryGetComponent() const;
  template <class T>
  T& GetComponent() const;

  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const;

  const ComponentClass& GetClass() const { return *_class; }

  // A subscription that ends with the component. One in a field lasts until the end of the frame in which the component
  // was destroyed, and its listener would find everything gone.
  void Keep(Subscription subscription) { _kept.push_back(std::move(subscription)); }

  static void listEditorFields(std::vector<EditorField>&) {}
  static void listOperations(std::vector<Operation>& operations);  // SetEnabled

 private:
  friend class SceneObject;
  friend struct Lifecycle;

  SceneObject* _object = nullptr;
  const ComponentClass* _class = nullptr;
  bool _enabled = true;
  bool _awake = false;
  bool _running = false;  // between OnEnable and OnDisable
  bool _started = false;
  std::vector<Subscription> _kept;
};

}  // namespace Engine

#include "engine/scene/SceneObject.h"
