#include "client/screens/legacy_ui/popups/popup.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_requests.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/back_key.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

using engine::Application;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using Events::GlobalEventManager;
using UITypes::InputData;

namespace {

constexpr int DepthStep = 1000, HighestDepth = 30000, DepthAfterHighest = 3000;
constexpr const char* DimName = "DimFade";
constexpr const char* UsualLayer = "Game popups";
constexpr float DimFadeSeconds = 0.4f;
/// Beyond the edges of the screen on both sides together: a shaking camera sees no end of it.
constexpr float DimMargin = 16;

/// What a canvas shows at least on any phone that stands.
constexpr float PhoneHeight = 1280;
/// Around a popup, on both sides together.
constexpr Vec2 Margin{80, 88};

int HighestNewerScreen(PopupStack& stack) {
    int highest = 0;
    std::erase_if(stack.canvasesInFront, [](const auto& canvas) { return !canvas; });
    for (const auto& canvas : stack.canvasesInFront) highest = std::max(highest, canvas->SortingOrder());
    return highest;
}

/// In front of all others, and of newer screens. The count begins again when only low ones are left.
int DepthAbove(PopupStack& stack) {
    int highest = HighestNewerScreen(stack);
    const int next = stack.depth + DepthStep;
    if (stack.depth < HighestDepth && highest < next) return next;
    for (const auto& popup : stack.popups)
        if (popup) highest = std::max(highest, popup->DefaultZ());
    return highest < DepthAfterHighest ? DepthAfterHighest : highest + DepthStep;
}

/// Listeners that fail keep no popup from coming or going: the player could never close it.
void TellOnce(Popup::Callbacks& listeners, Popup& popup, const char* step) {
    try {
        listeners.InvokeAndClear(popup);
    } catch (...) {
        KWLog::F(CommonLogCategories::Popups, std::current_exception())("{0} crashed with e: {1}", step,
                                                                        std::current_exception());
    }
}

/// The shade behind a popup. Opaque is what the popup calls dark enough.
class PopupDim : public Node {
public:
    static void Describe(engine::ClassBuilder<PopupDim>& type) { type.Base<Node>(); }

    float Amount = 1;
    void SetOpacity(float opacity) override { Get<engine::ShapeRenderer>()->SetAlpha(opacity * Amount); }
};

}  // namespace

std::vector<engine::EnumValue> EnumNames(AnimationType*) {
    return {{"None", 0}, {"Animation_Scale", 1}, {"Animation_Fade", 2}};
}

std::vector<engine::EnumValue> EnumNames(InterpolatorType*) {
    return {{"None", 0}, {"Elastic06OutInst", 1}, {"Elastic06InInst", 2}, {"FadeInst", 3}, {"LinearInst", 4}};
}

void PopupAnimation::Describe(engine::ClassBuilder<PopupAnimation>& type) {
    type.Field("type", &PopupAnimation::Type)
        .Field("duration", &PopupAnimation::Duration)
        .Field("interpolator", &PopupAnimation::InterType);
}

Interpolator::Ptr PopupAnimation::GetInterpolator() const {
    for (const engine::EnumValue& value : EnumNames(static_cast<InterpolatorType*>(nullptr)))
        if (value.number == int(InterType)) return Interpolator::GetFromTypeName(value.name);
    return nullptr;
}

PopupStack& PopupStack::Current() { return Application::Current().Get<PopupStack>(); }

void PopupStack::PutInFront(const engine::Scene& screen) {
    const int place = std::max(depth, HighestNewerScreen(*this)) + DepthStep;
    for (const auto& root : screen.Roots())
        for (auto* canvas : root->GetAllInTree<engine::Canvas>(true)) {
            canvas->SetSortingOrder(canvas->SortingOrder() + place);
            canvasesInFront.emplace_back(canvas);
        }
}

void Popup::Describe(engine::ClassBuilder<Popup>& type) {
    type.Base<WidgetContainer>()
        .Field("closable", &Popup::Closable)
        .Field("applyDim", &Popup::ApplyDim)
        .Field("isStackable", &Popup::IsStackable)
        .Field("unloadAssetsOnClose", &Popup::UnloadAssetsOnClose)
        .Field("introAnimation", &Popup::IntroAnimation)
        .Field("outroAnimation", &Popup::OutroAnimation)
        .Field("overlyDim", &Popup::overlyDim_);
}

// It comes

void Popup::OnAwake() {
    PopupStack::Current().popups.push_back(this);
    if (!Get<SortingLayer>()) Object().Add<SortingLayer>().SetLayer(UsualLayer);
    WidgetContainer::OnAwake();
    if (auto* version = GetChildLabel("BuildVersionLabel")) version->SetText(ProjectSettings::GetGameVersionLabel());
    UpdateHandlers::RegisterUpdateCallback(*this, true);
    Application::Current().Get<engine::Input>().OnBack(engine::Delegate<bool()>::Of<&Popup::TakeBackKey>(this));
}

void Popup::PreInit() {
    PopupStack& stack = PopupStack::Current();
    stack.depth = DepthAbove(stack);
    Object().SetName(GetType().Name());
    SetDefaultZ(stack.depth);
    ownScale_ = Transform().LocalScale().x;
    Transform().SetLocalScale({FullScale(), FullScale(), 1});
    besideMiddle_ = Transform().Position() - Vec3(middle_);
    StayInTheMiddle();
    UpdateSortingOrder();
}

/// Matches look at their board, which lies beside the middle of the world.
Vec2 Popup::FindMiddle() const {
    const engine::Camera* const camera = engine::Camera::Main();
    return camera ? camera->WorldView().Center() : middle_;
}

void Popup::StayInTheMiddle() {
    middle_ = FindMiddle();
    Transform().SetPosition(besideMiddle_ + Vec3(middle_));
}

float Popup::FullScale() const {
    const auto* const area = Transform().AsRect();
    const engine::Camera* const camera = engine::Camera::Main();
    if (!area || !camera) return ownScale_;
    const float unit = ScreenUtils::CanvasUnit();
    const Vec2 size = area->Size();
    const Vec2 room = camera->WorldView().Size() / unit - (size.y < PhoneHeight ? Margin : Vec2());
    return ownScale_ * unit * std::min({1.f, room.x / size.x, room.y / size.y});
}

void Popup::Open() {
    auto* host = Kestrow::SDK::Behaviour::RoutineHost::Instance();
    if (IsDestroyed() || !host) return;
    try {
        if (DelayedPreInit()) PreInit();
        host->StartRoutine(DoOpen());
    } catch (...) {
        KWLog::F(CommonLogCategories::Popups, std::current_exception())("DoOpen crashed with e: {0}",
                                                                        std::current_exception());
    }
}

engine::Routine Popup::DoOpen() {
    if (IsClosing()) co_return;
    while (IsStackable && !IsClosing() && PopupStack::Current().visibleCount > 0) {
        KWLog::L(CommonLogCategories::PopupsStackable)("[{0}] We are stackable and waiting for '{1}' popups to close.",
                                                       Object().Name(), PopupStack::Current().visibleCount);
        Object().SetActive(false);
        co_await engine::NextFrame();
    }
    if (IsClosing()) co_return;
    if (IsStackable) Object().SetActive(true);
    isCounted_ = ShouldAddToPopupCount();
    if (isCounted_) ++PopupStack::Current().visibleCount;
    hidesMiniGame_ = AffectsMiniGame();
    if (hidesMiniGame_) SceneMutexes::Current().MiniGame.Acquire();
    GlobalEventManager::TriggerEvent(PopupOpenedEvent(*this));
    TellOnce(OnOpen, *this, "DoOpen");
    if (IsClosing()) co_return;  // whoever heard of it had no use for it
    SetOpen(true);
    if (ApplyDim) AddDim();
    EnableInput(true);
    RegisterDelegates();
}

void Popup::SetOpen(bool isOpen) {
    if (!IsClosing()) life_ = isOpen ? Life::Open : Life::Opening;
}

void Popup::OpenInView(bool playsIntro) {
    ApplyDim = false;
    SetOpen(true);
    TellOnce(OnOpen, *this, "OpenInView");
    PopupStack::Current().visibilityChanged.InvokeSafe(*this, true);
    OnPostDie += Node::Callback::Free(
        [](Node& gone) { PopupStack::Current().visibilityChanged.InvokeSafe(dynamic_cast<Popup&>(gone), false); });
    if (playsIntro) IntroTween();
    EnableInput(true);
}

NodeActionPtr Popup::MakeTween(const PopupAnimation& animation, bool comes) {
    NodeActionPtr action;
    if (animation.Type == AnimationType::Animation_Scale)
        action = NodeActionScaleTo::Create(animation.Duration, comes ? FullScale() : 0);
    else if (animation.Type == AnimationType::Animation_Fade)
        action = comes ? NodeActionFadeIn::Create(animation.Duration) : NodeActionFadeOut::Create(animation.Duration);
    else
        action = NodeActionDelay::Create(0.01f);
    if (const auto interpolator = animation.GetInterpolator()) action->SetInterpolator(interpolator);
    return action;
}

NodeActionPtr Popup::GetIntoTween() {
    if (IntroAnimation.Type == AnimationType::Animation_Scale) Transform().SetLocalScale({});
    return MakeTween(IntroAnimation, true);
}

NodeActionPtr Popup::GetOutroTween() { return MakeTween(OutroAnimation, false); }

void Popup::IntroTween() {
    intro_ = GetIntoTween()->OnFinish({*this, [this](NodeAction&) { IntroTweenFinished(); }});
    RunAction(intro_);
}

void Popup::IntroTweenFinished() {
    if (wasTurned_ && !IsClosing()) FitScreen();
    OnIntroFinished(*this);
}

// The shade

void Popup::AddDim() {
    SetOpen(false);
    const auto drawn = Object().GetAllInTree<engine::Renderer>(true);
    SceneObject& dim = SceneObject::Create(DimName);
    if (Object().Parent()) dim.SetParent(Object().Parent());
    auto& shade = dim.Add<engine::ShapeRenderer>();
    shade.SetColor({10 / 255.f, 10 / 255.f, 10 / 255.f, 0});
    if (!drawn.empty()) shade.SetSortingLayer(drawn.front()->SortingLayer());
    shade.SetSortingOrder(DefaultZ() - 1);
    dim_ = &dim;
    OnScreenSizeChanged();
    darkening_ = NodeActionFadeIn::Create(DimFadeSeconds)->OnFinish({*this, [this](NodeAction&) { SetOpen(true); }});
    auto& node = dim.Add<PopupDim>();
    node.Amount = DimAmount();
    node.RunAction(darkening_);
}

float Popup::DimAmount() const { return Settings::BaseGameSettings::Current().PopupsDimAmount; }

void Popup::RemoveDim() {
    if (!dim_) return KWLog::W(CommonLogCategories::Popups)("Popup {0} has no dim, check dim!", Object().Name());
    const auto leave = [this] { removeFromContainersDeferred_ = true; };
    const NodeActionPtr fade = NodeActionFadeOut::Create(OutroAnimation.Duration);
    Node& shade = *dim_->Get<Node>();
    shade.RunAction(NodeActionSequence::Create({fade, NodeActionInvoke::Create({*this, leave})}));
    TurnBack(shade, darkening_, *fade);
}

void Popup::OnScreenSizeChanged() {
    if (!dim_) return;
    const engine::Camera* camera = engine::Camera::Main();
    dim_->Transform().SetPosition({camera ? camera->WorldView().Center() : Vec2(), -1});
    dim_->Transform().SetLocalScale({screenSize_ + Vec2{DimMargin, DimMargin}, 1});
}

void Popup::EnableOverlayDim(bool enable) {
    if (!overlyDim_) return;
    overlyDim_->SetActive(enable);
    const auto& screen = Application::Current().Get<engine::Screen>();
    if (auto* shade = overlyDim_->Get<engine::SpriteRenderer>(); shade && enable)
        shade->SetSize({float(screen.Width()), float(screen.Height())});
}

void Popup::OnLateUpdate() {
    WidgetContainer::OnLateUpdate();
    if (std::exchange(removeFromContainersDeferred_, false)) EnableInput(false);
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const Vec2 size = camera->WorldView().Size(), change = size - screenSize_;
    if (std::abs(change.x) < 0.001f && std::abs(change.y) < 0.001f) return;
    const bool wasTurned = screenSize_ != Vec2();
    screenSize_ = size;
    OnScreenSizeChanged();
    if (!wasTurned || IsClosing()) return;
    wasTurned_ = true;
    FitScreen();
}

void Popup::FitScreen() {
    Transform().SetLocalScale({FullScale(), FullScale(), 1});
    StayInTheMiddle();
}

// It goes

void Popup::Close() {
    if (IsClosing()) return;
    DoClose(Life::Closing);
    PlayCloseSound();
}

void Popup::DoClose(Life end) {
    const bool isGone = end == Life::Gone;
    if (std::exchange(life_, end) < Life::Closing) {
        GlobalEventManager::TriggerEvent(PopupClosedEvent(*this));
        TellOnce(OnClosed, *this, "DoClose");
    }
    TellOnce(OnPreDestroy, *this, "DoClose");
    if (!isGone && !IsRunning()) {
        EnableInput(false);
        Object().Destroy();
    } else if (!isGone && ApplyDim) {
        RemoveDim();
    }
    UnregisterDelegates();
}

void Popup::TurnBack(Node& node, NodeActionPtr& coming, NodeAction& going) {
    const NodeActionPtr former = std::exchange(coming, nullptr);
    if (!former || former->HasFinished()) return;
    node.StopAction(former);
    const bool isFading = dynamic_cast<NodeActionFadeIn*>(former.get()) && dynamic_cast<NodeActionFadeOut*>(&going);
    if (isFading) going.SetAccTime((1 - former->Percent()) * going.Duration);
}

void Popup::OutroTween() {
    const auto destroy = [this] { DestroyAfterOutro(); };
    const NodeActionPtr outro = GetOutroTween();
    const bool goes = RunAction(NodeActionSequence::Create({outro, NodeActionInvoke::Create({*this, destroy})}));
    TurnBack(*this, intro_, *outro);
    if (goes) return;
    KWLog::W(CommonLogCategories::Popups)("Popup {0} failed to play outro so we will just destroy it.",
                                          Object().Name());
    DestroyAfterOutro();
}

void Popup::DestroyAfterOutro() {
    OnPreDestroy.InvokeAndClear(*this);
    Object().Destroy();
}

void Popup::OutroTweenDontDestroy(std::optional<float> overrideDuration) {
    const NodeActionPtr outro = GetOutroTween();
    outro->Duration = overrideDuration.value_or(outro->Duration);
    RunAction(outro->OnFinish({*this, [this](NodeAction&) { OnOutroFinished(*this); }}));
    TurnBack(*this, intro_, *outro);
}

void Popup::OnDie() {
    PopupStack& stack = PopupStack::Current();
    std::erase(stack.popups, this);
    WidgetContainer::OnDie();
    DoClose(Life::Gone);
    EnableInput(false);
    if (isCounted_) --stack.visibleCount;
    if (hidesMiniGame_) SceneMutexes::Current().MiniGame.Release();
    std::erase_if(stack.popups, [](const auto& popup) { return !popup; });
    if (stack.popups.empty() && PopupLoads::Count() == 0) stack.depth = 0;
    if (dim_) dim_->Destroy();
    if (UnloadAssetsOnClose) ICurrentScene::Current().UnloadUnusedAssets();
}

void Popup::ShowText(engine::TextRenderer& label, const std::string& text) {
    label.SetText(text);
    auto* const popup = Transform().AsRect();
    const auto* const box = label.Transform().AsRect();
    if (!popup || !box || label.Style().minSize <= 0) return;
    const engine::TextStyle style = label.Style();
    label.Style().size = std::exchange(label.Style().minSize, 0);
    const float missing = label.PreferredSize().y - box->Size().y;
    label.Style() = style;
    if (missing > 0) popup->SetSize(popup->Size() + Vec2{0, missing});
}

void Popup::PlayCloseSound() {
    const bool isOther = Application::Current().Random().Below(2) == 1;
    const ShoutKey key = isOther ? CommonShouterKeys::ButtonCloseAlt : CommonShouterKeys::ButtonClose;
    if (IShouter::Current().HasShout(key)) IShouter::Current().Shout(key);
}

// What the player does

bool Popup::TakeBackKey() {
    if (!IsInputEnabled() || Kestrow::SDK::Views::IsBelowAnother(*this)) return false;
    return NativeDialog::IsShowing() || OnBackButtonPressed();  // the dialog lies in front
}

/// One that wants an answer may still have a way out: its cross, or "Cancel".
bool Popup::OnBackButtonPressed() {
    if (life_ != Life::Open) return true;
    if (Closable) {
        Close();
        return true;
    }
    for (const char* const name : {"ButtonClose", "buttonClose", "ButtonCancel"}) {
        Button* const button = GetChildButton(name);
        if (!button || !button->IsRunning() || button->Disabled()) continue;
        button->OnTouched(*button);
        break;
    }
    return true;
}

bool Popup::CheckOutside(Vec2 point) const {
    using namespace Extensions::MiscExt;
    return !Contains2D(GetMaxBounds(Object(), {DimName}), point);
}

void Popup::OnTouchBegan(const InputData& data) {
    WidgetContainer::OnTouchBegan(data);
    if (Closable && life_ == Life::Open && CheckOutside(data.TouchPos)) isOutside_ = true;
}

void Popup::OnTouchEnded(const InputData& data) {
    WidgetContainer::OnTouchEnded(data);
    if (!Closable || life_ != Life::Open) return;
    const bool wasOutside = std::exchange(isOutside_, false) && CheckOutside(InputData::LastDownTouchPos());
    if (wasOutside && CheckOutside(data.TouchPos)) Close();
}

}  // namespace KestrowLib
