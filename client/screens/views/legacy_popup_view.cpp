#include "client/screens/views/legacy_popup_view.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"
#include "engine/render/sorting_layers.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Views {
namespace {

using engine::Color;
using engine::Task;
using KestrowLib::KWAnchor;
using KestrowLib::Popup;
using KestrowLib::Events::GlobalEventManager;

constexpr const char* CommonPopups = "Prefabs/Popups";
constexpr float TIMEOUT_OUTRO = 5;
constexpr float OUTRO_DURATION = 0.3f;
constexpr Color DimLightColor{0.5f, 0.5f, 0.5f, 1}, DimDarkColor{0.15f, 0.15f, 0.15f, 0.5f};
constexpr float DIM_SCALE = 2048;
constexpr Color DimColor{0, 0, 0, 0.5f};

/// The hosts that are seen, in the order in which they came.
std::vector<engine::Ref<LegacySpritePopupView>>& ActiveViews() {
    struct Hosts {
        std::vector<engine::Ref<LegacySpritePopupView>> shown;
    };
    return engine::Application::Current().Get<Hosts>().shown;
}

engine::RenderTexturePool& Pictures() { return engine::Application::Current().Get<engine::RenderTexturePool>(); }

}  // namespace

std::string LegacyPopupViewConstants::GetGamePath() { return KestrowLib::NodePopups::GameRoot(); }

// What all hosts share

void BaseLegacyPopupView::Describe(engine::ClassBuilder<BaseLegacyPopupView>& type) {
    type.Base<BaseUIView>().Field("canvas", &BaseLegacyPopupView::canvas_);
}

void BaseLegacyPopupView::OnAwake() {
    BaseUIView::OnAwake();
    GlobalEventManager::AddListener<&BaseLegacyPopupView::OnPopupClosed>(this);
    KWAnchor::OnCameraMissingEvent.AddListener<&BaseLegacyPopupView::OnKWAnchorMissingCamera>(this);
}

Task<> BaseLegacyPopupView::InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) {
    initAction_ = parameters.Get<LegacyPopupAction>("InitAction");
    onDestroy_ = parameters.Get<LegacyPopupAction>("CloseAction");
    if (const float* match = parameters.Find<float>("ScaleCanvas"); match && canvas_) canvas_->SetMatch(*match);
    const std::string path = parameters.Get<std::string>("PopupPath", CommonPopups) + "/" + popup.Name();
    const auto original = engine::Application::Current().Assets().Load<const engine::SceneObject>(
        KestrowLib::IRedirector::Current().Redirect(path));
    if (!original) throw engine::EngineException("There is no popup " + path);
    engine::SceneObject& object = KestrowLib::IOC::ActiveContainer::Instantiate(original, &Object());
    popup_ = object.Get<Popup>();
    if (!popup_ || !popup_->GetType().IsAssignableTo(popup))
        throw engine::EngineException(path + " is no " + popup.Name());
    if (const auto* place = parameters.Find<engine::Vec2>("Position")) object.Transform().SetPosition({*place, 0});
    object.SetActive(false);
    PostInstantiate();
    return Task<>::Done();
}

void BaseLegacyPopupView::ShowPopup() {
    popup_->Object().SetActive(true);
    if (const auto init = engine::Take(initAction_)) Extensions::SafeInvoke(init, *popup_);
}

void BaseLegacyPopupView::OnPopupClosed(const KestrowLib::PopupClosedEvent& event) {
    if (popup_ && event.Popup == popup_.Get()) QuitPopup();
}

Task<> BaseLegacyPopupView::QuitPopup() {
    if (std::exchange(isLeaving_, true)) return Task<>::Done();
    if (onDestroy_ && popup_) Extensions::SafeInvoke(engine::Take(onDestroy_), *popup_);
    return Quit();
}

// In front of a picture of the screen

void LegacySpritePopupView::Describe(engine::ClassBuilder<LegacySpritePopupView>& type) {
    type.Base<BaseLegacyPopupView>()
        .Inject(&LegacySpritePopupView::constants_)
        .Field("panelImage", &LegacySpritePopupView::panelImage_)
        .Field("dim", &LegacySpritePopupView::dim_)
        .Field("spriteCamera", &LegacySpritePopupView::spriteCamera_);
}

void LegacySpritePopupView::OnDie() {
    DeactivateView();
    BaseLegacyPopupView::OnDie();
}

Task<> LegacySpritePopupView::InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) {
    dimColor_ = parameters.Get<std::string>("DimStyle") == "Dark" ? DimDarkColor : DimLightColor;
    return BaseLegacyPopupView::InitializeLegacy(popup, parameters);
}

Task<> LegacySpritePopupView::ExecuteIntroAnimation() {
    auto& shown = ActiveViews();
    mainCamera_ = shown.empty() ? engine::Camera::Main() : shown.front()->mainCamera_.Get();
    if (!mainCamera_) throw engine::EngineException("Error. There is no main camera.");
    popup_->PreInit();
    PutInFront();
    shown.push_back(this);
    RefreshActiveViewStates();
    popup_->OnIntroFinished += {*this, [this](Popup&) { FixAnchors(); }};
    ShowPopup();
    popup_->OpenInView();
    return Task<>::Done();
}

/// Of the newer views, which lie in the layer of the canvas, and of the popups before it. The dim comes between.
void LegacySpritePopupView::PutInFront() {
    if (!canvas_) return;
    KestrowLib::Extensions::MiscExt::SetSortingLayerRecursively(*popup_, canvas_->SortingLayer());
    canvas_->SetSortingOrder(popup_->DefaultZ() - 1);
}

Task<> LegacySpritePopupView::ExecuteOutroAnimation() {
    if (!popup_) co_return;
    const auto isOver = std::make_shared<bool>(false);  // the popup may tell it later than anybody waits for it
    const double end = engine::TaskScheduler::Current().Clock().PreciseTime() + TIMEOUT_OUTRO;
    popup_->OnOutroFinished += {*this, [isOver](Popup&) { *isOver = true; }};
    popup_->OutroTweenDontDestroy(OUTRO_DURATION);
    const std::function<bool()> hasGone = [&] {
        return *isOver || !popup_ || engine::TaskScheduler::Current().Clock().PreciseTime() >= end;
    };
    co_await engine::Until(hasGone);
    DeactivateView();
}

void LegacySpritePopupView::DeactivateView() {
    auto& shown = ActiveViews();
    if (std::erase(shown, engine::Ref<LegacySpritePopupView>(this)) == 0) return;
    DisableCamera(shown.empty());
    RefreshActiveViewStates();
}

void LegacySpritePopupView::RefreshActiveViewStates() {
    const auto views = ActiveViews();  // one may leave meanwhile
    for (const auto& view : views)
        if (view) view->RefreshViewState(view == views.front(), view == views.back());
}

void LegacySpritePopupView::RefreshViewState(bool isFirst, bool isLast) {
    if (isFirst) EnableCamera();
    const bool hasPicture = isFirst && renderTexture_;
    if (!isFirst && spriteCamera_) spriteCamera_->Object().SetActive(false);
    if (panelImage_) panelImage_->Object().SetActive(hasPicture);
    if (dim_) dim_->Object().SetActive(!hasPicture);
    if (popup_) popup_->EnableOverlayDim(isLast);
}

/// From now on the main camera draws a picture of all that is behind the popup, and the host's camera the rest. Both
/// see the same part of the world, so that nothing moves.
void LegacySpritePopupView::EnableCamera() {
    if (!mainCamera_ || !spriteCamera_ || !panelImage_ || !canvas_ || renderTexture_) return;
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    renderTexture_ = Pictures().Take(screen.Width(), screen.Height());
    if (!renderTexture_) return;
    const engine::DrawDepth depth{engine::SortingLayers::IndexOf(canvas_->SortingLayer()), canvas_->SortingOrder()};
    mainCamera_->SetTarget(renderTexture_);
    mainCamera_->DrawOnlyBehind(depth);
    mainCamera_->Object().SetTag(constants_->GetUntaggedTag());
    spriteCamera_->DrawOnlyFrom(depth);
    spriteCamera_->Object().SetTag(constants_->GetMainCameraTag());
    spriteCamera_->Object().SetActive(true);
    panelImage_->SetSprite(engine::Sprite::Whole(renderTexture_, 1));
    panelImage_->SetColor(dimColor_);
    FollowMainCamera();
}

void LegacySpritePopupView::DisableCamera(bool isLast) {
    if (!renderTexture_) return;
    if (spriteCamera_) {
        spriteCamera_->Object().SetTag(constants_->GetUntaggedTag());
        spriteCamera_->Object().SetActive(false);
    }
    if (mainCamera_) mainCamera_->SetTarget(nullptr);
    if (mainCamera_ && isLast) {
        mainCamera_->DrawOnlyBehind({});
        mainCamera_->Object().SetTag(constants_->GetMainCameraTag());
    }
    if (panelImage_) panelImage_->SetSprite(nullptr);
    Pictures().GiveBack(std::move(renderTexture_));
}

void LegacySpritePopupView::FollowMainCamera() {
    if (!renderTexture_ || !mainCamera_ || !spriteCamera_) return;
    spriteCamera_->Transform().SetPosition(mainCamera_->Transform().Position());
    spriteCamera_->SetHalfHeight(mainCamera_->HalfHeight());
    spriteCamera_->SetLeastWidth(mainCamera_->LeastWidth());
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    if (screen.Width() == renderTexture_->Width() && screen.Height() == renderTexture_->Height()) return;
    DisableCamera(false);  // the screen was turned: its picture needs the new size
    EnableCamera();
}

/// Anchors that came before there was a camera for them: they take their places once, for the popup is where it stays.
void LegacySpritePopupView::FixAnchors() {
    for (const auto& anchor : std::exchange(anchorsToFix_, {})) {
        if (!anchor || !spriteCamera_) continue;
        anchor->SetCamera(spriteCamera_->Get<KestrowLib::SpriteCamera>());
        anchor->SetEnabled(false);
    }
}

// Over a plain dim

void LegacyPopupView::Describe(engine::ClassBuilder<LegacyPopupView>& type) { type.Base<BaseLegacyPopupView>(); }

void LegacyPopupView::PostInstantiate() {
    AddDim();
    popup_->PreInit();  // with its dim in front of the host's ground, which takes all other touches
    if (canvas_) KestrowLib::Extensions::MiscExt::SetSortingLayerRecursively(*popup_, canvas_->SortingLayer());
    for (auto* anchor : popup_->Object().GetAllInTree<KestrowLib::CameraAnchor>(true)) anchor->SetCamera(nullptr);
    InitializeAnimations(popup_->Object());
}

void LegacyPopupView::AddDim() {
    const auto drawn = popup_->Object().GetAllInTree<engine::Renderer>(true);
    engine::SceneObject& object = engine::SceneObject::Create("DimFade", popup_->Object());
    object.Transform().SetLocalScale({DIM_SCALE, DIM_SCALE, DIM_SCALE});
    auto& dim = object.Add<engine::ShapeRenderer>();
    dim.SetColor(DimColor);
    if (!drawn.empty()) dim.SetSortingLayer(drawn.front()->SortingLayer());
    dim.SetSortingOrder(-1);
}

Task<> LegacyPopupView::ExecuteIntroAnimation() {
    ShowPopup();
    popup_->OpenInView(false);
    return BaseUIView::ExecuteIntroAnimation();
}

}  // namespace Kestrow::SDK::Views
