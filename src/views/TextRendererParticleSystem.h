#pragma once
// The numbers that fly up from whoever is hurt. They stand as the system's own object does. When too many are about,
// the oldest make room, once there was time to read them; until then further blows have none.

#include "combat/damage/DamageSystems.h"
#include "engine/draw/Renderer.h"
#include "engine/text/TextLayout.h"

namespace ScenoComponents {

class TextRendererParticleSystem final : public Engine::Renderer,
                                         public Data::IDamageVisualizer,
                                         public Systems::ILuckVisualizer {
 public:
  void Visualize(glm::vec3 position, float height, int amount, bool isEnemy) override;
  void ShowLuck(float times) override;
  void Reset() override;

  void Update() override;
  Engine::Bounds GetBounds() const override;
  void Draw(Engine::Painter& painter) const override;

 private:
  struct Number {
    const Engine::TextLayout* text = nullptr;
    glm::vec3 place;  // before the system's rotation, as all places here
    glm::vec4 colour;
    float age;       // seconds
    float size = 1;  // times that of the text: whole numbers keep its pixels even
  };
  glm::vec3 PlaceOf(const Number& number) const;  // now
  glm::vec3 FindRoom(glm::vec3 place) const;
  void ForgetTexts();  // that nobody sees

  const Engine::Font* _font = nullptr;
  float _size = 16;
  // Of damage done to enemies, by a lucky blow, and to the player's side.
  glm::vec4 _enemyColour{1}, _luckyColour{1}, _playerColour{1};
  glm::vec4 _outline{0};
  float _lifetime = 0.8f;  // seconds
  float _rise = 16;        // units in that time

  std::map<int, Engine::TextLayout> _texts;  // by amount: blows repeat themselves
  std::vector<Number> _numbers;
  size_t _next = 0;  // the place of the next one, which the oldest has once all are taken
  bool _isLastShown = false;

  EDITOR(TextRendererParticleSystem, Renderer, _font, _size, _enemyColour, _luckyColour, _playerColour, _outline,
         _lifetime, _rise)
};

}  // namespace ScenoComponents
