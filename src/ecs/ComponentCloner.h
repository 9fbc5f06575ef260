#pragma once
// Copies every component of one entity onto another one of the same world, enabled or disabled as it was, and then
// publishes EntityCloned. Types that hold something of their own copy it through their processor, unless the cloner
// copies values as they are.

#include "ecs/Entity.h"

namespace Norvec {

struct EntityCloned {
  Entity original;
  Entity copy;
};

class ComponentCloner {
 public:
  virtual ~ComponentCloner() = default;

  // True: values are copied as they are, processors are left out.
  virtual bool SimpleSet() const { return true; }
  virtual void Clone(Entity from, Entity to);

 protected:
  // False: the copy does without components of this type.
  virtual bool Copies(const ComponentType&) const { return true; }
};

}  // namespace Norvec
