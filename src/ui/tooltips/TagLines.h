#pragma once
// The tags of a skill, each as an "icon" and a "name" in a line of its own.

#include "core/Global.h"
#include "engine/scene/SceneObject.h"

namespace UI {

// Fills the children of `lines`, as far as they go, and hides those that are left.
void showTags(const Engine::SceneObject& lines, Global::SkillType tags);

}  // namespace UI
