#pragma once
// Shows the explanation of what the pointer rests on or keys have marked, beside it and within the screen. All kinds of
// explanations share one panel, of which each uses the parts that it needs.

#include "data/Input.h"
#include "data/Tooltips.h"
#include "ui/kit/TooltipTrigger.h"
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

  void Show(const Message& message, std::optional<Surroundings> around = {});
  void Refuse(const Message& message, Norvec::Entity skill);
  bool IsOutdated() const;
  void HeedFingers() const;
  void Fit();
  void Fill();
  std::vector<Note> GetNotes(const Data::Components::Visuals::Tooltip& tooltip) const;
  const Data::Components::InputSourceComponent& GetSource() const;
  bool HasMouse() const;
  std::string_view GetSellInfo(const Data::Components::Visuals::PlayerSkillTooltip& tooltip) const;
  void Write(Engine::Text& text, std::string_view words) const;
  void Place() const;
  glm::vec4 ToUnits(glm::vec4 fractions) const;
  std::optional<glm::vec2> FindPlace() const;
  std::optional<glm::vec2> Slide(glm::vec2 corner, int axis) const;
  glm::vec2 GetRoom() const { return Engine::Rect::Of(_box->GetObject().GetParent())->GetSize(); }

  float _maxWidth = 180, _mostWidth = 342;  // of the texts, mostly and where there is little height
  Ref<Engine::Rect> _box;
  Ref<Engine::Text> _title, _description;
  Ref<SceneObject> _tags;   // a line for each
  Ref<SceneObject> _notes;  // texts

  Message _shown;
  std::optional<Surroundings> _around;  // see ShowTooltipBesideMessage
  float _width = 0;                     // that the texts have now
  // For which it was filled.
  glm::vec2 _room{0}, _origin{0};
  Data::Components::InputSourceComponent _source;

  EDITOR(TooltipScreen, UIScreen, _maxWidth, _mostWidth, _box, _title, _description, _tags, _notes)
};

}  // namespace UI
