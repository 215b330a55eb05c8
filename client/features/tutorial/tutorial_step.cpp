#include "client/features/tutorial/tutorial_step.h"

#include <algorithm>
#include <sstream>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/features/tutorial/step_actions.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/screens/views/screen_queue.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"

namespace Kestrow::SDK::Tutorial {
namespace {

using KestrowLib::CommonLogCategories;
using KestrowLib::KWLog;
using KestrowLib::Events::GlobalEventManager;

// Seconds.
constexpr float RestTime = 0.25f;
constexpr float LongestBlock = 10;  ///< of those that name no time
constexpr float LongestSearch = 5;
/// What hasn't answered to so many taps never will.
constexpr int MostTaps = 4;

engine::TouchSystem& Touches() { return engine::Application::Current().Get<engine::TouchSystem>(); }

}  // namespace

void TutorialStep::Describe(ClassBuilder<TutorialStep>& type) { type.Base<Actor>().Inject(&TutorialStep::views_); }

void TutorialStep::Begin(const KestrowLib::Settings::StepConfigs& config, TutorialView& view, bool isDark) {
    view_ = &view;
    view.AwaitStep();
    beginsDark_ = leavesDark_ = isDark;
    delay_ = config.Delay;
    needsAll_ = config.ConditionEvalMethod != "Or" && config.ConditionEvalMethod != "1";
    for (const engine::Table& hash : config.HashActions) {
        auto action = TutorialAction::CreateOrNull<TutorialAction>(hash, true);
        if (!ExecuteAlone(action, delay_)) actions_.push_back(std::move(action));
    }
    std::ranges::stable_sort(actions_, {}, &TutorialAction::Delay);
    for (const TutorialAction& action : actions_) {
        if (!action.AnchorName.empty() && !action.Place())
            KWLog::E(CommonLogCategories::Tutorial)("The tutorial knows no anchor {0}", action.AnchorName);
        const std::string& name = action.ReferenceWidgetName;
        if (name.empty()) continue;
        const auto known = std::ranges::find(targets_, name, [](const auto& target) { return target.place->Path(); });
        KnownTarget& target =
            known == targets_.end() ? targets_.emplace_back(std::make_shared<StepTarget>(name), false, false) : *known;
        target.isToTouch |= AsksForTouch(action);
        target.isNeeded |= NeedsTarget(action);
    }
    for (const engine::Table& hash : config.HashConditions)
        if (auto condition =
                ITutorialUICondition::Create(TutorialCondition::CreateOrNull<TutorialCondition>(hash, true)))
            conditions_.push_back(std::move(condition));
    isOver_ = false;
}

void TutorialStep::OnDie() {
    Hide(true);
    Actor::OnDie();
}

void TutorialStep::Frame() {
    if (isOver_) return;
    const float passed = engine::Application::Current().Clock().Delta();
    delay_ -= passed;
    const bool canBeSeen = delay_ <= 0 && CanBeSeen();
    if (!canBeSeen) Hide(!Views::IsSceneCovered());  // what it points at leaves before the quest moves on
    if (!canBeSeen && delay_ <= 0) TellWhatIsMissing(passed);
    if (canBeSeen && !shown_ && AreTargetsAtRest()) Show();
    if (shown_) {
        shown_->time += passed;
        RunActions();
        WatchFingers();
    }
    // All are asked: each sees for itself how the time goes by.
    const bool isTimeRunning = IsShown() || missingTime_ > LongestSearch;  // what never comes holds nobody up
    const auto met =
        std::ranges::count_if(conditions_, [&](const auto& each) { return each->Validate(isTimeRunning); });
    if (needsAll_ ? met < std::ssize(conditions_) : met == 0) return;
    isOver_ = true;
    Hide(true);
    OnFinished.InvokeSafe();
}

bool TutorialStep::CanBeSeen() {
    if (!Views::IsScreenFree(targets_.empty() ? nullptr : targets_.front().place->Find())) return false;
    const bool isSearchOver = missingTime_ > LongestSearch;
    return std::ranges::all_of(targets_, [&](const KnownTarget& target) {
        if (target.isToTouch) return CanBeTouchedIfNeeded(*target.place);
        return !target.isNeeded || isSearchOver || target.place->Find();
    });
}

bool TutorialStep::CanBeTouchedIfNeeded(StepTarget& target) const {
    if (target.FindTouched()) return true;
    const bool isUpToPlayer = std::ranges::any_of(conditions_, [](const auto& each) { return each->NeedsPlayer(); });
    return target.Find() && !(isUpToPlayer && target.AnswersTouches());
}

void TutorialStep::TellWhatIsMissing(float passed) {
    if (missingTime_ > LongestSearch || !Views::IsScreenFree(nullptr)) return;
    const auto missing = std::ranges::find_if(targets_, [](const auto& target) { return !target.place->Find(); });
    if (missing == targets_.end()) return;
    missingTime_ += passed;
    if (missingTime_ <= LongestSearch) return;
    const std::string& name = missing->place->Path();
    const std::string& type = std::ranges::find(actions_, name, &TutorialAction::ReferenceWidgetName)->Type;
    KWLog::W(CommonLogCategories::Tutorial)("Could NOT find widget {0} to execute {1}", name, type);
}

bool TutorialStep::AreTargetsAtRest() {
    std::vector<engine::Rect> areas;
    for (const auto& target : targets_) areas.push_back(target.place->Area().value_or(engine::Rect()));
    restTime_ += engine::Application::Current().Clock().Delta();
    if (std::exchange(lastAreas_, areas) != areas) restTime_ = 0;
    return restTime_ >= RestTime;
}

void TutorialStep::Show() {
    shown_ = Shown();
    view_->StandBefore(targets_.empty() ? nullptr : targets_.front().place->Find());
    view_->Darken(beginsDark_);
    for (const KnownTarget& target : targets_) {
        auto* const touched = target.isToTouch ? target.place->FindTouched() : nullptr;
        if (!touched) continue;
        shown_->touchable.push_back(touched);
        shown_->meant.push_back(target.place->Find());
    }
    if (shown_->touchable.empty()) return;
    view_->OpenOnlyFor(engine::TouchSystem::Gate::Of<&TutorialStep::IsOpenFor>(this));
    GlobalEventManager::AddListener<&TutorialStep::OnOlderWidget>(this);
    engine::Application::Current().Get<engine::Input>().OnBack(
        engine::Delegate<bool()>::Of<&TutorialStep::OnBack>(this));
}

void TutorialStep::Hide(bool isOver) {
    if (!shown_) return;
    const Shown before = std::move(*shown_);
    shown_.reset();
    restTime_ = 0;
    GlobalEventManager::RemoveListener<&TutorialStep::OnOlderWidget>(this);
    engine::Application::Current().Get<engine::Input>().RemoveOnBack(
        engine::Delegate<bool()>::Of<&TutorialStep::OnBack>(this));
    for (const auto& [area, directions] : before.frozen)
        if (area) std::tie(area->Horizontal, area->Vertical) = directions;
    for (const auto& object : before.switchedOn)
        if (object) object->SetActive(false);
    if (before.blocksPopups && views_.HasService()) views_->UnblockViews();
    if (before.blocksPopups) KestrowLib::NodePopups::StopQueuingPopups();
    if (!view_) return;
    view_->OpenOnlyFor({});
    isOver ? view_->EndStep() : view_->Clear();
}

void TutorialStep::RunActions() {
    while (shown_->actions < actions_.size() && actions_[shown_->actions].Delay <= shown_->time)
        Execute(actions_[shown_->actions++], *this);
    LightUp();
}

// What can be touched

bool TutorialStep::IsOpenFor(const SceneObject& touched) const {
    if (!shown_) return true;
    if (shown_->time < shown_->blockedUntil) return false;
    return shown_->touchable.empty() ||
           std::ranges::any_of(shown_->touchable, [&](const auto& open) { return open && IsWithin(touched, *open); });
}

/// One object takes the touches of all older widgets. A touch comes to a widget through those around it.
void TutorialStep::OnOlderWidget(const KestrowLib::HandleInputValidateEvent& event) const {
    const auto leadsTo = [&](const Ref<SceneObject>& meant) {
        const SceneObject& widget = event.Widget->Object();
        return meant && (IsWithin(widget, *meant) || IsWithin(*meant, widget));
    };
    event.Validate(!event.Widget || !shown_ || std::ranges::any_of(shown_->meant, leadsTo));
}

/// Whether something that is meant lies there.
bool TutorialStep::Answers(engine::Vec2 place) const {
    const auto* const touched = Touches().FindUnder(place);
    if (!touched || !IsOpenFor(touched->Object())) return false;
    const engine::Vec2 finger = engine::Camera::Main()->ScreenToWorld(place).Xy();
    return std::ranges::any_of(shown_->meant, [&](const auto& meant) {
        const auto area = meant ? engine::AreaOf(*meant) : std::nullopt;
        return area && area->Contains(finger);
    });
}

void TutorialStep::WatchFingers() {
    if (shown_->touchable.empty()) return;
    for (const engine::Pointer& finger : engine::Application::Current().Get<engine::Input>().Pointers()) {
        if (finger.phase != engine::PointerPhase::Began) continue;
        if (!Answers(finger.position))
            view_->TapNow();
        else if (++shown_->taps == MostTaps)
            OnBack();
        if (!shown_) return;
    }
}

/// Until the tutorial goes on, the player does without it.
bool TutorialStep::OnBack() {
    isOver_ = true;
    Hide();
    return true;
}

// What the actions do

TutorialView::Target TutorialStep::TargetOf(const std::string& name) {
    const auto found = std::ranges::find(targets_, name, [](const auto& target) { return target.place->Path(); });
    return found == targets_.end() ? nullptr : found->place;
}

void TutorialStep::Darken(const TutorialAction& dim) {
    leavesDark_ = dim.Enabled && !dim.CloseOnFinish;
    view_->Darken(dim.Enabled);
}

void TutorialStep::Light(const TutorialAction& focus) {
    std::vector<std::string> names = focus.ExtraReferences;
    names.push_back(focus.ReferenceWidgetName);
    for (const std::string& name : names) shown_->unlit.push_back({name, focus.Mask, shown_->time + LongestSearch});
    SceneObject* const list =
        focus.ScrollViewReferenceWidgetName.empty() ? nullptr : StepTarget(focus.ScrollViewReferenceWidgetName).Find();
    if (!list) return;
    for (engine::ScrollArea* const area : list->GetAllInTree<engine::ScrollArea>()) {
        shown_->frozen.push_back({area, {area->Horizontal, area->Vertical}});
        area->Horizontal = area->Vertical = false;
    }
}

/// What the player may tap as well takes touches from then on.
void TutorialStep::LightUp() {
    std::erase_if(shown_->unlit, [this](const Shown::Awaited& awaited) {
        SceneObject* const object = StepTarget(awaited.name).Find();
        if (!object) return shown_->time > awaited.until;
        if (awaited.isHole)
            view_->CutHole(object);
        else
            shown_->lifted.emplace_back(*object, view_->Layer(), TutorialView::LitOrder);
        const auto isMet = [object](const auto& each) { return each->IsMetByTapOn(*object); };
        if (!shown_->touchable.empty() && std::ranges::any_of(conditions_, isMet)) {
            shown_->touchable.push_back(object);
            shown_->meant.push_back(object);
        }
        return true;
    });
}

void TutorialStep::Raise(const TutorialAction& order) {
    Light(order);
    SceneObject* const dim = FindByPath(order.SortDimWidget);
    if (!dim)
        return KWLog::W(CommonLogCategories::Core)("Could NOT find widget {0} to execute SortOrderTutorialUIAction",
                                                   order.SortDimWidget);
    if (dim->Children().empty()) return;
    SceneObject& dark = *dim->Children().front();
    if (!dark.IsActive()) shown_->switchedOn.push_back(&dark);
    dark.SetActive(true);
}

void TutorialStep::BlockTouches(float seconds) {
    shown_->blockedUntil = shown_->time + (seconds > 0 ? seconds : LongestBlock);
    view_->OpenOnlyFor(engine::TouchSystem::Gate::Of<&TutorialStep::IsOpenFor>(this));
}

void TutorialStep::BlockPopups(const std::string* filter) {
    shown_->blocksPopups = true;
    if (dynamic_cast<KestrowLib::SpriteScene*>(KestrowLib::CurrentScene::Get()))
        KestrowLib::NodePopups::StartQueuingPopups();
    if (!filter) return;
    std::vector<std::string> names;
    std::istringstream list(*filter);
    for (std::string name; std::getline(list, name, ',');)
        if (!name.empty()) names.push_back(name);
    views_->BlockViews(names);
}

}  // namespace Kestrow::SDK::Tutorial
