#pragma once
// The base of views that come and go: projectiles, effects, pickups. Each has a clip to appear with, one for while it
// is there and one to leave with; only the middle one is expected of content. All layers play the same variation.
// What comes from a skill of the second level plays "level2-move" instead of "move" where its sheet has that, and what
// hurts players "hostile-move": both sides throw and light the same things.

#include "views/hosts/AnimatorHost.h"

namespace ScenoComponents {

class PassingAnimatorHost : public AnimatorHost, public IAnimatorView, public IPoolObject {
 public:
  void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) override;

  using IAnimatorView::SetPosition;
  void SetPosition(glm::vec3 position) override { GetTransform().SetPosition(position); }
  bool IsFlipped() const override { return false; }
  void Restore(bool flip) override;
  void Reset() override;

 protected:
  enum Stage : size_t { APPEARING, STAYING, LEAVING, STAGES };

  std::string BySkill(const IAnimationContainer& animations, const std::string& clip) const;
  // `targets` is whom it hurts; none: nobody.
  static std::string ByTargets(const IAnimationContainer& animations, const std::string& clip,
                               const TargetType* targets);
  void FindClips(IAnimationContainer& animations, std::array<std::string, STAGES> names, int variation);
  void Appear();
  // Plays the leaving clip, or is gone at once. The clip goes on when the entity that was shown is disposed.
  void Leave();
  // The layer's last picture was shown.
  void Vanish(Layer& layer);

  bool IsPooled() const { return _mainEntity.IsAlive() && _mainEntity.IsEnabled<IScenoComponentPool>(); }

  std::array<std::string, STAGES> _names;  // of the clips
  bool _isDestroying = false;

 private:
  // From now on the layer plays on an entity that stays when the one that was shown is disposed; the main one first.
  void Outlive(Layer& layer);
};

}  // namespace ScenoComponents
