/*
 * Keeps damage numbers in a ring of limited size and draws them as they rise and fade. Visualize
 * fills the next place in the ring, ShowLuck changes the number just shown, and Update only lets
 * them age. A number past its lifetime stays in the ring undrawn until its place is needed.
 * Numbers of the same amount share one text, to which they hold pointers, so a text must outlive
 * the numbers that use it.
 */
#include "views/TextRendererParticleSystem.h"

#include "engine/loop/Clock.h"

namespace ScenoComponents {

namespace {

constexpr size_t MOST = 100;
constexpr float TIME_TO_READ = 0.2f;  // seconds
constexpr size_t MOST_TEXTS = 500;
constexpr glm::vec2 ROOM{13, 8};  // for a number of two digits

}  // namespace

void TextRendererParticleSystem::Visualize(glm::vec3 position, float height, int amount, bool isEnemy) {
  if (!_font) return;
  if (_numbers.size() < MOST) _numbers.emplace_back();
  Number& number = _numbers[_next];
  // A new place has no text yet and is always taken, so every number in the ring ends up with one.
  // ShowLuck relies on this flag, lest it colour the number of another blow.
  _isLastShown = number.text == nullptr || number.age >= TIME_TO_READ;
  if (!_isLastShown) return;
  _next = (_next + 1) % MOST;
  // Counts the old number in this place as gone, or FindRoom would still avoid it.
  number.age = _lifetime;
  number.place = FindRoom(glm::inverse(GetTransform().GetRotation()) * position + glm::vec3(0, height, 0));
  number.colour = isEnemy ? _enemyColour : _playerColour;
  number.age = 0;
  number.size = 1;
  // Comes before the new text is added, which no number points to yet and which would be erased.
  // At most 100 texts are in use, so at least 400 go.
  if (_texts.size() >= MOST_TEXTS) ForgetTexts();
  const auto [known, isNew] = _texts.try_emplace(amount);
  number.text = &known->second;
  if (isNew)
    known->second.Arrange(
        std::to_string(amount),
        {.font = _font, .size = _size, .anchor = Engine::TextAnchor::LowerCenter, .wraps = false, .outline = _outline},
        glm::vec4(0));
}

void TextRendererParticleSystem::ShowLuck(float times) {
  constexpr float GREAT_LUCK = 5;
  if (!_isLastShown) return;
  // The place before `_next`, going round from 0 to 99.
  Number& last = _numbers[(_next + MOST - 1) % MOST];
  last.colour = _luckyColour;
  if (times >= GREAT_LUCK) last.size = 2;
}

// There, or beside the numbers of the blows before.
glm::vec3 TextRendererParticleSystem::FindRoom(glm::vec3 place) const {
  constexpr float ASIDE[] = {0, ROOM.x, -ROOM.x};
  bool isTaken[std::size(ASIDE)]{};
  for (const Number& number : _numbers) {
    const float way = number.place.x - place.x, lift = place.y - number.place.y;
    // Leaves out numbers that can't be near at any point of their rise. With a rise of 16, one
    // that started 24 or more below is never close enough.
    if (std::abs(way) >= 2 * ROOM.x || lift <= -ROOM.y || lift >= _rise + ROOM.y || number.age >= _lifetime) continue;
    if (std::abs(PlaceOf(number).y - place.y) >= ROOM.y) continue;
    // A number 5 to the right takes the middle and the right, 8 away from it, but not the left, 18
    // away. If all three are taken, the new number overlaps.
    for (size_t i = 0; i < std::size(ASIDE); ++i) isTaken[i] |= std::abs(way - ASIDE[i]) < ROOM.x;
  }
  const auto* free = std::ranges::find(isTaken, false);
  return free == std::end(isTaken) ? place : place + glm::vec3(ASIDE[free - isTaken], 0, 0);
}

// In a long run blows of all amounts would gather here, each with its text.
void TextRendererParticleSystem::ForgetTexts() {
  std::erase_if(_texts, [&](const auto& text) {
    return std::ranges::find(_numbers, &text.second, &Number::text) == _numbers.end();
  });
}

void TextRendererParticleSystem::Reset() {
  // Both go together, because the numbers point into the texts.
  _numbers.clear();
  _texts.clear();
  _next = 0;
  _isLastShown = false;
}

void TextRendererParticleSystem::Update() {
  for (Number& number : _numbers) number.age += Engine::Clock::deltaTime();
}

// Quick at first, and still at the end.
glm::vec3 TextRendererParticleSystem::PlaceOf(const Number& number) const {
  // Halfway through its life a number has covered three quarters of its rise, 12 units of 16.
  const float left = 1 - number.age / _lifetime;
  return number.place + glm::vec3(0, _rise * (1 - left * left), 0);
}

Engine::Bounds TextRendererParticleSystem::GetBounds() const {
  Engine::Bounds all{GetTransform().GetPosition(), GetTransform().GetPosition()};
  for (const Number& number : _numbers) {
    const float reach = number.size * std::max(number.text->GetSize().x, number.text->GetSize().y) + _rise;
    const glm::vec3 place = GetTransform().GetRotation() * number.place;
    all.low = min(all.low, place - reach);
    all.high = max(all.high, place + reach);
  }
  return all;
}

void TextRendererParticleSystem::Draw(Engine::Painter& painter) const {
  Engine::Painter::Look look;
  for (const Number& number : _numbers) {
    if (number.age >= _lifetime) continue;
    look.place = glm::scale(GetTransform().GetMatrix(), glm::vec3(number.size));
    // Replaces the object's own position, since the numbers' places are already measured from the
    // world's origin.
    look.place[3] = glm::vec4(GetTransform().GetRotation() * PlaceOf(number), 1);
    look.colour = number.colour;
    // Opaque for two thirds of its life, then fading evenly: at nine tenths, 0.3 of the colour's
    // alpha is left.
    look.colour.a *= std::min(1.f, 3 * (1 - number.age / _lifetime));
    number.text->Draw(painter, look);
  }
}

}  // namespace ScenoComponents
