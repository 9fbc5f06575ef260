#include "engine/draw/ParticleSystem.h"

#include <glm/geometric.hpp>

#include "engine/Random.h"
#include "engine/loop/Clock.h"

namespace Engine {

static constexpr int mostParticles = 10000;  // more don't come, whatever content asks for

void ParticleSystem::Play() {
  if (!_isPlaying) Begin(Random::next());
}

void ParticleSystem::Begin(uint32_t chance) {
  _isPlaying = true;
  _time = _owed = 0;
  _chance = chance | 1;
  Emit(burst);
}

void ParticleSystem::Stop() { _isPlaying = false; }

void ParticleSystem::Simulate(float seconds, std::optional<uint32_t> chance, const glm::vec3& velocity) {
  constexpr float step = 1 / 30.f;
  _particles.clear();
  Begin(chance ? *chance : Random::next());
  for (; seconds > 0; seconds -= step) Advance(std::min(seconds, step));
  for (Particle& particle : _particles) particle.position -= velocity * particle.age;
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  if (playsAtOnce) Play();
}

void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  _isPlaying = false;
  _particles.clear();
  _contacts.clear();
}

void ParticleSystem::Update() { Advance(Clock::deltaTime()); }

void ParticleSystem::Advance(float seconds) {
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.velocity += acceleration * seconds;
    particle.position += particle.velocity * seconds;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (!_isPlaying) return;
  _time += seconds;
  _owed = std::clamp(_owed + seconds * rate, 0.f, float{mostParticles});
  const int due = static_cast<int>(_owed);
  _owed -= static_cast<float>(due);
  Emit(due);
  if (_time < duration) return;
  _isPlaying = loop;
  _time = 0;
  if (loop) Emit(burst);
}

// A small generator of its own, so that how much is drawn changes nothing elsewhere.
float ParticleSystem::Between(const Range& range) {
  _chance ^= _chance << 13;
  _chance ^= _chance >> 17;
  _chance ^= _chance << 5;
  return range[0] + (range[1] - range[0]) * (static_cast<float>(_chance >> 8) / static_cast<float>(1 << 24));
}

glm::vec3 ParticleSystem::Direction() {
  const float height = Between({-1, 1}), angle = Between({0, 6.2831853f}), width = std::sqrt(1 - height * height);
  const glm::vec3 direction = glm::vec3(std::cos(angle) * width, height, std::sin(angle) * width) * flatness;
  const float length = glm::length(direction);
  return length > 0 ? direction / length : direction;
}

void ParticleSystem::Emit(int count) {
  count = std::min(count, mostParticles - static_cast<int>(_particles.size()));
  for (int i = 0; i < count; ++i) Emit();
}

void ParticleSystem::Emit() {
  const glm::vec3 direction = Direction();
  Particle& particle = _particles.emplace_back();
  particle.position = GetTransform().GetPosition() + direction * Between({0, radius});
  particle.velocity = direction * Between(speed);
  particle.age = 0;
  particle.lifetime = Between(lifetime);
  const auto choice = static_cast<size_t>(Between({0, static_cast<float>(sprites.size())}));
  particle.sprite = sprites.empty() ? nullptr : sprites[std::min(choice, sprites.size() - 1)];
}

void ParticleSystem::SetTrigger(size_t index, Collider& collider) {
  if (index >= _triggers.size()) _triggers.resize(index + 1);
  _triggers[index] = &collider;
}

void ParticleSystem::RemoveTrigger(size_t index) {
  if (index < _triggers.size()) _triggers.erase(_triggers.begin() + static_cast<ptrdiff_t>(index));
}

void ParticleSystem::RemoveTrigger(const Collider& collider) {
  std::erase_if(_triggers, [&](const Ref<Collider>& trigger) { return trigger == &collider; });
}

void ParticleSystem::FixedUpdate() {
  _contacts.clear();
  for (const Particle& particle : _particles) {
    const auto inside = std::ranges::find_if(_triggers, [&](const Ref<Collider>& trigger) {
      return trigger && trigger->GetSolid().DistanceTo(particle.position) <= triggerRadius;
    });
    if (inside != _triggers.end()) _contacts.push_back({particle.position, *inside});
  }
  if (!_contacts.empty()) Triggered();
}

Bounds ParticleSystem::GetBounds() const {
  const glm::vec3 place = GetTransform().GetPosition();
  if (_particles.empty()) return {place, place};
  glm::vec2 largest(0);
  const auto measure = [&](const Sprite* sprite) {
    if (sprite) largest = max(largest, glm::vec2(sprite->size));
  };
  std::ranges::for_each(sprites, measure);
  if (clip) std::ranges::for_each(clip->frames, measure);
  const glm::vec3 reach(std::max(largest.x, largest.y) * std::max(size[0], size[1]));
  Bounds bounds{_particles.front().position, _particles.front().position};
  for (const Particle& particle : _particles) {
    bounds.low = min(bounds.low, particle.position);
    bounds.high = max(bounds.high, particle.position);
  }
  return {bounds.low - reach, bounds.high + reach};
}

void ParticleSystem::Draw(Painter& painter) const {
  Painter::Look look;
  for (const Particle& particle : _particles) {
    const float part = particle.age / particle.lifetime;
    const Sprite* sprite = clip ? clip->At(part * clip->GetLength()) : particle.sprite;
    if (!sprite) continue;
    const float scale = glm::mix(size[0], size[1], part);
    look.place = GetTransform().GetMatrix();
    for (int axis = 0; axis < 3; ++axis) look.place[axis] *= scale;
    look.place[3] = glm::vec4(particle.position, 1);
    look.colour = mix(colours[0], colours[1], part);
    painter.Draw(*sprite, look);
  }
}

}  // namespace Engine
