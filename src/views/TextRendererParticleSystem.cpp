#include "views/TextRendererParticleSystem.h"

#include <charconv>
#include <cstring>

#include "engine/loop/Clock.h"

namespace ScenoComponents {

namespace {

constexpr size_t MOST = 100;
constexpr float SPREAD = 5;  // so that hits in a row can be told apart

}  // namespace

void TextRendererParticleSystem::Visualize(glm::vec3 position, float height, int amount, bool isEnemy) {
  if (!_font) return;
  if (_numbers.size() < MOST) _numbers.emplace_back();
  Number& number = _numbers[_next];
  const float aside = SPREAD * (static_cast<float>(_next % 3) - 1);
  _next = (_next + 1) % MOST;
  number.place = position + GetTransform().GetRotation() * glm::vec3(aside, height, 0);
  number.colour = isEnemy ? _enemyColour : _playerColour;
  number.age = 0;
  number.digits = {};
  std::to_chars(number.digits.data(), number.digits.data() + number.digits.size(), amount);
}

const Engine::TextLayout& TextRendererParticleSystem::TextOf(char digit) const {
  const auto [known, isNew] = _digits.try_emplace(digit);
  if (isNew)
    known->second.Arrange({&digit, 1},
                          {.font = _font, .size = _size, .anchor = Engine::TextAnchor::LowerLeft, .wraps = false},
                          glm::vec4(0));
  return known->second;
}

void TextRendererParticleSystem::Reset() {
  _numbers.clear();
  _next = 0;
}

void TextRendererParticleSystem::Update() {
  for (Number& number : _numbers) number.age += Engine::Clock::deltaTime();
}

// Quick at first, and still at the end.
glm::vec3 TextRendererParticleSystem::PlaceOf(const Number& number) const {
  const float left = 1 - number.age / _lifetime;
  return number.place + GetTransform().GetRotation() * glm::vec3(0, _rise * (1 - left * left), 0);
}

Engine::Bounds TextRendererParticleSystem::GetBounds() const {
  Engine::Bounds all{GetTransform().GetPosition(), GetTransform().GetPosition()};
  for (const Number& number : _numbers) {
    const float reach = _size * static_cast<float>(std::strlen(number.digits.data())) + _rise;
    all.low = min(all.low, number.place - reach);
    all.high = max(all.high, number.place + reach);
  }
  return all;
}

void TextRendererParticleSystem::Draw(Engine::Painter& painter) const {
  Engine::Painter::Look look;
  for (const Number& number : _numbers) {
    if (number.age >= _lifetime) continue;
    look.place = GetTransform().GetMatrix();
    look.place[3] = glm::vec4(PlaceOf(number), 1);
    look.colour = number.colour;
    look.colour.a *= std::min(1.f, 3 * (1 - number.age / _lifetime));
    float width = 0;
    for (const char* digit = number.digits.data(); *digit; ++digit) width += TextOf(*digit).GetSize().x;
    look.place[3] += look.place[0] * std::floor(-width / 2);
    for (const char* digit = number.digits.data(); *digit; ++digit) {
      TextOf(*digit).Draw(painter, look);
      look.place[3] += look.place[0] * TextOf(*digit).GetSize().x;
    }
  }
}

}  // namespace ScenoComponents
