#pragma once
// What there is to achieve, and how much of it the player has: a few at a time, first what the last run has earned,
// then what is nearest, at the end all that is earned. Two arrows page through them in a circle.

#include "core/ListMap.h"
#include "database/Tables.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"

namespace Screens {

class AchievementView final : public Engine::Component {
 public:
  void Render(const Database::Achievement& achievement);

 private:
  Engine::Ref<Engine::Image> _icon;
  Engine::Ref<Engine::Text> _text;
  Engine::Ref<Engine::SceneObject> _earned;  // a mark on those that the player has
  glm::vec4 _openColor{1}, _earnedColor{1};

  EDITOR(AchievementView, Component, _icon, _text, _earned, _openColor, _earnedColor)
};

class AchievementList final : public Engine::Component {
 public:
  void Remember();      // what the player has when a run begins
  bool HasNew() const;  // since then
  void Render();
  void Previous() { ShowPage(_page > 0 ? _page - 1 : LastPage()); }
  void Next() { ShowPage(_page < LastPage() ? _page + 1 : 0); }

 private:
  size_t LastPage() const { return (_achievements.size() - 1) / _views.size(); }
  void ShowPage(size_t page);
  bool IsNew(const Database::Achievement& achievement) const;

  Engine::Ref<Engine::Text> _count;
  std::vector<Engine::Ref<AchievementView>> _views;

  std::vector<Database::Achievement*> _achievements;
  size_t _page = 0;
  std::optional<Core::ListSet<Engine::RowId>> _before;  // none: there was no run

  EDITOR(AchievementList, Component, _count, _views)
  BINDABLE(AchievementList, Component, Previous, Next)
};

}  // namespace Screens
