#include "client/screens/legacy_ui/input/widget.h"

#include <algorithm>

#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/ranges.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/screens/legacy_ui/input/bounds_markers.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "client/screens/legacy_ui/input/scene_input.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/shell/app/share_controller.h"
#include "engine/app/application.h"
#include "engine/render/renderer.h"

namespace KestrowLib {

using engine::Bounds;
using engine::Vec2;
using Events::GlobalEventManager;
using Extensions::MiscExt::Contains2D;
using UITypes::InputData;
using UITypes::InputNode;
namespace Profiling = Kestrow::SDK::Profiling;

namespace {

/// Where the engine's own touches meet a widget: in front of newer things it keeps them from those.
class WidgetTouchArea : public engine::TouchArea {
public:
    static void Describe(engine::ClassBuilder<WidgetTouchArea>& type) { type.Base<TouchArea>(); }

    bool Contains(engine::Vec3 world) const override {
        const Widget* widget = Get<Widget>();
        return widget && widget->HasInput && widget->IsRunning() && widget->ContainsPoint(world.Xy());
    }
    const engine::Renderer* ShownBy() const override {
        return Extensions::MiscExt::GetFirstOrDefault(Object().GetAllInTree<engine::Renderer>());
    }
};

}  // namespace

void Widget::Describe(engine::ClassBuilder<Widget>& type) {
    type.Base<Node>()
        .Field("hasInput", &Widget::HasInput)
        .Field("moveEventInside", &Widget::MoveEventInside)
        .Field("propagateTouch", &Widget::PropagateTouch)
        .Field("propagateTouchPassThrough", &Widget::PropagateTouchPassThrough)
        .Field("alwaysCaptureInput", &Widget::AlwaysCaptureInput)
        .Field("useMaxBounds", &Widget::UseMaxBounds)
        .Field("useColliderIfExists", &Widget::useCollider_)
        .Field("initialIgnoreBounds", &Widget::initialIgnoreBounds_)
        .Field("scaleBounds", &Widget::ScaleBounds)
        .Field("containsEvenIfNotVisible", &Widget::ContainsEvenIfNotVisible);
}

// Its life

void Widget::OnAwake() {
    if (!Get<engine::TouchArea>()) Object().Add<WidgetTouchArea>();
    WidgetContainer::ClearInputCache();
    Node::OnAwake();
    if (initialIgnoreBounds_) IgnoreBounds(true);
    GlobalEventManager::TriggerEventConditional<OnWidgetAwakeEvent>([this] { return OnWidgetAwakeEvent(*this); });
}

void Widget::OnActiveChanged(bool enabled) {
    if (enabled) WidgetContainer::ClearInputCache();
    Node::OnActiveChanged(enabled);
    if (!enabled && isTouching_) UnTouch();
}

void Widget::OnVisibilityChanged(bool visible) {
    Node::OnVisibilityChanged(visible);
    isSeen_ = visible;
    lastRenderedTime_ = engine::Application::Current().Clock().Time();
}

double Widget::LastRenderedTime() const {
    return isSeen_ ? engine::Application::Current().Clock().Time() : lastRenderedTime_;
}

void Widget::OnDie() {
    WidgetContainer::ClearInputCache();
    Node::OnDie();
}

// What reaches it

bool Widget::HandleInput(const InputData& data, InputNode& node) {
    const auto stat = Profiling::ScriptProfiler::Scope<Profiling::Widget::ProcessInputStat>();
    if (data.IsHeld) return HandleHeld(data, node) || InputState::Current().breakInputChain;
    if (data.IsUp) {
        node.HandleInput(data);
        if (isTouching_) OnTouchEnded(data);
    }
    return InputState::Current().breakInputChain;
}

bool Widget::HandleHeld(const InputData& data, InputNode& node) {
    if (CanHandleInput(data)) {
        bool consumed = false;
        std::shared_ptr<bool> isDue;  // an answer that comes later counts for nothing
        const auto ask = [&] {
            isDue = std::make_shared<bool>(true);
            HandleInputValidateEvent event;
            event.Widget = this;
            event.EventValidator = {*this, [&, due = std::weak_ptr(isDue)](bool isValid) {
                                        if (isValid && !due.expired()) consumed = DoHandleInput(data, node);
                                    }};
            return event;
        };
        if (!GlobalEventManager::TriggerEventConditional<HandleInputValidateEvent>(ask))
            consumed = DoHandleInput(data, node);
        return consumed;
    }
    if (isTouching_) {
        OnTouchMoved(data);
        return false;
    }
    return ShouldPropagateTouchPassThrough() && node.HandleInput(data);
}

bool Widget::DoHandleInput(const InputData& data, InputNode& node) {
    const auto stat = Profiling::ScriptProfiler::Scope<Profiling::Widget::HandleInputStat>();
    const bool isTaken = ShouldPropagateTouch() && node.HandleInput(data);
    if (isTaken && !AlwaysCaptureInput) return true;
    if (data.IsDown) {
        OnTouchBegan(data);
    } else if (isTouching_ && MoveEventInside) {
        OnTouchMoved(data);
    } else if (isTouching_ && data.IsLongPress) {
        const bool isAsked = IAdminMenu::Current().ShowsWidgetInfoOnLongPress();
        if (isAsked) ShowWidgetInfoDialog();
        if (isAsked || OnTouchLongPress(data)) UnTouch();
    }
    return isTaken;
}

void Widget::ShowWidgetInfoDialog() {
    const std::string message = Extensions::MiscExt::Fmt("Path: '{0}'", Path());
    const auto share = [message](DialogResult result) {
        if (result == DialogResult::Accept) KestrowPlugin::ShareController::Share({.text = message});
    };
    ShowDialog(Object().Name(), message, OnResult::Free(share),
               {.hasCancel = false, .locale = false, .acceptTxtBtn = "Share"});
}

bool Widget::CanHandleInput(const InputData& data) const {
    if (IsDestroyed() || !Object().IsActiveInHierarchy()) return false;
    const bool isBroken = InputState::Current().breakInputChain;
    if (HasInput && !isBroken && ContainsPoint(data.TouchPos)) return true;
    if (InputTrace::IsOn())
        InputTrace::Push(Path(), Extensions::MiscExt::Fmt("CanHandleInput false => HasInput:{0}, "
                                                          "WidgetContainer.breakInputChain:{1}, ContainsPoint:{2}",
                                                          HasInput, isBroken, ContainsPoint(data.TouchPos)));
    return false;
}

bool Widget::ShouldPropagateTouch() const { return PropagateTouch && !InputState::Current().breakInputChain; }
bool Widget::ShouldPropagateTouchPassThrough() const {
    return PropagateTouchPassThrough && !InputState::Current().breakInputChain;
}

void Widget::BlockInputMutex() { SceneInput::Acquire(); }
void Widget::UnblockInputMutex() { SceneInput::Release(); }

void Widget::BreakInputChain() { InputState::Current().breakInputChain = true; }

bool Widget::CheckInputs() const {
    for (const engine::SceneObject* above = Object().Parent(); above; above = above->Parent())
        for (const WidgetContainer* container : above->GetAll<WidgetContainer>())
            if (container->CheckInputs()) return true;
    return false;
}

void Widget::TouchUp(const engine::TouchEvent& event) {
    if (isTouching_ && event.pointer.phase != engine::PointerPhase::Ended) UnTouch();
}

// What it does with that

void Widget::Trace(const char* step, const InputData* data) const {
    if (InputTrace::IsOn()) InputTrace::Push(Path(), step, data);
}

void Widget::OnTouchBegan(const InputData& data) {
    Trace("OnTouchBegan", &data);
    isTouching_ = true;
    auto& touched = InputState::Current().touched;
    std::erase_if(touched, [](const auto& widget) { return !widget || !widget->IsTouching(); });
    touched.push_back(this);
}

void Widget::OnTouchMoved(const InputData& data) { Trace("OnTouchMoved", &data); }

bool Widget::OnTouchLongPress(const InputData& data) {
    Trace("OnLongPress", &data);
    return false;
}

void Widget::OnTouchEnded(const InputData& data) {
    Trace("OnTouchEnded", &data);
    isTouching_ = false;
}

void Widget::UnTouch() {
    Trace("UnTouch");
    isTouching_ = false;
}

// Where it is

void Widget::IgnoreBounds(bool ignore) { KestrowLib::UI::IgnoreBounds::SetIgnoreBounds(Object(), ignore); }

Bounds Widget::GetBounds() const { return Extensions::MiscExt::GetBounds(Object()); }
Bounds Widget::GetMaxBounds(const std::vector<std::string>& ignore) const {
    return Extensions::MiscExt::GetMaxBounds(Object(), ignore);
}

Bounds Widget::GetWidgetBounds() const {
    const auto* collider = useCollider_ ? Get<engine::TouchArea>() : nullptr;
    if (collider && collider->IsRunning() && collider->HasOwnSize()) return UI::BoundsOf(*collider);
    const Bounds bounds = UseMaxBounds ? GetMaxBounds() : GetBounds();
    return {bounds.center, {bounds.size.x * ScaleBounds, bounds.size.y * ScaleBounds, bounds.size.z}};
}

bool Widget::CheckContainsPoint(Vec2 point) const {
    if (!ContainsEvenIfNotVisible && !Extensions::MiscExt::IsVisible(Object())) return false;
    const auto* collider = useCollider_ ? Get<engine::TouchArea>() : nullptr;
    if (collider && collider->HasOwnSize()) return collider->Contains(point);
    return Contains2D(GetWidgetBounds(), point);
}

bool Widget::CheckInputOutside(Vec2 point) const {
    const auto drawn = Extensions::MiscExt::GetBoundsList(Object());
    return std::none_of(drawn.begin(), drawn.end(), [&](const Bounds& each) { return Contains2D(each, point); });
}

bool Widget::Contains(Vec2 point) const { return Contains2D(GetMaxBounds(), point); }

bool Widget::Intersects(const Widget& other) const { return GetBounds().Flat().Overlaps(other.GetBounds().Flat()); }

bool Widget::ContainsOther(const Widget& other) const {
    return Extensions::MiscExt::ContainsOther2D(GetBounds(), other.GetBounds());
}

bool Widget::IsNear(const Widget& other, float threshold) const {
    return (other.Transform().Position() - Transform().Position()).Length() < threshold;
}

float Widget::SqrtDistTo(Vec2 point) const {
    const Vec2 way = point - Transform().Position().Xy();
    return way.x * way.x + way.y * way.y;
}

int Widget::GetInputOrder() const {
    return IsDestroyed() ? 0 : Extensions::MiscExt::GetLowestSortingOrderInChildren(Object());
}

UITypes::InputHandlers Widget::GenerateInputList() {
    auto handlers = Children::GetNearest<UITypes::IInputHandler>(Object());
    Sort(handlers);
    return handlers;
}

void Widget::Sort(UITypes::InputHandlers& handlers) {
    std::reverse(handlers.begin(), handlers.end());  // of those with the same order the last is drawn in front
    std::stable_sort(handlers.begin(), handlers.end(),
                     [](const auto* a, const auto* b) { return a->GetInputOrder() > b->GetInputOrder(); });
}

}  // namespace KestrowLib
