#include "ui/kit/DynamicLooks.h"

namespace UI {

void GradientMapper::Setup() { Lay(material); }

void GradientMapper::Lay(const Engine::Texture* map) {
  if (!img) img = TryGetComponent<Engine::Image>();
  if (img) img->gradientMap = map;
  for (const Ref<GradientMapper>& other : dependencies)
    if (other) other->Lay(map);
}

void GradientMapper::Render(bool value) {
  Show(value ? interpolationPercent : 0);
  for (const Ref<GradientMapper>& other : dependencies)
    if (other && other->_detached) other->Render(value);
}

void GradientMapper::Show(float amount) {
  if (img) img->gradientAmount = amount;
  for (const Ref<GradientMapper>& other : dependencies)
    if (other && !other->_detached) other->Show(amount);
}

}  // namespace UI
