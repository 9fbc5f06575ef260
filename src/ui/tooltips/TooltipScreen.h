#pragma once
// Shows the explanation of what the pointer rests on or keys have marked, beside it and within the screen. All kinds of
// explanations share one panel, of which each uses the parts that it needs.

#include "data/Tooltips.h"
#include "ui/screens/UIScreen.h"

namespace UI {

class TooltipScreen final : public UIScreen, public Engine::IPointerHandler {
 public:
  bool IsModal() const override { return false; }
  void LateUpdate() override;
  bool OnPointerDown(const Engine::PointerEvent& event) override;

 protected:
  void Setup() override;

 private:
  using Message = Data::Messages::ShowTooltipMessage;
  struct Note {
    std::string text;
    std::optional<glm::vec4> colour;
  };

  void Show(const Message& message, std::optional<glm::vec4> area = {});  // see ShowTooltipBesideMessage
  void Refuse(const Message& message, Norvec::Entity skill);
  void HeedFingers() const;
  void Fill(Data::Components::Visuals::Tooltip& tooltip, Global::UI::TooltipType type);
  std::vector<Note> GetNotes(const Data::Components::Visuals::Tooltip& tooltip) const;
  bool HasMouse() const;
  std::string_view GetSellInfo(const Data::Components::Visuals::PlayerSkillTooltip& tooltip) const;
  void Write(Engine::Text& text, std::string_view words) const;
  float FindWidth() const;
  bool IsTooHigh() const;
  void Place(const Message& message) const;
  void PlaceBeside(glm::vec2 anchor) const;
  glm::vec2 GetRoom() const { return Engine::Rect::Of(_box->GetObject().GetParent())->GetSize(); }

  float _maxWidth = 180, _mostWidth = 342;  // of the texts, mostly and where there is little height
  Ref<Engine::Rect> _box;
  Ref<Engine::Text> _title, _description;
  Ref<SceneObject> _tags;   // a line for each
  Ref<SceneObject> _notes;  // texts

  Message _shown;
  std::optional<glm::vec4> _area;  // that it must not cover
  float _width = 0;                // that the texts have now
  glm::vec2 _room{0};              // for which it was filled

  EDITOR(TooltipScreen, UIScreen, _maxWidth, _mostWidth, _box, _title, _description, _tags, _notes)
};

}  // namespace UI
