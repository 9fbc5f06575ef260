#pragma once
// Passive skills that change what the other skills of their owner have fired, before it is released. A passive skill
// works on what its parent has fired, or on what skills with matching tags have.
//
//   struct SplashSystem final : AOutputSystem<Splash, Damage> {
//     void Change(Entity damage, Entity passive) override;  // for every payload with damage and every splash for it
//   };
//
// It costs nothing while nothing is fired, however many passive skills there are.

#include "data/Interactions.h"
#include "data/Passives.h"
#include "data/Skills.h"
#include "data/Systems.h"

namespace Systems {

bool worksOn(Entity passive, Entity output);

template <class TPassive, class TOutput>
class AOutputSystem : public AEntitySetSystem {
 public:
  using Query = Filters<With<TOutput, Source, CreatedBy, Payload, AcceptsModifications>, Without<Disposing>>;
  explicit AOutputSystem(World& world)
      : AEntitySetSystem(world),
        _passives(world.GetEntities()
                      .WithEither<WorksOnParent, TriggeredBy<SkillType>>()
                      .Without<Stashed, DoesNotStack, Constructing, Disabled, Disposing>()
                      .With<TPassive>()
                      .template AsMultiMap<Owner>()) {}

 protected:
  virtual void Change(Entity output, Entity passive) = 0;

 private:
  void Update(float, Entity output) override {
    for (const Entity passive : (*_passives)[{output.Get<Source>().value}])
      if (worksOn(passive, output)) Change(output, passive);
  }

  std::unique_ptr<EntityMultiMap<Owner>> _passives;
};

}  // namespace Systems
