#include "client/screens/legacy_ui/input/widget_container.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/ranges.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "client/screens/legacy_ui/input/scene_input.h"
#include "client/screens/legacy_ui/input/sprite_input.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/back_key.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace KestrowLib {

using engine::PointerPhase;
using Events::GlobalEventManager;
using Extensions::MiscExt::Contains2D;
using Kestrow::SDK::Views::IsInLowerLayer;
using UITypes::InputData;
namespace Profiling = Kestrow::SDK::Profiling;

namespace {

/// Keeps what lies behind an open container from newer things there.
class ContainerTouchArea : public engine::TouchArea {
public:
    static void Describe(engine::ClassBuilder<ContainerTouchArea>& type) { type.Base<TouchArea>(); }

    bool Contains(engine::Vec3) const override {
        const auto* container = Get<WidgetContainer>();
        return container && container->EatingInput() && container->IsInputEnabled();
    }
    const engine::Renderer* ShownBy() const override {
        return Extensions::MiscExt::GetFirstOrDefault(Object().GetAllInTree<engine::Renderer>());
    }
};

/// As they are drawn: questions and messages have a layer above the popups that open after them.
bool LiesBelow(const engine::Ref<WidgetContainer>& a, const engine::Ref<WidgetContainer>& b) {
    if (a->AlwaysOnTop != b->AlwaysOnTop) return b->AlwaysOnTop;
    const auto *const popup = dynamic_cast<const Popup*>(a.Get()), *const other = dynamic_cast<const Popup*>(b.Get());
    if (popup && other && IsInLowerLayer(*popup, *other)) return true;
    if (popup && other && IsInLowerLayer(*other, *popup)) return false;
    return a->GetContainerSortingOrder() < b->GetContainerSortingOrder();
}

}  // namespace

void WidgetContainer::Describe(engine::ClassBuilder<WidgetContainer>& type) {
    type.Base<Node>()
        .Field("eatInput", &WidgetContainer::eatInput_)
        .Field("alwaysOnTop", &WidgetContainer::AlwaysOnTop)
        .Field("ignoreCanvasInput", &WidgetContainer::IgnoreCanvasInput)
        .Field("alwaysCaptureInput", &WidgetContainer::AlwaysCaptureInput);
}

// Its life

void WidgetContainer::OnAwake() {
    Node::OnAwake();
    UpdateHandlers::RegisterUpdateCallbackPriotity(*this);
}

void WidgetContainer::OnStart() {
    Node::OnStart();
    ClearInputCache();
}

void WidgetContainer::OnActiveChanged(bool enabled) {
    if (enabled) ClearInputCache();
    Node::OnActiveChanged(enabled);
}

void WidgetContainer::OnDie() {
    InputState::Current().LetGo(this);
    ClearInputCache();
    Node::OnDie();
}

// Who gets touches

void WidgetContainer::EnableInput(bool enable) {
    auto& open = InputState::Current().openWidgetContainers;
    const bool isOpen = IsInputEnabled();
    if (enable && !isOpen) {
        if (!Get<ContainerTouchArea>()) Object().Add<ContainerTouchArea>();
        open.push_back(this);
    } else if (!enable) {
        std::erase(open, this);
    }
    UpdateSortingOrder();
    if (isOpen != enable) SortContainers();
}

bool WidgetContainer::IsInputEnabled() const {
    const auto& open = InputState::Current().openWidgetContainers;
    return std::find(open.begin(), open.end(), this) != open.end();
}

void WidgetContainer::SortContainers() {
    auto& open = InputState::Current().openWidgetContainers;
    std::erase_if(open, [](const auto& container) { return !container; });
    std::stable_sort(open.begin(), open.end(), LiesBelow);
    ClearInputCache();
}

void WidgetContainer::ClearInputCache() {
    for (const auto& container : InputState::Current().openWidgetContainers)
        if (container && !container->treeEnds_)
            container->treeEnds_ = engine::RealSeconds() + INPUT_GENERATION_THRESHOLD;
}

void WidgetContainer::SetFocus(engine::SceneObject* focus) {
    if (!focus || focus->IsDestroyed()) return;
    inputFocus_ = focus;
    ClearInputCache();
}

void WidgetContainer::ClearFocus() {
    inputFocus_ = nullptr;
    ClearInputCache();
}

bool WidgetContainer::OfferBackButton() {
    const auto open = InputState::Current().openWidgetContainers;
    return std::any_of(open.rbegin(), open.rend(),
                       [](const auto& container) { return container && container->OnBackButtonPressed(); });
}

bool WidgetContainer::CheckInputs() const {
    const auto stat = Profiling::ScriptProfiler::Scope<Profiling::WidgetContainer::CheckInputStat>();
    if (IAdminMenu::Current().IsShowing() || NativeDialog::IsShowing()) return false;
    if (AlwaysCaptureInput) return true;
    const auto& open = InputState::Current().openWidgetContainers;
    const auto* controller = dynamic_cast<const GameController*>(&IGameController::Current());
    const char* reason = InputBlocked()                              ? "by Scene"
                         : controller && controller->BlockInputForAd ? "by Ad"
                         : Traveler::IsTraveling()                   ? "by Traveler"
                         : open.empty()                              ? "No containers"
                                                                     : nullptr;
    if (reason) {
        KWLog::L(CommonLogCategories::UITrackInput)("InputBlocked {0}", reason);
        return false;
    }
    for (auto container = open.rbegin(); container != open.rend(); ++container) {
        if (*container == this) return true;
        if (*container && (*container)->EatingInput()) return false;
    }
    return true;
}

void WidgetContainer::BlockInput(float seconds) { SceneInput::Block(seconds); }
void WidgetContainer::BlockInputMutex() { SceneInput::Acquire(); }
void WidgetContainer::UnblockInputMutex() { SceneInput::Release(); }
bool WidgetContainer::InputBlocked() { return SceneInput::IsBlocked(); }

// The frame

void WidgetContainer::OnUpdate() {
    Node::OnUpdate();
    const bool hasInput = CheckInputs();
    if (std::exchange(hadInput_, hasInput) && !hasInput) InputState::Current().LetGo(this);
    if (hasInput) HandleInput();
}

void WidgetContainer::HandleInput() {
    const auto stat = Profiling::ScriptProfiler::Scope<Profiling::WidgetContainer::HandleInputStat>();
    const std::optional<InputData> data = GenerateInputData();
    if (!data || IAdminMenu::Current().IsInputBlocked(data->ScreenPos)) return;
    const auto ask = [&] {
        InputValidateEvent event;
        event.InputData = *data;
        event.EventValidator = {*this, [this, data](bool isValid) {
                                    if (isValid) Dispatch(*data);
                                }};
        return event;
    };
    if (!GlobalEventManager::TriggerEventConditional<InputValidateEvent>(ask)) Dispatch(*data);
}

std::optional<InputData> WidgetContainer::GenerateInputData() const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || camera->Viewport().width <= 0 || camera->Viewport().height <= 0) return {};
    InputData data;
    if (SpriteInput::TryGetInput(data)) return data;

    auto& app = engine::Application::Current();
    auto& state = InputState::Current();
    const engine::Pointer* finger = state.FindFinger(IgnoreCanvasInput);
    const bool isLost = finger && (finger->phase == PointerPhase::Cancelled ||
                                   (finger->phase == PointerPhase::Ended && !state.IsFingerMeant()));
    if (isLost) state.LetGo();
    if (!finger || isLost) {
        state.longPressTimer = 0;
        return {};
    }
    data.ScreenPos = finger->position;
    data.WorldPos = camera->ScreenToWorld(finger->position);
    data.TouchPos = data.WorldPos.Xy();
    data.ScrollDelta = app.Get<engine::Input>().Wheel();
    data.IsDown = finger->phase == PointerPhase::Began;
    data.IsUp = finger->phase == PointerPhase::Ended;
    data.IsHeld = !data.IsUp;
    data.IsMouseMove = finger->phase == PointerPhase::Moved;

    if (data.IsUp) {
        state.longPressTimer = 0;
        state.lastUp = data.TouchPos;
        return data;
    }
    if (state.longPressTimer >= 0) {
        state.longPressTimer += app.Clock().SmoothDelta();
        data.IsLongPress = state.longPressTimer >= LONG_PRESS_THRESHOLD;
        if (data.IsLongPress) state.longPressTimer = -1;  // told once
    }
    (data.IsDown ? state.lastDown : state.lastHeld) = data.TouchPos;
    return data;
}

void WidgetContainer::Dispatch(const InputData& data) {
    InputTrace::Begin();
    InputState::Current().breakInputChain = false;
    if (InputTrace::IsOn()) InputTrace::Push(Path(), "HandleInput", &data);
    const bool isTaken = (data.IsHeld || data.IsUp) && InputTree().HandleInput(data);
    if (data.IsHeld && !isTaken)
        data.IsDown ? OnTouchBegan(data) : OnTouchMoved(data);
    else if (data.IsUp && !isTaken)
        OnTouchEnded(data);
    InputTrace::Dump();
}

UITypes::InputNode& WidgetContainer::InputTree() {
    if (tree_ && (!treeEnds_ || engine::RealSeconds() <= *treeEnds_)) return *tree_;
    treeEnds_.reset();
    tree_ = std::make_unique<UITypes::InputNode>(*this);
    return *tree_;
}

UITypes::InputHandlers WidgetContainer::GenerateInputList() {
    const bool hasFocus = bool(inputFocus_);
    auto handlers = Children::GetNearest<UITypes::IInputHandler>(hasFocus ? *inputFocus_ : Object(), 1, hasFocus);
    const auto* scene = CurrentScene::Get();
    if (const auto* everywhere = scene ? scene->GetInputProcessors() : nullptr)
        for (const auto& handler : *everywhere)
            if (handler) handlers.push_back(handler.Get());
    Widget::Sort(handlers);
    if (auto* own = Get<Widget>(); own && !hasFocus) handlers.push_back(own);
    return handlers;
}

void WidgetContainer::OnTouchBegan(const InputData& data) {
    if (InputTrace::IsOn()) InputTrace::Push(Path(), "OnTouchBegan", &data);
    GlobalEventManager::TriggerEventConditional<OnTouchBeganInputRoot>(
        [&] { return OnTouchBeganInputRoot(*this, data); });
}

void WidgetContainer::OnTouchMoved(const InputData& data) {
    if (InputTrace::IsOn()) InputTrace::Push(Path(), "OnTouchMoved", &data);
}

void WidgetContainer::OnTouchEnded(const InputData& data) {
    if (InputTrace::IsOn()) InputTrace::Push(Path(), "OnTouchEnded", &data);
    GlobalEventManager::TriggerEventConditional<OnTouchEndedInputRoot>(
        [&] { return OnTouchEndedInputRoot(*this, data); });
}

bool WidgetContainer::CheckOutside(engine::Vec2 point) const {
    const auto drawn = Extensions::MiscExt::GetBoundsList(Object());
    return std::none_of(drawn.begin(), drawn.end(), [&](const auto& each) { return Contains2D(each, point); });
}

void SortableWidgetContainer::Describe(engine::ClassBuilder<SortableWidgetContainer>& type) {
    type.Base<WidgetContainer>();
}

void SortableWidgetContainer::OnTouchEnded(const InputData& data) {
    const auto isMeant = [this](engine::Vec2 point) { return Contains2D(ContainerBounds, point); };
    const bool hasBounds = !(ContainerBounds == engine::Bounds());
    if (hasBounds && !(isMeant(InputData::LastDownTouchPos()) && isMeant(data.TouchPos))) return OnTouchOutsideEvent();
    WidgetContainer::OnTouchEnded(data);
}

void SortableWidgetContainer::OnDie() {
    WidgetContainer::OnDie();
    OnTouchOutsideEvent = nullptr;
}

}  // namespace KestrowLib
