#pragma once
// Where coins become permanent upgrades between runs. Each upgrade is one toggle that stands for its next level, or for
// the highest once all are bought. What is bought is saved at once.

#include "data/Persistence.h"
#include "database/Kinds.h"
#include "database/Tables.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Text.h"
#include "ui/kit/CToggle.h"
#include "ui/kit/KeyScrolls.h"
#include "ui/screens/UIScreen.h"

namespace Screens {

// The upgrades of one kind, row by row below a title.
class UpgradeSection final : public Engine::Component {
 public:
  Global::UpgradesSections GetType() const { return _sectionType; }
  UI::CToggle& CreateToggle() const;
  // The first row is as high as it is with the title.
  void AddRows(UI::GroupedElementKeyScroll::Groups& rows, std::vector<float>& heights) const;

 private:
  Global::UpgradesSections _sectionType = Global::UpgradesSections::Surviving;
  UI::Ref<Engine::GridLayout> _grid;
  UI::Ref<UI::SceneObject> _template;
  EDITOR(UpgradeSection, Component, _sectionType, _grid, _template)
};

class UpgradesScreen final : public UI::UIScreen, public UI::IToggleGroup {
 public:
  void Buy();
  void Refuse();
  void Notify(UI::CToggle& toggle, bool dirty) override;

 protected:
  void Setup() override;
  void OnAfterActivation() override;

 private:
  struct Item {
    UI::Ref<UI::CToggle> toggle;
    Database::Upgrade* first;  // its lowest level
    Engine::Subscription hovered;
  };

  Data::Components::Profile& GetProfile() const;
  void Add(Database::Upgrade& first);
  void SetupScroll() const;
  void ForgetNew(const Item& item);
  void ShowItem(const Item& item) const;
  void ShowPrice(Engine::Text& text, const Database::Upgrade& offer) const;
  void ShowDetails();  // of the chosen one
  void ShowAll();

  UI::Ref<Engine::Text> _txtTitle, _descriptionText, _txtCurrent, _txtNext, _txtCost, _txtCoins;
  UI::Ref<UI::SceneObject> _buyWrapper;
  UI::Ref<UI::SceneObject> _nextRun;  // says that a run which waits has nothing of it
  UI::Ref<UI::CButton> _buyButton;
  UI::Ref<UI::GroupedElementKeyScroll> _keyScroll;  // on all sections
  UI::Ref<UI::SceneObject> _bar;                    // there if they need more room than there is

  std::vector<Item> _items;
  size_t _active = 0;

  EDITOR(UpgradesScreen, UIScreen, _txtTitle, _descriptionText, _txtCurrent, _txtNext, _txtCost, _txtCoins, _nextRun,
         _buyWrapper, _buyButton, _keyScroll, _bar)
  BINDABLE(UpgradesScreen, UIScreen, Buy, Refuse)
};

}  // namespace Screens
