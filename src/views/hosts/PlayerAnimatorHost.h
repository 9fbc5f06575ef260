#pragma once
// The view of the player's creature. Its body shows the direction in which it goes, its face and tags that in which it
// looks. Tags tell which kinds of skills it carries, and jerk towards a shot that leaves it. The face turns sad while
// the cursor covers it. When the creature explodes, all of them burst and gather again.

#include "data/Messages.h"
#include "ecs/EntityContainers.h"
#include "views/ParticleTriggerSender.h"
#include "views/SpriteAnimation.h"
#include "views/hosts/QuibExplosion.h"
#include "views/hosts/UnitAnimatorHost.h"

namespace ScenoComponents {

class PlayerAnimatorHost final : public UnitAnimatorHost {
 public:
  void Awake() override;
  void Update() override;
  void LateUpdate() override;

  void SetDirection(float) override {}  // its clips know eight of them
  void ChangeCurrentSkillType(SkillType types);

  using IAnimatorView::SetPosition;
  void SetPosition(glm::vec3 position) override;
  void Restore(bool flip) override;
  void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) override;

 protected:
  std::vector<SpriteRenderer*> FindLayers() override;
  void FindClips(IAnimationContainer& animations) override;
  void OnSetup() override;
  void Command(State state) override;

 private:
  enum class Kind { Body, Tag, Face };

  // A clip in eight directions; what it is made from faces right.
  struct DirectedClip {
    SimpleAnimation clip;
    SimpleAnimationSet directions;
  };

  // What is known of a layer besides its sprite, in the order of `_layers`.
  struct Look {
    Kind kind = Kind::Body;
    bool isShown = true;
    SkillType tag = SkillType::Any;            // shown for these skills
    SkillType overriddenBy = SkillType::None;  // and hidden by these
    DirectedClip idle, run, shootIdle, shootRun;
    SimpleAnimation burst;
  };

  void AddLooks(Engine::SceneObject* root, Kind kind, std::vector<SpriteRenderer*>& found);
  DirectedClip FindDirected(IAnimationContainer& animations, const std::string& layer, std::string_view state);
  SimpleAnimation FindBurst(IAnimationContainer& animations, const Layer& layer);

  void SetUpAura();
  void CountSkills();
  // The way of the first shot that has left, or zero.
  glm::vec2 FindShot() const;
  void SetShooting(glm::vec2 way);
  void SetCovered(bool isCovered);
  void ShowLayer(size_t index);
  void ShowLayers();

  void Wobble(float seconds);

  void StartExplosion();
  void FinishExplosion();
  // From the blast until it gathers nobody is there to stand in a light or to wear anything.
  void SetInPieces(bool isInPieces);
  void ShowWorn(bool isShown);

  OptionalRef<QuibExplosion> _explosion;
  OptionalRef<SpriteRenderer> _puddle;                   // in which it stands
  std::vector<Ref<Engine::ParticleSystem>> _splashes;    // of its jelly, when it explodes
  OptionalRef<ParticleTriggerSender> _particleTrigger;   // of its aura, which shows while a skill makes one
  std::map<std::string, const Engine::Sprite*> _specks;  // what the aura consists of, by the names of its skills
  OptionalRef<Engine::SceneObject> _blobRoot, _bottomTagsRoot, _tagsRoot, _facesRoot, _topTagsRoot;

  std::vector<Look> _looks;
  SimpleAnimation _saved;  // what the entity played before it had this view
  State _state = IDLE;
  SkillType _currentSkillType = SkillType::None;
  glm::vec2 _shooting{0};  // there; zero when it doesn't
  bool _isCovered = false, _isExploding = false, _isInPieces = false, _autoAims = false;
  double _shotEnd = 0, _nextShot = 0;
  glm::vec3 _facePlace{0};
  glm::vec2 _velocity{0};                // in the last frame
  float _flatness = 0, _flattening = 0;  // of its body, as a part of its height, and that a second

  std::unique_ptr<Norvec::EntitySet> _launched;  // the shots that left since the last frame
  std::unique_ptr<Norvec::EntitySet> _worn;      // effects that show its statuses, or a new level
  std::unique_ptr<Norvec::EntitySet> _skills;
  std::vector<Norvec::Subscription> _subscriptions;

  EDITOR(PlayerAnimatorHost, UnitAnimatorHost, _explosion, _puddle, _splashes, _particleTrigger, _specks, _blobRoot,
         _bottomTagsRoot, _tagsRoot, _facesRoot, _topTagsRoot)
};

}  // namespace ScenoComponents
