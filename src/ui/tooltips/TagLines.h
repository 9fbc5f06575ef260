#pragma once
// The tags of a skill, however many it has: each as a picture of its own, or as an "icon" and a "name" in a line.

#include "core/Global.h"
#include "engine/scene/SceneObject.h"

namespace UI {

// Shows that many children, and hides those that are left. Where there are fewer, copies of the last one join them.
void showChildren(Engine::SceneObject& parent, size_t count);

void showTags(Engine::SceneObject& lines, Global::SkillType tags);

}  // namespace UI
