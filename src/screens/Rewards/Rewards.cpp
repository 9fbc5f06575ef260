#include "screens/Rewards/Rewards.h"

#include "core/TextUtils.h"
#include "save/ProfileManager.h"
#include "ui/Numbers.h"
#include "ui/Sounds.h"

namespace Screens {

using Core::TextUtils::HandleKey;

// --- A milestone

void Reward::Setup(const Database::Reward& row) { _reward = std::make_unique<Database::DTO::Reward>(row); }

void Reward::Render(int points) {
  _isOpen = points >= GetThreshold();
  txtThreshold->SetText(::UI::grouped(GetThreshold()));  // as the language of now has it
  animFront->ResetTrigger("open");                       // a skipped counting leaves it behind
  animFront->Play(_isOpen ? "front-open" : "front-close");

  std::vector<Database::Skill*> skills;
  if (_reward->skill) {
    skills.push_back(_reward->skill);
  } else if (!_isOpen) {
    skills.resize(static_cast<size_t>(_reward->size.Get()));  // of which nobody knows yet
  } else {
    for (const auto id : Save::getProfile().unlockedSkillsByReward.Get(_reward->Id))
      skills.push_back(Database::Skill::GetEntity(id));
  }
  for (size_t i = 0; i < cards->GetChildren().size(); ++i) {
    SceneObject& card = cards->GetChild(i);
    card.SetActive(i < skills.size());
    if (i < skills.size()) card.GetComponent<RewardSkillCard>().Render(skills[i], _isOpen ? 0 : GetThreshold());
  }
}

bool Reward::Open() {
  if (std::exchange(_isOpen, true)) return false;
  animFront->SetTrigger("open");
  return true;
}

// --- The track

namespace {

// Along the pipe, in interface units.
constexpr float START = 93;   // of who has no points
constexpr float FIRST = 196;  // the first milestone,
constexpr float STEP = 263;   // and from one to the next
constexpr float BEYOND = 96;  // the last one

float placeOf(size_t milestone) { return FIRST + STEP * static_cast<float>(milestone); }

}  // namespace

void Rewards::Setup() {
  const auto isMilestone = [](const Database::Reward& row) {  // others hold nothing, or everybody has them
    return row.threshold() > 0 && (row.skill() || row.size() > 0);
  };
  const auto comesFirst = [](Database::Reward& a, Database::Reward& b) { return a.threshold() < b.threshold(); };
  for (const Database::Reward* row : Database::Reward::FindEntities(isMilestone, comesFirst)) {
    auto& view = Engine::Instantiate(*_template, _milestones.Get()).GetComponent<Reward>();
    view.Setup(*row);
    auto& rect = view.GetComponent<Engine::Rect>();
    rect.SetAnchoredPosition({placeOf(_views.size()) - STEP / 2, 0});
    rect.SetWidth(STEP);
    _views.push_back(&view);
  }
  const float length = placeOf(_views.size()) - STEP / 2;
  _scroll->GetContent()->SetWidth(length);
  for (const auto& part : {_pipe, parallaxBack, parallaxFront}) part->SetWidth(length);
  _keyScroll->Setup();
}

void Rewards::OnScroll(glm::vec2) {
  const float place = _scroll->GetContent()->GetAnchoredPosition().x;
  parallaxBack->SetAnchoredPosition({std::round(0.5f * place), 0});
  parallaxFront->SetAnchoredPosition({std::round(0.75f * place), 0});
}

bool Rewards::On(InputRouting::BecomeActiveData& selection) {
  if (!selection.applicant || !GetUIContext() || GetUIContext()->HasPointer()) return false;
  for (size_t i = 0; i < _views.size(); ++i)
    if (selection.applicant->IsInside(_views[i]->GetObject()))
      _keyScroll->ScrollTo(placeOf(i) / _pipe->GetSize().x, false);
  return false;
}

float Rewards::PlaceOf(float points) const {
  float place = START, previous = 0;
  for (size_t i = 0; i < _views.size(); ++i) {
    const auto threshold = static_cast<float>(_views[i]->GetThreshold());
    if (points < threshold)
      return glm::mix(place, placeOf(i), std::max(0.f, points - previous) / (threshold - previous));
    place = placeOf(i);
    previous = threshold;
  }
  return place + BEYOND;
}

// `share` of the view then lies to the left of the creature.
void Rewards::MoveTo(float points, float share) {
  const float place = PlaceOf(points);
  _juice->SetWidth(place);
  tQuib->SetAnchoredPosition({place, tQuib->GetAnchoredPosition().y});
  const int whole = static_cast<int>(points);
  Core::TextVariables variables{{"points", whole}};
  _txtPoints->SetText(HandleKey("Rewards.Total", &variables));
  const auto next = std::ranges::find_if(_views, [&](const auto& view) { return view->GetThreshold() > whole; });
  if (next != _views.end()) variables["points"] = (*next)->GetThreshold() - whole;
  _txtNext->SetText(HandleKey(next == _views.end() ? "Rewards.Complete" : "Rewards.Next", &variables));
  UI::setScroll(*_scroll, *_scroll->GetContent(), 0, place - share * _scroll->GetViewport()->GetSize().x);
}

void Rewards::Render(int points) {
  for (const auto& view : _views) view->Render(points);
  MoveTo(static_cast<float>(points), 0.5f);
}

Engine::Tween Rewards::Animate(int from, int to, float seconds) {
  Engine::Tween sequence = Engine::Tween::Sequence(this).SetUnscaled();
  if (from == to) return sequence;
  const auto start = static_cast<float>(from), way = static_cast<float>(to) - start;
  const auto move = [this, start, way](float progress) {
    const float points = start + way * progress;
    MoveTo(points, 0.25f + 0.25f * progress);
    for (const auto& view : _views)
      if (static_cast<float>(view->GetThreshold()) <= points && view->Open()) UI::playSound("rewards_pb_intersection");
  };
  constexpr float PAUSE = 0.5f;
  sequence.AppendCallback([] { UI::playSound("rewards_pb_second"); });
  sequence.Append(Engine::Tween::Value<float>(this, 0, 1, seconds, move)).AppendInterval(PAUSE);
  return sequence;
}

}  // namespace Screens
