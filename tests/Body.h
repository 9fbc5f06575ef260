#pragma once
// Ties a scene object to an entity, for tests of rooms that know no views.

#include "data/Contracts.h"

namespace Systems {

struct Body final : Engine::Component, Data::IEcsEntity {
  bool IsAutoDestroy() const override { return true; }
  void SetAutoDestroy(bool) override {}
  Data::Entity GetEntity() const override { return entity; }
  void SetEntity(Data::Entity value) override { entity = value; }
  Data::Entity entity;
  EDITOR(Body, Component)
};

}  // namespace Systems
