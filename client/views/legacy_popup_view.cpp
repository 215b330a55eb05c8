/*
 * Shows a popup of the older kind inside a newer view. InitializeLegacy() loads it as an inactive
 * child, the intro opens it, its closed event leads to Quit(), and the outro waits until it has
 * gone. The visible hosts share the list Shown(), and whoever changes it calls
 * RefreshActiveViewStates(), so that only the last one has a shade.
 */
#include "client/views/legacy_popup_view.h"

#include "client/core/events/global_event_manager.h"
#include "client/core/extensions/scene_object_utilities.h"
#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/i_redirector.h"
#include "client/legacy_ui/popups/node_popups.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Views {
namespace {

using engine::Task;
using KestrowLib::Popup;
using KestrowLib::Events::GlobalEventManager;

constexpr const char* CommonPopups = "Prefabs/Popups";
constexpr float TIMEOUT_OUTRO = 5;
constexpr float OUTRO_DURATION = 0.3f;
constexpr engine::Color DimLight{0, 0, 0, 0.5f};
constexpr engine::Color DimDark{0, 0, 0, 0.85f};

/// The hosts that are seen, in the order in which they came.
std::vector<engine::Ref<LegacySpritePopupView>>& Shown() {
    // Kept by the application instead of a static variable, so the list belongs to that one
    // application.
    struct Hosts {
        std::vector<engine::Ref<LegacySpritePopupView>> shown;
    };
    return engine::Application::Current().Get<Hosts>().shown;
}

}  // namespace

std::string LegacyPopupViewConstants::GetGamePath() { return KestrowLib::NodePopups::GameRoot(); }

void LegacySpritePopupView::Describe(engine::ClassBuilder<LegacySpritePopupView>& type) {
    type.Base<BaseUIView>()
        .Field("canvas", &LegacySpritePopupView::canvas_)
        .Field("panelImage", &LegacySpritePopupView::panelImage_);
}

void LegacySpritePopupView::OnAwake() {
    BaseUIView::OnAwake();
    GlobalEventManager::AddListener<&LegacySpritePopupView::OnPopupClosed>(this);
}

// Also for a host that dies without an outro: the one below it gets its shade back. If the outro
// has removed it already, erasing does nothing.
void LegacySpritePopupView::OnDie() {
    std::erase(Shown(), engine::Ref<LegacySpritePopupView>(this));
    RefreshActiveViewStates();
    BaseUIView::OnDie();
}

Task<> LegacySpritePopupView::InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) {
    initAction_ = parameters.Get<LegacyPopupAction>("InitAction");
    onDestroy_ = parameters.Get<LegacyPopupAction>("CloseAction");
    // The prefab is named after the class: without a "PopupPath", a class Foo is looked for at
    // "Prefabs/Popups/Foo".
    const std::string path = parameters.Get<std::string>("PopupPath", CommonPopups) + "/" + popup.Name();
    const auto original = engine::Application::Current().Assets().Load<const engine::SceneObject>(
        KestrowLib::IRedirector::Current().Redirect(path));
    if (!original) throw engine::EngineException("There is no popup " + path);
    engine::SceneObject& object = KestrowLib::IOC::ActiveContainer::Instantiate(original, &Object());
    popup_ = object.Get<Popup>();
    // A prefab with another popup class fails here, before the actions of the caller get an object
    // they don't expect.
    if (!popup_ || !popup_->GetType().IsAssignableTo(popup))
        throw engine::EngineException(path + " is no " + popup.Name());
    if (const auto* place = parameters.Find<engine::Vec2>("Position")) object.Transform().SetPosition({*place, 0});
    // Stays unseen until the intro has prepared it and put it in front.
    object.SetActive(false);
    if (panelImage_) panelImage_->SetColor(parameters.Get<std::string>("DimStyle") == "Dark" ? DimDark : DimLight);
    return Task<>::Done();
}

Task<> LegacySpritePopupView::ExecuteIntroAnimation() {
    // Checked before the host enters the list, so a failure leaves no entry behind.
    if (!engine::Camera::Main()) throw engine::EngineException("Error. There is no main camera.");
    Shown().push_back(this);
    RefreshActiveViewStates();
    popup_->PreInit();
    PutInFront();
    popup_->Object().SetActive(true);
    // Taken out of the field, so it runs once: after the popup is active, and before it opens.
    if (const auto init = engine::Take(initAction_)) init(*popup_);
    popup_->OpenInView();
    return Task<>::Done();
}

/// Of the newer views, which lie in the layer of the canvas, and of the popups before it. The shade comes between.
void LegacySpritePopupView::PutInFront() {
    if (!canvas_) return;
    KestrowLib::Extensions::MiscExt::SetSortingLayerRecursively(*popup_, canvas_->SortingLayer());
    // With a DefaultZ() of 20 the shade gets 19, right behind its popup.
    canvas_->SetSortingOrder(popup_->DefaultZ() - 1);
}

Task<> LegacySpritePopupView::ExecuteOutroAnimation() {
    // The host then stays in the list until OnDie() takes it out.
    if (!popup_) co_return;
    const auto isOver = std::make_shared<bool>(false);  // the popup may tell it later than anybody waits for it
    const double end = engine::TaskScheduler::Current().Clock().PreciseTime() + TIMEOUT_OUTRO;
    // Listens before the tween starts, so that even an outro which ends at once is noticed.
    popup_->OnOutroFinished += {*this, [isOver](Popup&) { *isOver = true; }};
    popup_->OutroTweenDontDestroy(OUTRO_DURATION);
    // Three ways out: the popup says so, it has been destroyed, or five seconds have passed. The
    // last keeps a popup that never reports from holding up the view.
    const std::function<bool()> hasGone = [&] {
        return *isOver || !popup_ || engine::TaskScheduler::Current().Clock().PreciseTime() >= end;
    };
    co_await engine::Until(hasGone);
    std::erase(Shown(), engine::Ref<LegacySpritePopupView>(this));
    RefreshActiveViewStates();
}

void LegacySpritePopupView::OnPopupClosed(const KestrowLib::PopupClosedEvent& event) {
    // Every host hears of every closed popup, so it looks for its own first. The flag is set only
    // for that one, and a repeated event is ignored.
    if (event.Popup != popup_.Get() || std::exchange(isLeaving_, true)) return;
    // Before Quit(), while the popup is still there to be handed over.
    if (onDestroy_) engine::Take(onDestroy_)(*popup_);
    Quit();
}

void LegacySpritePopupView::RefreshActiveViewStates() {
    // A copy, so that the loop isn't upset when a call below changes the list. Of three hosts only
    // the third keeps shade and dim.
    const auto hosts = Shown();
    for (const auto& host : hosts) {
        const bool isInFront = host == hosts.back();
        if (!host) continue;
        if (host->panelImage_) host->panelImage_->Object().SetActive(isInFront);
        if (host->popup_) host->popup_->EnableOverlayDim(isInFront);
    }
}

}  // namespace Kestrow::SDK::Views
