#pragma once
// The view of a unit. It turns the simulation's commands into clips, and the events of these clips back into what the
// simulation waits for: the moment an attack lands, its end, and the end of a death. These happen also when nobody
// looks. An event that is called like a row of Shake.json shakes the camera.

#include "engine/shape/Collider.h"
#include "views/hosts/AnimatorHost.h"

namespace ScenoComponents {

class UnitAnimatorHost : public AnimatorHost, public IUnit, public IAnimatorView {
 public:
  void Setup(IAnimationContainer& animations, const Assets::Units::Settings& settings) override;
  void SetDirection(float sign) override;
  void Idle() override { Command(IDLE); }
  void Run() override { Command(RUN); }
  void Push() override { Command(PUSH); }
  void Prepare() override;
  void Attack(Entity target) override { Strike(ATTACK, target); }
  void Attack(glm::vec2 direction) override { Strike(ATTACK, direction); }
  void Cast(Entity target) override { Strike(CAST, target); }
  void Cast(glm::vec2 direction) override { Strike(CAST, direction); }
  void Die() override;
  void Charge(float speedMult, float animSpeedMult) override;

  using IAnimatorView::SetPosition;
  void SetPosition(glm::vec3 position) override { GetTransform().SetPosition(position); }
  void Shift(glm::vec2 way);  // its pictures, from where it stands
  void Restore(bool flip) override;
  bool IsFlipped() const override { return _renderer->flipX != _facesLeft; }

  void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) override;

 protected:
  enum State : size_t { IDLE, RUN, PUSH, PREPARE, ATTACK, CAST, DEATH, CHARGE };

  std::vector<SpriteRenderer*> FindLayers() override;
  virtual void FindClips(IAnimationContainer& animations);
  virtual void OnSetup();
  // Plays a state's clip on every layer that has one and doesn't play it already.
  virtual void Command(State state);
  bool IsStriking();  // its body plays the clip of a blow
  void Vacate();      // its place: it casts no shadow, and nothing finds it there

  template <class M>
  void Publish(const M& message) const {
    if (_mainEntity.IsAlive()) _mainEntity.GetWorld()->Publish(message);
  }

  OptionalRef<Engine::CapsuleCollider> _capsuleCollider;
  OptionalRef<SpriteRenderer> srShadow;

  OptionalRef<Engine::SceneObject> _layersRoot;
  Assets::Units::Settings _settings;

 private:
  void PlayAnew(State state);  // whatever plays
  void Begin();                // what others may wait for, unless it goes on with that
  void Strike(State state);
  void Strike(State state, Entity target);
  void Strike(State state, glm::vec2 direction);
  void Face(Entity target);
  void Land();
  void EndAttack();
  void OnDied();

  float _sign = 0;
  bool _facesLeft = false;  // as its pictures are drawn
  double _nextFlipTime = 0;
  glm::vec2 _shift{0};
  Entity _target;

  EDITOR(UnitAnimatorHost, AnimatorHost, _capsuleCollider, srShadow, _layersRoot)
};

}  // namespace ScenoComponents
