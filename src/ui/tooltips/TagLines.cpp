#include "ui/tooltips/TagLines.h"

#include "assets/ContainerManager.h"
#include "core/EnumExtensions.h"
#include "core/TextUtils.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"

namespace UI {

void showChildren(Engine::SceneObject& parent, size_t count) {
  while (parent.GetChildren().size() < count) {
    Engine::SceneObject& copy = Engine::Instantiate(*parent.GetChildren().back(), &parent);
    copy.name = fmt::format("{}", parent.GetChildren().size());
  }
  for (size_t i = 0; i < parent.GetChildren().size(); ++i) parent.GetChild(i).SetActive(i < count);
}

void showTags(Engine::SceneObject& lines, Global::SkillType tags) {
  const auto& icons = DataAccess::AssetContainers::ContainerManager::Icons();
  auto rest = static_cast<uint32_t>(tags);
  showChildren(lines, static_cast<size_t>(std::popcount(rest)));
  for (size_t i = 0; rest; ++i, rest &= rest - 1) {
    const auto tag = static_cast<Global::SkillType>(rest & -rest);
    const Engine::SceneObject& line = lines.GetChild(i);
    line.Find("icon").GetComponent<Engine::Image>().SetSprite(
        icons.TryGetValue("TooltipTags", Core::EnumExtensions::GetTagIconName(tag)));
    line.Find("name").GetComponent<Engine::Text>().SetText(
        Core::TextUtils::HandleKey(fmt::format("Tags.Name.{}", Engine::enumName(tag))));
  }
}

}  // namespace UI
