#include "ui/tooltips/TooltipScreen.h"

#include "data/Input.h"
#include "data/Persistence.h"
#include "data/Shop.h"
#include "data/Skills.h"
#include "engine/Log.h"
#include "engine/canvas/Palette.h"
#include "engine/canvas/Text.h"
#include "engine/device/Devices.h"
#include "ui/kit/TooltipTrigger.h"
#include "ui/tooltips/TagLines.h"
#include "worlds/WorldManager.h"

namespace UI {

using namespace Data::Components::Visuals;
using Core::TextUtils::HandleKey;
using Global::Input::Device;
using Global::UI::RelativePosition;
using Global::UI::TooltipType;

void TooltipScreen::Setup() {
  Keep(_inputWorld->Subscribe<Message>([this](const Message& message) { Show(message); }));
  Keep(_inputWorld->Subscribe<ShowTooltipBesideMessage>(
      [this](const ShowTooltipBesideMessage& message) { Show(message.shown, message.area); }));
  Keep(_inputWorld->Subscribe<Data::Messages::HideTooltipMessage>([this](const auto&) { ScreenOff(); }));
}

void TooltipScreen::Show(const Message& message, std::optional<glm::vec4> area) {
  if (!message.tooltip) return;
  if (const auto* player = dynamic_cast<const PlayerSkillTooltip*>(message.tooltip.get()))
    if (player->eSkill && !player->eSkill.GetWorld()) return Refuse(message, player->eSkill);
  ScreenOn();
  Tooltip& tooltip = *message.tooltip;
  _area = area;
  const glm::vec2 room = GetRoom();
  const bool isOther = std::exchange(_shown, message).tooltip != message.tooltip;
  if (message.firstCall || isOther || room != _room || tooltip.NeedsRebuild()) {
    const TooltipType type = message.type == TooltipType::None ? tooltip.Type() : message.type;
    _room = room;
    _width = FindWidth();
    Fill(tooltip, type);
    if (!IsTooHigh()) return Place(message);
    _width = _mostWidth;
    Fill(tooltip, type);
  }
  Place(message);
}

// Its run is over: there is nothing left that could be told of it.
void TooltipScreen::Refuse(const Message& message, Norvec::Entity skill) {
  if (message.firstCall) {
    const Norvec::World* game = Managers::WorldManager::GetWorld(Global::Worlds::GAME);
    Engine::Log::error("Couldn't show skill tooltip from a previous game. Entity: {}, current world: {}",
                       skill.ToText(), game ? game->WorldId : 0);
  }
  ScreenOff();
}

// Whoever reads it sees at once what has changed.
void TooltipScreen::LateUpdate() {
  const bool hasChanged = _shown.tooltip && _shown.tooltip->active && _shown.tooltip->NeedsRebuild();
  if (hasChanged && _box->GetObject().IsActiveInHierarchy()) Show(Message(_shown), _area);
  HeedFingers();
}

// --- A finger puts it away

// Only fingers can touch the tooltip, and not the finger that is held down to read it, in case that lies below.
void TooltipScreen::HeedFingers() const {
  const auto isBelow = [this](const Engine::Touch& touch) { return _box->Contains(touch.position); };
  _box->GetComponent<Engine::Image>().raycastTarget = Engine::Devices::lastUsed() == Engine::ControllerKind::Touch &&
                                                      std::ranges::none_of(Engine::Devices::touches(), isBelow);
}

// The finger only puts the tooltip away: nothing behind it is pressed.
bool TooltipScreen::OnPointerDown(const Engine::PointerEvent&) {
  ScreenOff();
  Engine::Devices::cancelPresses();
  Engine::Devices::restPointers();
  return true;
}

// --- What it says

// As wide as it needs, but not wider than it may be.
void TooltipScreen::Write(Engine::Text& text, std::string_view words) const {
  text.GetObject().SetActive(!words.empty());
  text.SetText(words);
  text.GetComponent<Engine::LayoutElement>().SetPreferredWidth(std::min(text.GetExtent(0).preferred, _width));
}

// What the player can't have yet is described in grey.
static bool isOutOfReach(const Tooltip& tooltip) {
  const auto* card = dynamic_cast<const SkillCardTooltip*>(&tooltip);
  const auto* secret = dynamic_cast<const SecretPanelCardTooltip*>(&tooltip);
  return (card && card->isLocked && card->location == Global::UI::SkillCardLocation::Panel) ||
         (secret && secret->grayDescription);
}

void TooltipScreen::Fill(Tooltip& tooltip, TooltipType type) {
  auto* player = dynamic_cast<PlayerSkillTooltip*>(&tooltip);
  if (player && player->eSkill.IsAlive())
    if (const auto* cost = player->eSkill.TryGet<Data::Components::Cost>()) {
      player->vars.insert_or_assign("sellCost", cost->value);
      player->dirty = true;
    }
  tooltip.Build();

  const auto* titled = dynamic_cast<const TitleDescriptionTooltip*>(&tooltip);
  const auto* skill = dynamic_cast<const SkillTooltip*>(&tooltip);
  const bool hasOnlyTags = type == TooltipType::OnlyTags, isLow = _width > _maxWidth;
  std::string description = titled && !hasOnlyTags ? titled->descriptionText : "";
  if (isLow) std::ranges::replace(description, '\n', ' ');  // few lines, but long ones
  Write(*_title, hasOnlyTags ? "" : tooltip.text);
  Write(*_description, description);
  _title->colour = skill    ? Engine::Palette::colour(fmt::format("Quality{}", std::clamp(skill->quality, 1, 5)))
                   : titled ? titled->titleColor
                            : Engine::Palette::colour("text_active");
  _description->GetComponent<Engine::PaletteColour>().SetEntry(isOutOfReach(tooltip) ? "txt_btn_mm_disabled"
                                                                                     : "SkillDescription");
  const Global::SkillType tags = skill ? skill->tags : Global::SkillType::None;
  showTags(*_tags, tags);
  _tags->SetActive(tags != Global::SkillType::None);
  _tags->GetComponent<Engine::GridLayout>().SetConstraint(Engine::GridConstraint::FixedColumns, isLow ? 4 : 2);

  const std::vector<Note> notes = hasOnlyTags ? std::vector<Note>() : GetNotes(tooltip);
  for (size_t i = 0; i < _notes->GetChildren().size(); ++i) {
    auto& line = _notes->GetChild(i).GetComponent<Engine::Text>();
    Write(line, i < notes.size() ? notes[i].text : "");
    line.colour = i < notes.size() && notes[i].colour ? *notes[i].colour : Engine::Palette::colour("text_accent");
  }
  _notes->SetActive(!notes.empty());
  Engine::Layout::rebuild(_box->GetObject());
}

// Whoever uses keys isn't told to click.
bool TooltipScreen::HasMouse() const {
  const auto& source = _inputWorld->Get<Data::Components::InputSourceComponent>();
  return source.device == Device::KeyboardMouse && source.hasPointer;
}

std::string_view TooltipScreen::GetSellInfo(const PlayerSkillTooltip& tooltip) const {
  if (HasMouse()) return tooltip.sellInfoKbmText;
  const bool isTouch = _inputWorld->Get<Data::Components::InputSourceComponent>().device == Device::Touch;
  return isTouch ? tooltip.sellInfoBinText : tooltip.sellInfoText;
}

// What else there is to know, each in a line of its own.
std::vector<TooltipScreen::Note> TooltipScreen::GetNotes(const Tooltip& tooltip) const {
  std::vector<Note> notes;
  const auto add = [&](bool holds, std::string_view key) {
    if (holds) notes.push_back({HandleKey(key, &tooltip.vars)});
  };
  const auto addPress = [&](bool holds, std::string_view key) {
    add(holds, fmt::format("{}{}", key, HasMouse() ? ".KBM" : ""));
  };
  if (const auto* own = dynamic_cast<const PlayerSkillTooltip*>(&tooltip)) {
    add(own->eSkill.IsAlive() && own->eSkill.IsEnabled<Data::Components::Stashed>(), "Skills.Tooltip.Stashed");
    notes.push_back({std::string(GetSellInfo(*own))});
  } else if (const auto* card = dynamic_cast<const SkillCardTooltip*>(&tooltip)) {
    using enum Global::UI::SkillCardLocation;
    add(card->isNew, "Skills.Tooltip.New");
    add(card->isLocked, card->location == Reward ? "Rewards.Locked" : "Skills.Tooltip.Locked");
    addPress(card->location == Panel && !card->isLocked && !card->isInDeck, "Skills.Tooltip.Add");
    addPress(card->location == Panel && card->isInDeck, "Skills.Tooltip.InDeck");
    addPress(card->location == Deck, "Skills.Tooltip.Remove");
    add(card->location == FreeSkills, card->canBeBought ? "Skills.Tooltip.Take" : "Skills.Tooltip.Full");
  } else if (const auto* secret = dynamic_cast<const SecretPanelCardTooltip*>(&tooltip)) {
    if (!secret->hideAdditionalInfo && !secret->hasMaxLevel && !secret->noteText.empty())
      notes.push_back({secret->noteText, secret->noteColor});
  }
  return notes;
}

// --- Where it stands

constexpr float GAP = 3;  // to what it must not cover, and to the sides of the screen

// Beside something there may be less room.
float TooltipScreen::FindWidth() const {
  constexpr float LEAST = 90, FRAME = 16;
  if (!_area) return _maxWidth;
  const float aside = std::floor(std::max(_area->x, 1 - _area->z) * GetRoom().x) - 2 * GAP - FRAME;
  return aside < LEAST ? _maxWidth : std::min(aside, _maxWidth);
}

// Below the area there may be room only for a low and wide one.
bool TooltipScreen::IsTooHigh() const {
  const float below = _area ? _area->y * GetRoom().y - GAP : 0;
  return _width == _maxWidth && below > _box->GetSize().y / 2 && below < _box->GetSize().y;
}

// To the right or left of the area, else below or above it.
void TooltipScreen::PlaceBeside(glm::vec2 anchor) const {
  const glm::vec2 room = GetRoom(), size = _box->GetSize();
  const glm::vec4 area = *_area * glm::vec4(room, room);
  const float right = room.x - area.z, above = room.y - area.w;
  glm::vec2 corner = anchor - size / 2.f;
  if (std::max(area.x, right) >= size.x + 2 * GAP) {
    corner.x = right >= area.x ? area.z + GAP : area.x - GAP - size.x;
  } else if (area.y >= std::min(size.y + GAP, above)) {
    corner.y = area.y - GAP - size.y;
    // Where it reaches the foot of the screen, there are buttons to the left and right, such as "Back".
    constexpr float FOOT = 32, FREE = 358;
    const float left = (room.x - FREE) / 2;
    if (corner.y < FOOT) corner.x = std::clamp(corner.x, left, std::max(left, left + FREE - size.x));
  } else {
    corner.y = area.w + GAP;
  }
  _box->SetAnchoredPosition(glm::round(glm::max(glm::min(corner, room - size - GAP), glm::vec2(GAP))));
}

void TooltipScreen::Place(const Message& message) const {
  if (_area) return PlaceBeside(message.position * GetRoom());
  constexpr float BORDER = 20;  // to the sides of the screen
  using enum RelativePosition;
  const RelativePosition side = message.relativePosition;
  const bool isLeft = side == TopLeft || side == BottomLeft;
  const bool isTouch = _inputWorld->Get<Data::Components::InputSourceComponent>().device == Device::Touch;
  const bool isBelow = !isTouch && (side == Bottom || side == BottomLeft);  // where a hand would hide it
  const bool isAbove = side == Top || side == TopLeft || (!isBelow && message.position.y < 0.5f);

  // Not under the cursor, and not under the finger.
  const glm::vec2 beside = isTouch ? glm::vec2(isLeft ? -16 : 16, isAbove ? 16 : -34) : glm::vec2(0, isAbove ? 7 : -25);

  const glm::vec2 room = GetRoom(), size = _box->GetSize();
  glm::vec2 corner = message.position * room + message.offset + beside;  // the lower left one of the panel
  if (isLeft) corner.x -= size.x;
  if (!isAbove) corner.y -= size.y;
  corner.x = std::clamp(corner.x, BORDER, std::max(BORDER, room.x - BORDER - size.x));
  corner.y = std::clamp(corner.y, 0.f, std::max(0.f, room.y - size.y));
  _box->SetAnchoredPosition(glm::round(corner));
}

}  // namespace UI
