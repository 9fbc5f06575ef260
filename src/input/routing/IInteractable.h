#pragma once
// What routers see of the controls of a screen: which actions each answers.

#include "input/routing/RoutedData.h"

namespace InputRouting {

class IInteractable {
 public:
  virtual ActionData GetInteract() const = 0;  // the one it is bound to
  virtual bool IsRouted() const = 0;           // a router has taken over its input
  virtual bool HasInput(const ActionData& input) const = 0;
  virtual void FillInputs(std::vector<ActionData>& inputs) const = 0;
  virtual bool HasToBeHeld() const { return false; }           // a tap does nothing
  virtual bool ExplainsTaps() const { return HasToBeHeld(); }  // a finger that has tapped it reads what that means

 protected:
  ~IInteractable() = default;
};

}  // namespace InputRouting
