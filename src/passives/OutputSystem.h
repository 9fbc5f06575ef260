#pragma once
// Passive skills that change what the other skills of their owner have fired, before it is released. A passive skill
// works on what its parent has fired, or on what skills with matching tags have.
//
//   struct SplashSystem final : AOutputSystem<Splash, Damage> {
//     void Change(Entity damage, Entity passive) override;  // for every payload with damage and every splash for it
//   };
//
// It costs nothing while nothing is fired, however many passive skills there are.

#include "assets/Passives.h"
#include "data/Interactions.h"
#include "data/Skills.h"
#include "data/Systems.h"

namespace Systems {

enum class Works { OnParent, ByTags, Both };  // on what the parent has fired, or on what skills with its tags have

bool worksOn(Entity passive, Entity output);
// The passive skills in use.
EntityQueryBuilder passivesInUse(World& world, Works works);

template <class TPassive, class TOutput>
class AOutputSystem : public AEntitySetSystem {
 public:
  using Query = Filters<With<TOutput, Source, CreatedBy, Payload, AcceptsModifications>, Without<Disposing>>;
  explicit AOutputSystem(World& world, Works works = Works::Both)
      : AEntitySetSystem(world), _passives(passivesInUse(world, works).With<TPassive>().template AsMultiMap<Owner>()) {}

 protected:
  virtual void Change(Entity output, Entity passive) = 0;
  void Update(float, Entity output) override {
    for (const Entity passive : PassivesOn(output)) Change(output, passive);
  }
  auto PassivesOn(Entity output) const {
    return (*_passives)[{output.Get<Source>().value}] |
           std::views::filter([output](Entity passive) { return worksOn(passive, output); });
  }

 private:
  std::unique_ptr<EntityMultiMap<Owner>> _passives;
};

}  // namespace Systems
