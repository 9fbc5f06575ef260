#include "ui/tooltips/TagLines.h"

#include "assets/ContainerManager.h"
#include "core/EnumExtensions.h"
#include "core/TextUtils.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"

namespace UI {

void showTags(const Engine::SceneObject& lines, Global::SkillType tags) {
  const auto& icons = DataAccess::AssetContainers::ContainerManager::Icons();
  uint32_t rest = static_cast<uint32_t>(tags);
  for (Engine::SceneObject* line : lines.GetChildren()) {
    line->SetActive(rest);
    if (!rest) continue;
    const auto tag = static_cast<Global::SkillType>(rest & -rest);
    rest &= rest - 1;
    line->Find("icon")->GetComponent<Engine::Image>()->SetSprite(
        icons.TryGetValue("TooltipTags", Core::EnumExtensions::GetTagIconName(tag)));
    line->Find("name")->GetComponent<Engine::Text>()->SetText(
        Core::TextUtils::HandleKey(fmt::format("Tags.Name.{}", Engine::enumName(tag))));
  }
}

}  // namespace UI
