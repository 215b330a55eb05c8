/*
 * Makes animation widgets ahead of time and switches them on and off. AnimationWidgetManager
 * copies its templates over several frames and keeps the copies inactive; StartWidget finds one by
 * type, initializes and activates it, and StopWidget deactivates it. Changes of activity reach
 * AnimationWidget::OnActiveChanged, which calls Setup or Clean and raises the matching event.
 * Between the two, a widget with inputWidgets_ has a say in which widgets get input.
 */
#include "client/screens/legacy_ui/keyed/animation_widget.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using Events::GlobalEventManager;

namespace {
KWLog::DebugLogger WidgetLog() { return KWLog::L(CommonLogCategories::AnimationWidget); }
}  // namespace

void AnimationWidget::Describe(engine::ClassBuilder<AnimationWidget>& type) {
    type.Base<Node>().Field("inputWidgets", &AnimationWidget::inputWidgets_);
}

void AnimationWidget::Initialize(const Parameters&) {
    WidgetLog()("Initialize anim widget: {0}", Object().Name());
    const auto validator = Events::ManagedListener::Of<&AnimationWidget::InputValidator>(this);
    // Switching off removes the listener, so it has to be added again before each showing.
    // HasListener keeps a repeated Initialize from adding it twice.
    if (!inputWidgets_.empty() && !GlobalEventManager::HasListener(validator))
        GlobalEventManager::AddListener(validator);
    initialized_ = true;
}

void AnimationWidget::Close() {
    WidgetLog()("Close anim widget: {0}", Object().Name());
    Object().SetActive(false);
}

void AnimationWidget::Setup() { WidgetLog()("Setup anim widget: {0}", Object().Name()); }
void AnimationWidget::Clean() { WidgetLog()("Clean anim widget: {0}", Object().Name()); }

void AnimationWidget::OnActiveChanged(bool active) {
    Node::OnActiveChanged(active);
    // Before the first Initialize a change goes no further than the base, so a fresh copy can be
    // switched off without Clean or a stop event.
    if (!initialized_) return;
    if (active) {
        Setup();
        GlobalEventManager::TriggerEvent(OnAnimationWidgetStartEvent(*this));
    } else {
        Clean();
        GlobalEventManager::RemoveListener(Events::ManagedListener::Of<&AnimationWidget::InputValidator>(this));
        GlobalEventManager::TriggerEvent(OnAnimationWidgetStopEvent(*this));
    }
}

void AnimationWidget::InputValidator(const HandleInputValidateEvent& event) const {
    const bool isPopupOpen = PopupStack::Current().visibleCount > 0;
    // With A and B listed, C gets Validate(false) while visibleCount is 0, but Validate(true) once
    // a popup is up.
    event.Validate(isPopupOpen || std::ranges::find(inputWidgets_, event.Widget) != inputWidgets_.end());
}

void AnimationSMBehaviour::OnStateEnter(engine::Animator& animator, const std::string& state, int layer) {
    if (auto* widget = animator.Get<AnimationWidget>()) widget->OnAnimStateEnter(animator, state, layer);
}
void AnimationSMBehaviour::OnStateExit(engine::Animator& animator, const std::string& state, int layer) {
    if (auto* widget = animator.Get<AnimationWidget>()) widget->OnAnimStateExit(animator, state, layer);
}

void AnimationWidgetManager::Describe(engine::ClassBuilder<AnimationWidgetManager>& type) {
    type.Base<Node>().Field("animationWidgetPrefabs", &AnimationWidgetManager::animationWidgetPrefabs_);
}

void AnimationWidgetManager::OnStart() {
    Node::OnStart();
    StartRoutine(SpawnWidgets());
}

engine::Routine AnimationWidgetManager::SpawnWidgets() {
    for (const auto& original : animationWidgetPrefabs_) {
        if (original) {
            engine::SceneObject& object = InstantiateObject(*original, &Object());
            if (auto* widget = object.Get<AnimationWidget>()) animationWidgetInstances_.emplace_back(widget);
            object.SetActive(false);
        }
        // Empty entries wait as well: three entries take three frames, whatever they hold.
        co_await engine::NextFrame();
    }
}

void AnimationWidgetManager::Start(AnimationWidget* widget, const engine::Type& type,
                                   const AnimationWidget::Parameters& setupParams) {
    // Null means that no copy of this type was found, perhaps because SpawnWidgets has yet to
    // reach it. The request is dropped, not kept for later.
    if (!widget)
        return KWLog::W(CommonLogCategories::AnimationWidget)("Unable to start anim widget of type: {0}", type.Name());
    WidgetLog()("Starting anim widget of type: {0}", type.Name());
    // Must come before Activate: on a first showing OnActiveChanged would otherwise return early,
    // with no Setup and no start event.
    widget->Initialize(setupParams);
    widget->Activate();
}

void AnimationWidgetManager::Stop(AnimationWidget* widget, const engine::Type& type) {
    if (!widget)
        return KWLog::W(CommonLogCategories::AnimationWidget)("Unable to stop anim widget of type: {0}", type.Name());
    WidgetLog()("Stopping anim widget of type: {0}", type.Name());
    widget->Object().SetActive(false);
}

}  // namespace KestrowLib
