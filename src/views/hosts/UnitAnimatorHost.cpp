/*
 * Plays a unit's state clips on its sprite layers and reports their progress to the simulation
 * through messages and holds on Casting and Busy. Setup finds the clips, shows the first idle
 * frame and then fills in the entity's components. Movement goes through Command, which leaves a
 * clip alone that plays already, while blows and death go through PlayAnew, which starts over. The
 * clips' events return through Process and lead to Land, EndAttack or OnDied. Where the main layer
 * has no clip for a blow or a death, these are called directly, so that nobody waits for an event
 * that can't come.
 */
#include "views/hosts/UnitAnimatorHost.h"

#include "core/RND.h"
#include "data/Interactions.h"
#include "data/Persistence.h"
#include "data/SharedStates.h"
#include "database/Tables.h"
#include "engine/loop/Clock.h"
#include "views/marks/Gradients.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {

using namespace Data::Messages;

namespace {

constexpr double FLIP_PAUSE = 0.2;  // seconds between two turns
constexpr float CORPSE_HEIGHT = 0.001f;

struct ClipName {
  const char* key;
  std::vector<std::string> sequence;  // where the clip is made of several
};

// The table is indexed by State, so its rows must keep the order of that enum. The joined keys
// matter too: Process compares events with names such as "attack+recovery-0".
const ClipName& clipName(size_t state) {
  static const ClipName names[] = {{"idle", {}},
                                   {"run", {}},
                                   {"pushed", {}},
                                   {"prepare", {}},
                                   {"attack+recovery", {"attack", "recovery"}},
                                   {"cast+recovery", {"cast", "cast-recovery"}},
                                   {"death", {}},
                                   {"charge", {}}};
  return names[state];
}

float sign(float value) { return static_cast<float>((value > 0) - (value < 0)); }

}  // namespace

std::vector<SpriteRenderer*> UnitAnimatorHost::FindLayers() {
  std::vector<SpriteRenderer*> found;
  if (!_layersRoot) return found;
  for (Engine::SceneObject* child : _layersRoot->GetChildren())
    if (auto* renderer = child->TryGetComponent<SpriteRenderer>()) found.push_back(renderer);
  return found;
}

void UnitAnimatorHost::Setup(IAnimationContainer& animations, const Assets::Units::Settings& settings) {
  _settings = settings;
  Bind();
  FindClips(animations);
  // A copy, so that the stored clip keeps the random phase which FindClips gave it.
  if (SimpleAnimation idle = Main().clips[IDLE]; !idle.IsEmpty()) {
    idle.time = 0;  // measured by the first frame, all of a kind are equally tall
    ShowFrame(Main(), idle);
  }
  OnSetup();
}

void UnitAnimatorHost::FindClips(IAnimationContainer& animations) {
  // Drawn once for all layers, so that the layers of one unit stay in step with each other. A draw
  // of 16384 gives a phase of 0.25, and a looping clip of 2 seconds then starts at 0.5.
  const int chance = _mainEntity.GetWorld()->Has<RND>() ? _mainEntity.GetWorld()->Get<RND>().Next(1 << 16) : 0;
  const float phase = static_cast<float>(chance) / (1 << 16);  // those who come together don't walk in step
  for (Layer& layer : _layers) {
    for (size_t state = IDLE; state <= CHARGE; ++state) {
      const ClipName& name = clipName(state);
      SimpleAnimation& clip = layer.clips[state];
      clip = {};
      if (name.sequence.empty()) {
        clip = FindClip(animations, layer.NameOf(name.key), state == DEATH ? chance : 0);
        if (clip.loop) clip.time = phase * clip.length;
      } else if (const auto* sequence = animations.TryGetSequence(layer.NameOf(name.key), name.sequence)) {
        clip = *sequence;
        clip.eventReceiver = static_cast<IAnimationEventReceiver*>(this);
      }
    }
    // A unit without these two clips goes on with idle. The other states may stay empty, and their
    // callers check for that.
    if (layer.clips[PUSH].IsEmpty()) layer.clips[PUSH] = layer.clips[IDLE];
    if (layer.clips[PREPARE].IsEmpty()) layer.clips[PREPARE] = layer.clips[IDLE];
  }
}

void UnitAnimatorHost::OnSetup() {
  auto* info = _mainEntity.TryGet<UnitAnimationInfo>();
  _facesLeft = info && info->flip;
  if (_capsuleCollider) {
    const auto* agent = _mainEntity.TryGet<RVOAgent>();
    _capsuleCollider->SetEnabled(agent != nullptr);
    const float scale = GetTransform().GetLocalScale().x;
    // Measured from the idle frame that Setup has just shown, hence OnSetup runs after it. Radius
    // and height are divided by the object's scale below: at scale 2, an agent's radius of 1 is
    // set as 0.5.
    const float height = 4 * _renderer->GetBounds().GetExtents().y / Const::ZStretch;
    if (agent) _capsuleCollider->SetRadius(agent->radius / scale);
    _capsuleCollider->SetHeight(height / scale);
    if (info) info->height = height;
    _mainEntity.Set(SceneRef<Engine::Collider>{_capsuleCollider.Get()});
  }
  const auto* shadow = _mainEntity.TryGet<UnitShadow>();
  ShowShadow(srShadow.Get(), shadow ? *shadow : UnitShadow::None);
  if (!_settings._blinkOnHit) _mainEntity.Set<NotBlinkOnHits>();
  _mainEntity.Set<IUnit>(this);
  // Comes last, when collider, shadow and the IUnit link are in place.
  _mainEntity.Set<AnimationReady>();
}

void UnitAnimatorHost::SetDirection(float direction) {
  // A turn asked for during the pause is dropped, not kept for later. Blows set _nextFlipTime to 0
  // beforehand, so that they can turn at once.
  if (direction == _sign || Engine::Clock::time() < _nextFlipTime) return;
  _sign = direction;
  // Below 0 is left, the rest is right. For pictures drawn facing left, -1 gives true != true, so
  // they stay unflipped.
  _renderer->flipX = _facesLeft != (direction < 0);
  for (const Layer& layer : _layers) layer.renderer->flipX = _renderer->flipX;
  _nextFlipTime = Engine::Clock::time() + FLIP_PAUSE;
}

// Counts from each layer's stance, so a new shift replaces the last one instead of adding to it.
// OnDied adds it to the corpse's place.
void UnitAnimatorHost::Shift(glm::vec2 way) {
  _shift = way;
  for (const Layer& layer : _layers)
    if (layer.renderer) layer.renderer->GetTransform().SetLocalPosition(layer.stance.position + toWorld(way));
}

void UnitAnimatorHost::Face(Entity target) {
  const auto *there = target.TryGet<Position>(), *here = _mainEntity.TryGet<Position>();
  if (there && here) SetDirection(sign(there->value.x - here->value.x));
}

bool UnitAnimatorHost::IsStriking() {
  const Layer& body = Main();
  // Without the check for an empty clip, a body that plays nothing would match a blow that has no
  // clip.
  return !body.current.IsEmpty() && (body.current == body.clips[ATTACK] || body.current == body.clips[CAST]);
}

void UnitAnimatorHost::Command(State state) {
  // If the main layer has no clip for the new state, the blow plays on and its own events still
  // end it.
  if (IsStriking() && !Main().clips[state].IsEmpty()) {         // the end of its clip won't come
    if (state != CHARGE) Publish(AbortedMessage{_mainEntity});  // else the charge goes on with it, and ends it
    letGo<Casting>(_mainEntity, _mainEntity);
    letGo<Busy>(_mainEntity, _mainEntity);
  }
  for (Layer& layer : _layers) {
    const SimpleAnimation& clip = layer.clips[state];
    if (clip.IsEmpty() || !layer.entity.IsAlive()) continue;
    const auto* playing = layer.entity.TryGet<SimpleAnimation>();  // others may have given it a clip
    if (clip == layer.current && playing && *playing == clip) continue;
    if (!layer.IsMain()) layer.renderer->SetEnabled(Main().renderer->IsEnabled());
    Play(layer, clip);
  }
}

// Starts the clip even if it plays already, as a second blow must. The main layer keeps its
// picture when it has no clip, other layers are hidden.
void UnitAnimatorHost::PlayAnew(State state) {
  for (Layer& layer : _layers) {
    if (!layer.entity.IsAlive()) continue;
    const SimpleAnimation& clip = layer.clips[state];
    if (!clip.IsEmpty()) {
      Play(layer, clip);
    } else if (!layer.IsMain()) {
      layer.renderer->SetEnabled(false);  // until the layer has something to show again
      layer.current = {};
    }
  }
}

void UnitAnimatorHost::Prepare() {
  // Goes first, because it may break off a blow and let go of Casting, which Begin then looks at.
  Command(PREPARE);
  Begin();
}

void UnitAnimatorHost::Begin() {
  if (!_mainEntity.IsEnabled<Casting>()) Publish(StartedMessage{_mainEntity});
}

void UnitAnimatorHost::Strike(State state) {
  PlayAnew(state);
  // Must come before Casting is held, or the StartedMessage would be left out.
  Begin();
  hold<Casting>(_mainEntity, _mainEntity);
  hold<Busy>(_mainEntity, _mainEntity);
  if (!Main().clips[state].IsEmpty()) return;
  Land();  // nothing to wait for
  EndAttack();
}

void UnitAnimatorHost::Strike(State state, Entity target) {
  _nextFlipTime = 0;
  // Kept so that Land can face the target again if it has moved meanwhile.
  _target = target;
  Face(target);
  Strike(state);
}

void UnitAnimatorHost::Strike(State state, glm::vec2 direction) {
  _nextFlipTime = 0;
  if (direction != glm::vec2(0)) SetDirection(sign(direction.x));
  Strike(state);
}

void UnitAnimatorHost::Charge(float speedMult, float animSpeedMult) {
  for (Layer& layer : _layers) {
    // Told by the key, since an earlier charge may have left a copy of the run clip here. With
    // speedMult 2 and animSpeedMult 1.5, an own clip plays at 1.5 and the run clip at 3.
    const bool hasOwnClip = layer.clips[CHARGE].key == animationKey(layer.NameOf("charge"));
    if (!hasOwnClip) layer.clips[CHARGE] = layer.clips[RUN];
    layer.clips[CHARGE].speed = hasOwnClip ? animSpeedMult : speedMult * animSpeedMult;
  }
  Command(CHARGE);
}

void UnitAnimatorHost::Die() {
  PlayAnew(DEATH);
  letGo<Casting>(_mainEntity, _mainEntity);
  // Published without asking Begin, so a death is announced even while something else still holds
  // Casting.
  Publish(StartedMessage{_mainEntity});
  hold<Busy>(_mainEntity, _mainEntity);
  Vacate();
  if (!Main().clips[DEATH].IsEmpty()) return;
  OnDied();
  _mainEntity.Set<Disposing>();
}

void UnitAnimatorHost::Vacate() {
  if (_capsuleCollider) _capsuleCollider->SetEnabled(false);
  ShowShadow(srShadow.Get(), UnitShadow::None);
}

void UnitAnimatorHost::Process(const std::string& event, const SimpleAnimation&, SimpleAnimation& next) {
  // The number at the end counts the parts of a sequence: 0 lands the blow, 1 ends its recovery.
  if (event == "attack+recovery-0" || event == "cast+recovery-0") {
    Land();
  } else if (event == "attack+recovery-1" || event == "cast+recovery-1") {
    // Set before EndAttack publishes, so that a command given in answer isn't taken for breaking
    // off a blow.
    next = Main().current = Main().clips[IDLE];
    EndAttack();  // the next one may begin at once
  } else if (event == "death-0") {
    OnDied();
    next = {};
  } else {
    for (Layer& layer : _layers) {
      // Another layer has finished its own death clip: it stops there, and the unit's death is
      // left to "death-0".
      if (layer.IsMain() || event != layer.EndOf("death")) continue;
      if (layer.entity.IsAlive()) layer.entity.Set<DontSerialize>();
      next = {};
      return;
    }
    if (const auto* shake = Database::Shake::GetEntity(event))
      Publish(CameraShakeMessage{shake->amplitude(), shake->frequency(), shake->time()});
  }
}

void UnitAnimatorHost::Land() {
  if (!_mainEntity.IsAlive()) return;
  // This turn obeys the flip pause, so it is dropped if the unit turned less than 0.2 seconds ago.
  if (_target.IsAlive()) Face(_target);
  letGo<Casting>(_mainEntity, _mainEntity);
  Publish(TriggeredMessage{_mainEntity});
}

void UnitAnimatorHost::EndAttack() {
  _target = {};
  if (!_mainEntity.IsAlive()) return;
  letGo<Casting>(_mainEntity, _mainEntity);
  // Busy is let go only after the message, so whoever receives it still finds the unit holding it.
  Publish(FinishedMessage{_mainEntity});
  letGo<Busy>(_mainEntity, _mainEntity);
}

void UnitAnimatorHost::OnDied() {
  const Norvec::World* root = Managers::WorldManager::GetWorld(Global::Worlds::ROOT);
  const auto* wishes = root ? root->TryGet<Data::Components::Persistence::Settings>() : nullptr;
  // A corpse needs all three: settings that don't destroy it, saved settings in the root world,
  // and corpses enabled there. Otherwise the object is destroyed.
  const bool staysAsCorpse = !_settings._destroyAfterDeath && wishes && wishes->EnableCorpses;
  if (staysAsCorpse) {
    LayDown(*_renderer, CORPSE_HEIGHT);
    // Who fell out of view lies there, too. Its end has not been drawn.
    if (const auto& pictures = Main().current.sprites; !pictures.empty()) _renderer->sprite = pictures.back();
    _renderer->SetEnabled(true);
    // Corpses lie on whole pixels, each at a height of its own so that two never flicker.
    const glm::vec3 place = GetTransform().GetPosition() + toWorld(_shift);
    const float height = RND::Instance().Next(CORPSE_HEIGHT, 0.05f);
    SetPosition({std::nearbyint(place.x), height, std::nearbyint(place.z / Const::ZStretch) * Const::ZStretch});
  } else {
    Destroy(GetObject());
  }
  if (!_mainEntity.IsAlive()) return;
  _mainEntity.Disable<IRenderable>();
  _mainEntity.Set<DontSerialize>();
  Publish(FinishedMessage{_mainEntity});
}

void UnitAnimatorHost::Restore(bool flip) {
  if (const auto* saved = _mainEntity.TryGet<SimpleAnimation>()) {
    for (size_t state = IDLE; state <= CHARGE; ++state) {
      if (saved->key != animationKey(clipName(state).key)) continue;
      // The index is unsigned, so it is tested before it is lowered: three layers give 2, 1, 0.
      for (size_t i = _layers.size(); i-- > 0;) {  // the main one last
        Layer& layer = _layers[i];
        const bool standsStill = state == RUN && layer.clips[RUN].IsEmpty();
        Continue(layer, layer.clips[standsStill ? IDLE : state]);
      }
      if (state == DEATH) {
        // Die and OnDied did this before the unit was saved; the new object needs it again.
        Vacate();
        LayDown(*_renderer, CORPSE_HEIGHT);
      }
      break;
    }
  }
  if (Main().current.IsEmpty()) Command(IDLE);  // it played what it has no clip for any more
  SetDirection(flip ? -1 : 1);
}

}  // namespace ScenoComponents
