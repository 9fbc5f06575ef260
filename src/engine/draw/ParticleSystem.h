#pragma once
// Many short-lived sprites: sparks, smoke, drops. They fly in the world; each stands as the system's own object does.
// Particles can also touch: colliders that are put on the trigger list are tested in every fixed step, before the
// worlds' systems run, and `Triggered` is raised when any particle is inside of one.

#include <array>

#include "engine/draw/Renderer.h"
#include "engine/shape/Collider.h"

namespace Engine {

class ParticleSystem : public Renderer {
 public:
  using Range = std::array<float, 2>;  // each particle takes something between

  std::vector<const Sprite*> sprites;  // one of them each
  const SpriteClip* clip = nullptr;    // or this, once over its life
  bool playsAtOnce = true;
  bool loop = true;
  float duration = 1;  // for how many seconds particles come
  float rate = 10;     // how many a second
  int burst = 0;       // how many at the beginning of each duration
  Range lifetime{1, 1};
  Range speed{10, 10};    // outwards from the middle
  float radius = 0;       // of the ball they begin in
  glm::vec3 flatness{1};  // of that ball, and of their directions: 0 keeps an axis out
  glm::vec3 acceleration{0};
  Range size{1, 1};  // at the beginning and at the end of a life
  std::array<glm::vec4, 2> colours{glm::vec4(1), glm::vec4(1)};

  void Play();
  void Stop();  // no new ones come; those that are there live on
  // Starts anew and goes on by that time at once, as if it had come here with that velocity. The same chance makes the
  // same particles.
  void Simulate(float seconds, std::optional<uint32_t> chance = std::nullopt, const glm::vec3& velocity = glm::vec3(0));
  bool IsPlaying() const { return _isPlaying; }
  size_t GetCount() const { return _particles.size(); }

  float triggerRadius = 1;  // of a particle
  Event<> Triggered;
  struct Contact {
    glm::vec3 position;
    Ref<Collider> collider;  // the first in the list that the particle is inside of
  };
  std::span<const Contact> GetContacts() const { return _contacts; }
  void SetTrigger(size_t index, Collider& collider);  // may be one beyond the last
  void RemoveTrigger(size_t index);
  void RemoveTrigger(const Collider& collider);
  size_t GetTriggerCount() const { return _triggers.size(); }

  Bounds GetBounds() const override;
  void Draw(Painter& painter) const override;
  void OnEnable() override;
  void OnDisable() override;  // nothing is left of it
  void FixedUpdate() override;
  void Update() override;

  EDITOR(ParticleSystem, Renderer, sprites, clip, playsAtOnce, loop, duration, rate, burst, lifetime, speed, radius,
         flatness, acceleration, size, colours, triggerRadius)

 private:
  struct Particle {
    glm::vec3 position, velocity;
    float age, lifetime;
    const Sprite* sprite;
  };

  void Begin(uint32_t chance);
  void Advance(float seconds);
  void Emit(int count);
  void Emit();
  float Between(const Range& range);
  glm::vec3 Direction();

  std::vector<Particle> _particles;
  std::vector<Ref<Collider>> _triggers;
  std::vector<Contact> _contacts;
  bool _isPlaying = false;
  float _time = 0;  // since the duration began
  float _owed = 0;  // particles, by the rate
  uint32_t _chance = 1;
};

}  // namespace Engine
