#pragma once
// Where a scene object stands: position, rotation and scale within its parent, and what follows from them in the world.
// x points right, y up, z away from the viewer; angles are degrees, applied about z first, then x, then y.

#include <cstdint>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace Engine {

class SceneObject;

class Transform {
 public:
  explicit Transform(SceneObject& object) : _object(object) {}
  Transform(const Transform&) = delete;
  Transform& operator=(const Transform&) = delete;

  SceneObject& GetObject() const { return _object; }

  const glm::vec3& GetLocalPosition() const { return _position; }
  const glm::quat& GetLocalRotation() const { return _rotation; }
  const glm::vec3& GetLocalScale() const { return _scale; }
  glm::vec3 GetLocalEulerAngles() const;  // each in [0, 360)
  void SetLocalPosition(const glm::vec3& position);
  void SetLocalRotation(const glm::quat& rotation);
  void SetLocalScale(const glm::vec3& scale);
  void SetLocalEulerAngles(const glm::vec3& degrees);

  glm::vec3 GetPosition() const;
  glm::quat GetRotation() const;
  glm::vec3 GetEulerAngles() const;
  glm::vec3 GetLossyScale() const;  // exact as long as no rotated object stands in an unevenly scaled one
  void SetPosition(const glm::vec3& position);
  void SetRotation(const glm::quat& rotation);
  void SetEulerAngles(const glm::vec3& degrees);

  // From the object's own space to the world.
  const glm::mat4& GetMatrix() const;
  glm::vec3 ToWorld(const glm::vec3& localPoint) const;
  glm::vec3 ToLocal(const glm::vec3& worldPoint) const;

  // Grows whenever the place in the world may have changed, also by a move of a parent. Never 0.
  uint32_t GetVersion() const { return _version; }
  // Counts the calls that gave it a position, also one where it stood already.
  uint32_t GetMoves() const { return _moves; }

  // Told at once whenever the version grows. For things that others look up by their place.
  class Watcher {
   public:
    virtual void OnMoved() = 0;

   protected:
    ~Watcher() = default;

   private:
    friend class Transform;
    Watcher* _next = nullptr;
  };
  void Watch(Watcher& watcher);
  void Unwatch(Watcher& watcher);

 private:
  friend class SceneObject;
  void Touch();

  SceneObject& _object;
  glm::vec3 _position{0};
  glm::quat _rotation{1, 0, 0, 0};
  glm::vec3 _scale{1};
  Watcher* _watchers = nullptr;
  uint32_t _version = 1;
  uint32_t _moves = 0;
  mutable uint32_t _matrixVersion = 0;
  mutable glm::mat4 _matrix{1};
};

// The rotation of angles in degrees (about z first, then x, then y), and back; each angle in [0, 360).
glm::quat rotationOf(const glm::vec3& degrees);
glm::vec3 eulerAnglesOf(const glm::quat& rotation);

}  // namespace Engine
