#pragma once
// The base of all views that are made of sprites. A view has a main sprite and may have layers over and under it, each
// a child object with a name. Every layer plays its clips on an entity of its own, the main one on the entity that the
// view shows; a layer "hat" plays the clip "hat-run" where the main sprite plays "run". The animation systems move the
// clips on and tell the host when one of their events is due.

#include "data/CoreComponents.h"
#include "data/SceneLinks.h"
#include "engine/draw/SpriteRenderer.h"

namespace ScenoComponents {

using namespace Data;
using namespace Data::Components;
using Engine::OptionalRef;
using Engine::Ref;
using Engine::SpriteRenderer;

class AnimatorHost : public Engine::Component, public IAnimationEventReceiver, public IRenderable {
 public:
  void Awake() override;
  void SetRenderersEnabled(bool enabled) override;

 protected:
  static constexpr size_t CLIPS = 8;  // that a host tells apart at most

  // How a sprite stands within its view.
  struct Stance {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    glm::vec3 scale{1};
  };

  struct Layer {
    std::string key;  // empty: the main one
    Ref<SpriteRenderer> renderer;
    Stance stance;  // as the template has it
    Entity entity;  // plays this layer's clips
    std::array<SimpleAnimation, CLIPS> clips;
    SimpleAnimation current;

    bool IsMain() const { return key.empty(); }
    std::string NameOf(std::string_view clip) const {
      return IsMain() ? std::string(clip) : key + "-" + std::string(clip);
    }
    // The first timed event at the end of that clip.
    std::string EndOf(std::string_view clip) const { return NameOf(clip) + "-0"; }
  };

  // The layers besides the main one, in the order in which they are commanded.
  virtual std::vector<SpriteRenderer*> FindLayers();

  // Connects the view with the entity of its object.
  void Bind();
  // One of the clip's variations, or none. The same number for all clips of a view keeps them in step.
  SimpleAnimation FindClip(IAnimationContainer& animations, const std::string& key, int variation = 0);
  // Shows the clip from its beginning, or from where it stands.
  void Play(Layer& layer, const SimpleAnimation& clip);
  static void ShowFrame(const Layer& layer, const SimpleAnimation& clip);
  // Goes on with a clip as a save left it on the main entity; `clip` is this layer's own.
  void Continue(Layer& layer, const SimpleAnimation& clip);

  // Undoes turns, flips and laying down.
  static void StandUp(const Layer& layer);
  // Lays a sprite flat on the ground.
  static void LayDown(SpriteRenderer& renderer, float height);
  // Shows the drop shadow of that size, or none.
  static void ShowShadow(SpriteRenderer* renderer, UnitShadow shadow);

  Layer& Main() { return _layers.front(); }

  std::vector<Layer> _layers;  // the main one first
  Entity _mainEntity;
  OptionalRef<SpriteRenderer> _renderer;

 private:
  void AddLayer(std::string key, SpriteRenderer& renderer);

  EDITOR(AnimatorHost, Component, _renderer)
};

}  // namespace ScenoComponents
