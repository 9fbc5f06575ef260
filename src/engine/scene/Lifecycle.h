#pragma once
// The insides of the scene: who wakes, runs and goes when. The loop calls the steps of a frame; few others need it.

#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Engine {

class Scene;

struct Lifecycle {
  static SceneObject& Create(std::string_view name, SceneObject* parent, Scene* scene);
  static Component& Attach(SceneObject& object, const ComponentClass& type);
  // A copy that does not wake yet.
  static SceneObject& Copy(const SceneObject& original, SceneObject* parent, Scene* scene);
  static void SetScene(SceneObject& object, Scene* scene);

  // Originals go without hooks, since they never lived.
  static void Discard(SceneObject& original);
  struct Discarder {
    void operator()(SceneObject* original) const { Discard(*original); }
  };
  using Original = std::unique_ptr<SceneObject, Discarder>;

  // Lets a new object live: its components wake, and its parent hears of it.
  static void Begin(SceneObject& object);
  // Puts what stands below an original into a scene, as its roots, and lets all of it live.
  static void Open(Scene& scene, Original contents);
  // Bring what runs into line with the flags, after any of them changed.
  static void Refresh(SceneObject& object) {
    SceneObject* const one = &object;
    Refresh({&one, 1});
  }
  static void Refresh(std::span<SceneObject* const> objects);
  static void Refresh(Component& component);
  static void Wake(Component& component);
  // Calls a hook of the object's awake components.
  static void Tell(const SceneObject& object, void (Component::*hook)());

  static void End(Component& component);
  static void Destroy(SceneObject& object);
  static void Destroy(Component& component);
  static void Destroy(Scene& scene);

  // The steps of a frame.
  static bool HasNew();
  static void StartNew();
  static void FixedUpdate();
  static void Update();
  static void LateUpdate();
  // Another turn in the same frame for all that runs there.
  static void Update(const SceneObject& root);
  static bool HasDestroyed();
  static void FreeDestroyed();
  static void TellFocus(bool focused);
  static void TellQuit();
};

}  // namespace Engine
