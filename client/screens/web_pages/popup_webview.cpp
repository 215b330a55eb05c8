/*
 * Shows web pages inside popups. Open picks the way in by the scene that is on; Init then sets up
 * the popup, next the page widget, and starts the load. Whether the popup is seen hangs on
 * isWanted_ and covering_: ChangeVisibility and news of other popups change these, and
 * RefreshVisibility works out the result and applies it to page and popup together. In
 * PopupWebview the close button, a failed load, the back key and travel all end in
 * CleanUpAndClose. PopupAdWebview keeps no list of covering popups and lets messages from its page
 * decide when it is shown.
 */
#include "client/screens/web_pages/popup_webview.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/collections/dictionary_extensions.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/camera/anchors.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/back_key.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/web_view.h"

namespace KestrowLib {

using Extensions::MiscExt::GetMaxBounds;
using Kestrow::SDK::WebView::IWebViewClient;
using Kestrow::SDK::WebView::IWebViewMessage;

namespace {

/// In front of the popup's own parts, but for the close button, whose template lifts it higher.
constexpr int PageOrder = 50;
// In world units, since OnScreenSizeChanged takes it off a world position.
constexpr float CornerGap = 12;
constexpr const char* WelcomePopup = "PopupWelcome";

// The request is taken by value, so the coroutine keeps it alive while the close is awaited.
// Naming the popup's type beside the host's class leaves hosts of other popups open. The new view
// is executed only when that close has ended.
engine::Task<> ReplaceView(Kestrow::SDK::Views::ViewRequestPtr view) {
    using namespace Kestrow::SDK::Views;
    const auto views = IOC::ActiveContainer::Resolve<IUIViewService>();
    co_await views->CloseView(engine::TypeOf<LegacySpritePopupView>(), view->SubType());
    co_await view->Execute(views.Service());
}

}  // namespace

// It comes

void PopupWebview::Describe(engine::ClassBuilder<PopupWebview>& type) { type.Base<Popup>(); }

void PopupWebview::OnAwake() {
    Popup::OnAwake();
    SetupWebView();
}

// Derived classes may replace this step. buttonClose_ may stay empty, so later uses of its object
// check it first.
void PopupWebview::SetupWebView() {
    OnPopupVisibilityChanged().AddListener<&PopupWebview::OnPopupNewVisibilityChanged>(this);
    ListenToTravels();
    buttonClose_ = GetChildButton("ButtonClose");
}

void PopupWebview::Init(const std::string& url, const Options& options) {
    KWLog::L(CommonLogCategories::WebView)(":PopupWebview Init:");
    KWLog::L(CommonLogCategories::WebViewVerbose)("Init params: [{0},{1},{2},{3}]", url,
                                                  options.boundsBox ? options.boundsBox->Object().Name() : "null",
                                                  options.showDim, options.showCloseButton);
    boundsBox_ = options.boundsBox;
    ConfigurePopupSettings(options.showDim, options.showCloseButton, options.showDim && options.showCloseButton,
                           options.onClosed);
    // Sets widgetWebview_, so it has to come before the lines that use the widget.
    ConfigureWidgetWebview(options.transparent, options.fullscreen);
    widgetWebview_->SetShowSpinnerWhenLoading(true);
    enableEscapeKey_ = options.enableEscapeKey;
    // By now options.onClosed has been added to OnClosed, so it is in place for this early close
    // too. Returning here keeps the popup from being shown and the address from being loaded.
    if (!engine::WebView::MayShow(url)) {
        engine::WebView::OpenOutside(url);
        return CleanUpAndClose();
    }
    // Comes before the load, because OnLoadComplete asks for true: in the other order an
    // initialVisibility of false could undo that.
    ChangeVisibility(options.initialVisibility);
    widgetWebview_->LoadUrl(url);
}

void PopupWebview::ShowData(const engine::Table& data) {
    using Extensions::MiscExt::GetBool;
    // The defaults of Options are also the fallbacks below. The table can't set initialVisibility,
    // boundsBox or onClosed, which keep their defaults.
    Options options;
    options.transparent = GetBool(data, "transparent", options.transparent);
    options.showCloseButton = GetBool(data, "showCloseButton", options.showCloseButton);
    options.showDim = GetBool(data, "showDim", options.showDim);
    options.fullscreen = GetBool(data, "fullscreen", options.fullscreen);
    options.enableEscapeKey = GetBool(data, "enableEscapeKey", options.enableEscapeKey);
    Init(Extensions::MiscExt::GetString(data, "url"), options);
}

void PopupWebview::ConfigurePopupSettings(bool showDim, bool showCloseButton, bool blockInput, Callback onClosed) {
    ApplyDim = showDim;
    OnClosed += std::move(onClosed);
    SetEatingInput(blockInput);
    // The popup counts as lying over itself, so RefreshVisibility keeps it hidden, even if it is
    // wanted. OnPopupNewVisibilityChanged ignores news of this popup and so can't remove the
    // entry; IntroTween does.
    covering_.push_back(this);  // until it has come
    if (!buttonClose_) return;
    buttonClose_->Object().SetActive(showCloseButton);
    buttonClose_->OnTouched = Button::Callback(*this, [this](Button&) { CleanUpAndClose(); });
}

void PopupWebview::ConfigureWidgetWebview(bool transparent, bool forceFullScreen) {
    widgetWebview_ = GetChildWidget<WidgetWebview>("WidgetWebview");
    if (!widgetWebview_) throw engine::EngineException(Object().Name() + " has no WidgetWebview");
    widgetWebview_->Init(false, forceFullScreen, false);
    widgetWebview_->SetTransparent(transparent);
    // The popup decides about the back key itself, in OnBackButtonPressed.
    widgetWebview_->SetBackButtonEnabled(false);
    widgetWebview_->SetUseWideViewport(true);
    widgetWebview_->SetBouncesEnabled(false);
    // The page goes into the layer of the close button, so that the order within that layer
    // decides what is in front. With a DefaultZ() of 100 the page gets 150.
    const std::string layer = Extensions::MiscExt::GetSortingLayer(buttonClose_);
    widgetWebview_->SetSorting(layer, DefaultZ() + PageOrder);
    // The popup takes touches where it is seen.
    Extensions::MiscExt::SetSortingLayerRecursively(*widgetWebview_, layer);
    widgetWebview_->OnWebViewLoadComplete +=
        Kestrow::SDK::WebView::LoadCompleteDelegate::Of<&PopupWebview::OnLoadComplete>(this);
    widgetWebview_->OnWebViewShouldClose +=
        Kestrow::SDK::WebView::ShouldCloseDelegate::Of<&PopupWebview::OnShouldClose>(this);
}

// Each status below 400 counts as loaded, so 200 and 304 do, and 404 doesn't. Success makes the
// popup wanted even if it began hidden, and hasLoaded_ ends the time in which the back key always
// closes a popup that is shown.
void PopupWebview::OnLoadComplete(IWebViewClient&, int statusCode, const std::string& error) {
    if (statusCode < 400) {
        hasLoaded_ = true;
        KWLog::L(CommonLogCategories::WebView)(":PopupWebview OnWebViewLoadComplete: success: {0}, errorMessage: {1}",
                                               statusCode, error);
        return ChangeVisibility(true);
    }
    KWLog::F(CommonLogCategories::WebView)(":PopupWebview OnWebViewLoadComplete Error: {0}, errorMessage: {1}",
                                           statusCode, error);
    // Told before the close, while the popup is still whole for classes that override this.
    OnPageMissing();
    CleanUpAndClose();
}

void PopupWebview::OnPageMissing() {
    IToasts::Current().FireErrorToast("", ILocales::Current().Get("PopupError.ConnectionLost"));
}

// There is no animation: the popup has come as soon as this runs. Emptying covering_ drops the
// popup's own entry, and the refresh then shows it if it is wanted.
void PopupWebview::IntroTween() {
    covering_.clear();
    RefreshVisibility();
    IntroTweenFinished();
}

std::string PopupWebview::CurrentUrl() const {
    return widgetWebview_ && widgetWebview_->IsInitialized() ? widgetWebview_->CurrentUrl() : std::string();
}

// Before the page is initialized the address is dropped, not kept for later.
void PopupWebview::SetCurrentUrl(const std::string& url) {
    if (widgetWebview_ && widgetWebview_->IsInitialized()) widgetWebview_->LoadUrl(url);
}

// Others come and go

void PopupWebview::OnPopupNewVisibilityChanged(Popup& popup, bool visible) {
    KWLog::L(CommonLogCategories::WebView)(":PopupWebview OnPopupNewVisibilityChanged: popup: {0}, visible: {1}",
                                           popup.Object().Name(), visible);
    if (&popup == this || popup.GetType().Name() == WelcomePopup) return;
    // Entries whose popup is gone are dropped here as well, or they would keep the page hidden for
    // good. Taking out the popup in question first means that it is listed once at most, even if
    // it reports twice that it is visible.
    std::erase_if(covering_, [&](const auto& other) { return !other || other == &popup; });
    const bool isAbove = !Kestrow::SDK::Views::IsInLowerLayer(popup, *this);
    // If popup A above this one appears, covering_ holds A and the page hides; when A reports that
    // it is hidden, the line before has removed it and the page may return. Without a widget there
    // is no page to cover yet.
    if (visible && widgetWebview_ && isAbove) covering_.push_back(&popup);
    RefreshVisibility();
}

void PopupWebview::ChangeVisibility(bool visible) {
    KWLog::L(CommonLogCategories::WebView)(":PopupWebview: {0} ChangeVisibility changed: {1}", Object().Name(),
                                           visible);
    isWanted_ = visible;
    RefreshVisibility();
}

void PopupWebview::RefreshVisibility() {
    const bool counts = ShouldAddToPopupCount();
    // A popup that isn't counted in the stack is seen only while no counted one is visible.
    const bool visible = isWanted_ && covering_.empty() && (counts || PopupStack::Current().visibleCount == 0);
    KWLog::L(CommonLogCategories::WebView)(":PopupWebview: ChangeVisibility decided visibility: {0}", visible);
    // Drops a delayed show from an earlier refresh, which would otherwise bring the page back
    // after a later decision to hide it.
    StopAllActions();
    // Holds the values decided now, not those at the time when it runs; a newer refresh replaces
    // it through StopAllActions. Input is taken only while the popup is both seen and counted.
    const auto change = [this, visible, counts] {
        SetEatingInput(visible && counts);
        SetPopupVisible(visible);
        if (widgetWebview_) widgetWebview_->SetVisible(visible);
    };
    // Hiding is done at once, and so is any change while the popup isn't running. Only showing
    // waits, for the length of the closing animation.
    if (!visible || !IsRunning()) return change();
    // Whatever lay over it has gone by then.
    RunAction(NodeActionSequence::Create(
        {NodeActionDelay::Create(OutroAnimation.Duration), NodeActionInvoke::Create({*this, change})}));
}

void PopupWebview::SetPopupVisible(bool visible) {
    isShown_ = visible;
    if (Dim() && ApplyDim) Dim()->SetActive(visible);
    const engine::SceneObject* const page = widgetWebview_ ? &widgetWebview_->Object() : nullptr;
    for (const auto& child : Object().Children()) {
        // The page is switched by its widget's SetVisible, not through its renderers.
        if (child.get() == page) continue;
        // Only renderers are switched, the children stay active. Showing enables each renderer
        // found, also one that was disabled for another reason before.
        for (engine::Renderer* const renderer : child->GetAllInTree<engine::Renderer>(true))
            renderer->SetEnabled(visible);
    }
}

void PopupWebview::AddDim() {
    Popup::AddDim();
    if (!Dim()) return;
    // The page itself has its layer only when it comes.
    if (buttonClose_)
        Dim()->Get<engine::Renderer>()->SetSortingLayer(Extensions::MiscExt::GetSortingLayer(buttonClose_));
    // A dim that is made while the popup is hidden has to start hidden too.
    Dim()->SetActive(isShown_);
}

void PopupWebview::OnPauseChanged(bool paused) {
    Popup::OnPauseChanged(paused);
    KWLog::L(CommonLogCategories::WebView)(":PopupWebview OnApplicationPause: {0}", paused);
    // Pausing hides only the page and leaves isWanted_ alone, so the refresh on return can restore
    // what was there. If the page isn't initialized on return, the popup closes.
    if (widgetWebview_ && widgetWebview_->IsInitialized())
        paused ? widgetWebview_->SetVisible(false) : RefreshVisibility();
    else if (!paused)
        CleanUpAndClose();
}

/// Its button stays in the corner, as far as cut-outs and round corners leave that free.
void PopupWebview::OnScreenSizeChanged() {
    Popup::OnScreenSizeChanged();
    const engine::Camera* const camera = engine::Camera::Main();
    if (!buttonClose_ || !camera) return;
    const engine::Vec2 extents = GetMaxBounds(buttonClose_).size.Xy() * 0.5f;
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    const engine::Vec2 corner = camera->ScreenToWorld(screen.SafeArea().Max()).Xy();
    // With the free corner at (960, 540) and a button of 80 by 80, the extents are (40, 40) and
    // the place is (908, 488).
    const engine::Vec2 place = corner - extents - engine::Vec2{CornerGap, CornerGap};
    buttonClose_->Transform().SetPosition(place);
    // The anchor counts from the corner of the whole view, not of the safe area: with that corner
    // at (1000, 540) the offset is (-92, -52).
    if (auto* const anchor = buttonClose_->Get<CameraAnchor>()) anchor->SetOffset(place - camera->WorldView().Max());
}

// It goes

void PopupWebview::CleanUpAndClose(engine::Delegate<void()> onClosed) {
    // Added before the check below, so a callback is also taken when the popup is already closing.
    if (onClosed) OnClosed += Callback::Free([onClosed](Popup&) { onClosed(); });
    // Several causes may ask for the close, such as a failed load and then travel; only the first
    // one goes on.
    if (IsClosing()) return;
    Close();
    if (widgetWebview_) widgetWebview_->Object().Destroy();
}

void PopupWebview::OutroTween() {
    // Listeners are told while the object still exists, and are cleared so that they don't hear it
    // twice.
    OnPreDestroy.InvokeAndClear(*this);
    Object().Destroy();
}

void PopupWebview::OnTravelStart() {
    KWLog::L(CommonLogCategories::WebView)(":PopupWebview OnTravelStart:");
    CleanUpAndClose();
}

bool PopupWebview::OnShouldClose(IWebViewClient&) {
    CleanUpAndClose();
    return true;
}

bool PopupWebview::OnBackButtonPressed() {
    // The key is left to others while the popup closes or something covers it, which includes the
    // time before IntroTween.
    if (IsClosing() || !covering_.empty()) return false;
    // With enableEscapeKey_ off, a shown page that is still loading closes all the same. Once
    // loaded it stays open, and true is returned only if it is shown and takes input, which keeps
    // the key from going further.
    if (!enableEscapeKey_ && !(isShown_ && IsWaiting())) return isShown_ && EatingInput();
    CleanUpAndClose();
    return true;
}

// Where from

void PopupWebview::Open(const engine::Type& popup, Callback init,
                        const std::function<Kestrow::SDK::Views::ViewRequestPtr()>& makeView) {
    // In a scene of neither kind nothing is opened and init isn't called.
    auto* const scene = CurrentScene::Get();
    if (dynamic_cast<SpriteScene*>(scene)) {
        ClosePopup(popup);
        PopupRequest request;
        request.type = &popup;
        request.onPopupLoaded = std::move(init);
        Request(std::move(request));
    } else if (dynamic_cast<Core::ScenesLogic::Scene*>(scene)) {
        // Made only here, so the view service isn't resolved for a SpriteScene.
        const Kestrow::SDK::Views::ViewRequestPtr view = makeView();
        view->AddViewParameter("InitAction", Kestrow::SDK::Views::LegacyPopupAction(std::move(init)));
        ReplaceView(view);
    }
}

// An advert

void PopupAdWebview::Describe(engine::ClassBuilder<PopupAdWebview>& type) { type.Base<PopupWebview>(); }

// Leaves out the base's listening to other popups and its close button. The dim stays off until
// Show turns it on.
void PopupAdWebview::SetupWebView() {
    ApplyDim = false;
    ListenToTravels();
}

void PopupAdWebview::Init(const std::string& url, engine::Delegate<bool()> shouldShowAd,
                          AdAvailabilityHandler onAdAvailable) {
    widgetWebview_ = GetChildWidget<WidgetWebview>("WidgetWebview");
    widgetWebview_->Init(true, true, false);
    widgetWebview_->SetTransparent(true);
    widgetWebview_->SetBackButtonEnabled(false);
    widgetWebview_->SetShowSpinnerWhenLoading(false);
    widgetWebview_->SetUseWideViewport(true);
    widgetWebview_->SetBouncesEnabled(false);
    widgetWebview_->OnMessageReceived += Kestrow::SDK::WebView::MessageHandler::Of<&PopupAdWebview::OnMessage>(this);
    Hide();
    // Both are stored before the load starts, because messages from the page use them.
    onAdAvailable_ = std::move(onAdAvailable);
    shouldShowAd_ = std::move(shouldShowAd);
    widgetWebview_->LoadUrl(url);
}

// Shows everything at once, without RefreshVisibility and its delay. AddDim comes last because it
// takes the state of the dim from isShown_, which SetPopupVisible sets.
void PopupAdWebview::Show() {
    isWanted_ = true;  // also after a pause
    widgetWebview_->SetVisible(true);
    SetPopupVisible(true);
    SetEatingInput(true);
    ApplyDim = true;
    AddDim();
}

void PopupAdWebview::Hide() {
    isWanted_ = false;
    widgetWebview_->SetVisible(false);
    SetPopupVisible(false);
    SetEatingInput(false);
}

void PopupAdWebview::OnMessage(const std::string& path, const IWebViewMessage::Data& parameters) {
    KWLog::L(CommonLogCategories::Advertising)("Handling message from webview: {0}", path);
    if (path == "ad") return OnAd(parameters);
    if (path != "openingLinkInExternalBrowser") return;
    const auto url = parameters.find("url");
    KWLog::L(CommonLogCategories::Advertising)("Message parameters: (url: {0})",
                                               url == parameters.end() ? "" : url->second);
    CleanUpAndClose();
}

// A skip wins over a start. "skiped" with the info "noad" closes and reports false; with an info
// other than "noad" and "timeout" it closes without a report. "started" without "skip_time" gives
// -1 and may show the advert, while "started" with a "skip_time" of 5 does nothing.
void PopupAdWebview::OnAd(const IWebViewMessage::Data& parameters) {
    using Kestrow::SDK::Extensions::DictionaryExtensions::Get;
    const bool isStarted = Get(parameters, "started", false), isSkipped = Get(parameters, "skiped", false);
    const std::string info = Get(parameters, "info", std::string());
    const int skipTime = Get(parameters, "skip_time", -1);
    KWLog::L(CommonLogCategories::Advertising)(
        "Message parameters: (started: {0}), (skipped: {1}), (info: {2}), (skipTime: {3})", isStarted, isSkipped, info,
        skipTime);
    if (isSkipped) {
        CleanUpAndClose();
        if (info == "noad" || info == "timeout") onAdAvailable_(false);
    } else if (isStarted && skipTime == -1) {
        if (!shouldShowAd_ || shouldShowAd_()) {
            // Reported before the advert is shown; a refusal below is reported after the close.
            onAdAvailable_(true);
            return Show();
        }
        KWLog::W(CommonLogCategories::Advertising)("Disposing ad because we are not allowed to show ads.");
        CleanUpAndClose();
        onAdAvailable_(false);
    }
}

}  // namespace KestrowLib
