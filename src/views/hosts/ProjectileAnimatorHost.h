#pragma once
// The view of a projectile: it turns or flips with the flight, casts a shadow, and may leave a trail.

#include "engine/loop/Routine.h"
#include "views/hosts/PassingAnimatorHost.h"

namespace ScenoComponents {

class ProjectileAnimatorHost : public PassingAnimatorHost, public IProjectile, public IRotatable {
 public:
  void Setup(IAnimationContainer& animations, const Assets::Projectiles::Settings& settings) final;
  void Begin() override;
  bool End() override;
  using PassingAnimatorHost::SetPosition;
  void SetPosition(glm::vec3 position) override;

  void Rotate(glm::vec2 direction) final;
  void Rotate(const glm::quat& rotation) final;
  void AddRotation(const glm::quat& rotation) override;

 protected:
  virtual std::array<std::string, STAGES> ClipNames() const { return {"start", "move", "end"}; }
  virtual void OnSetup();
  virtual void Turn(glm::vec2 direction);
  virtual void Turn(const glm::quat& rotation);

  OptionalRef<SpriteRenderer> _srShadow;
  Assets::Projectiles::Settings _settings;

 private:
  void KeepRotation() const;
  glm::vec2 PartFromTwins(glm::vec2 place);
  glm::vec2 SpiralOut(glm::vec2 place);
  void CastShadow(float height);

  float _side = 0;  // of its twins' way, and how far from it; 0 when it flies alone
  glm::vec2 _begin{0}, _aside{0};
  glm::vec2 _facing{0};        // to where it was turned last; 0 when by other means
  double _launch = -INFINITY;  // the time when it left its owner
  float _lift = 0;             // by which it is higher over its shadow than its template has it

  EDITOR(ProjectileAnimatorHost, PassingAnimatorHost, _srShadow)
};

// A beam: a sprite that is stretched from its source to its end. Later ones lie over earlier ones.
class RayAnimatorHost final : public ProjectileAnimatorHost {
 public:
  using ProjectileAnimatorHost::SetPosition;
  void SetPosition(glm::vec3 position) override;
  void AddRotation(const glm::quat&) override {}

 protected:
  std::array<std::string, STAGES> ClipNames() const override { return {"start", "channel", "end"}; }
  void OnSetup() override;
  void Turn(glm::vec2) override {}  // whoever stretches it also turns it
  void Turn(const glm::quat&) override {}

 private:
  void SetupRay(Layer& layer);

  static inline int _zOrderCounter = 0;
  int _zOrder = 0;

  EDITOR(RayAnimatorHost, ProjectileAnimatorHost)
};

// A projectile that is lobbed: it bounces, rolls out for a second more and comes to lie on the ground. Nothing is
// thrown like that today; the settings of a projectile ask for it by `"_template": "Templates/Watermelon"`.
class WatermelonAnimatorHost final : public ProjectileAnimatorHost {
 public:
  bool End() override;
  using ProjectileAnimatorHost::SetPosition;
  void SetPosition(glm::vec3 position) override;
  void AddRotation(const glm::quat&) override {}
  void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) override;
  void Restore(bool flip) override;
  void Reset() override;

 protected:
  void OnSetup() override;
  void Turn(glm::vec2 direction) override;
  void Turn(const glm::quat&) override {}

 private:
  void RollOut();
  Engine::Routine FadingToGround(float time);

  Engine::RoutineHandle _fading;

  EDITOR(WatermelonAnimatorHost, ProjectileAnimatorHost)
};

}  // namespace ScenoComponents
