#include "views/TextRendererParticleSystem.h"

#include "engine/loop/Clock.h"

namespace ScenoComponents {

namespace {

constexpr size_t MOST = 100;
constexpr size_t MOST_TEXTS = 500;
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
  if (_texts.size() >= MOST_TEXTS) ForgetTexts();
  const auto [known, isNew] = _texts.try_emplace(amount);
  number.text = &known->second;
  if (isNew)
    known->second.Arrange(std::to_string(amount),
                          {.font = _font,
                           .size = _size,
                           .anchor = Engine::TextAnchor::LowerCenter,
                           .wraps = false,
                           .outline = _outline},
                          glm::vec4(0));
}

// A long run deals all amounts there are.
void TextRendererParticleSystem::ForgetTexts() {
  std::erase_if(_texts, [&](const auto& text) {
    return std::ranges::find(_numbers, &text.second, &Number::text) == _numbers.end();
  });
}

void TextRendererParticleSystem::Reset() {
  _numbers.clear();
  _texts.clear();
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
    const float reach = std::max(number.text->GetSize().x, number.text->GetSize().y) + _rise;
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
    number.text->Draw(painter, look);
  }
}

}  // namespace ScenoComponents
