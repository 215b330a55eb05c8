#pragma once

#include <string>
#include <vector>

#include "client/base/core/events/app_events.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/legacy_popup_view.h"
#include "client/screens/views/ui_view_service.h"
#include "client/screens/web_pages/widget_webview.h"

namespace KestrowLib {

/// A page of the web as a popup. It comes at once and shows that the page loads, steps aside while other popups are
/// seen, and closes with the page, with its button, when the page fails, and when the game travels. Pages of hosts that
/// the settings don't name open in the browser instead. Where the address is all that there is to say,
/// Utils::OpenInWebView opens one. Popups with pages of their own derive from it:
///   PopupWebview::OpenWebview<PopupStoreWebview>({*this, [](PopupStoreWebview& popup) { popup.Init(…); }});
/// The template of each has the children "WidgetWebview" and "ButtonClose".
class PopupWebview : public Popup, public IShowsData {
public:
    struct Options : WebViewOptions {
        /// Seen before the page is there, with a sign of loading.
        bool initialVisibility = true;
        engine::Transform* boundsBox = nullptr;
        Callback onClosed = {};
    };

    static void Describe(engine::ClassBuilder<PopupWebview>& type);

    void Init(const std::string& url, const Options& options);
    /// "url", and the options by their names.
    void ShowData(const engine::Table& data) override;

    /// Empty before the page has its place.
    std::string CurrentUrl() const;
    void SetCurrentUrl(const std::string& url);
    WidgetWebview* Webview() const { return widgetWebview_.Get(); }

    /// Ends the page with the popup.
    virtual void CleanUpAndClose(engine::Delegate<void()> onClosed = {});
    /// Shows it as soon as nothing lies over it, or hides it.
    virtual void ChangeVisibility(bool visible);
    bool IsShown() const { return isShown_; }

    void IntroTween() override;
    void OutroTween() override;
    /// What lies behind a page never gets the key.
    bool OnBackButtonPressed() override;

    /// In whichever scene is on. One of this class that is open closes before.
    template <class T>
    static void OpenWebview(engine::Delegate<void(T&)> init) {
        using namespace Kestrow::SDK::Views;
        const auto makeView = [] {
            return IOC::ActiveContainer::Resolve<IUIViewService>()->CreateViewRequest<LegacySpritePopupView, T>();
        };
        Open(engine::TypeOf<T>(), Callback::Free([init](Popup& popup) { init(dynamic_cast<T&>(popup)); }), makeView);
    }

protected:
    void OnAwake() override;
    void OnPauseChanged(bool paused) override;
    void OnScreenSizeChanged() override;
    void AddDim() override;

    // The steps of Init, for derived classes.

    virtual void SetupWebView();
    virtual void ConfigurePopupSettings(bool showDim, bool showCloseButton, bool blockInput, Callback onClosed);
    virtual void ConfigureWidgetWebview(bool transparent, bool forceFullScreen);
    virtual void OnTravelStart();
    virtual void OnPopupNewVisibilityChanged(Popup& popup, bool visible);
    /// The page isn't there, and the popup is about to close: tells the player who waits for it.
    virtual void OnPageMissing();
    /// The player sees nothing of the page yet: the back key always leads out of that.
    virtual bool IsWaiting() const { return !hasLoaded_; }

    void ListenToTravels() { AddEventListener<&PopupWebview::OnTravelStarted>(this); }
    /// All of it but the page.
    void SetPopupVisible(bool visible);
    engine::Ref<WidgetWebview> widgetWebview_;
    bool isWanted_ = false;  ///< it would be seen if nothing lay over it

private:
    static void Open(const engine::Type& popup, Callback init,
                     const std::function<Kestrow::SDK::Views::ViewRequestPtr()>& makeView);

    void OnTravelStarted(const Events::AppLifeCycleTravelStartedEvent&) { OnTravelStart(); }
    void OnLoadComplete(Kestrow::SDK::WebView::IWebViewClient& client, int statusCode, const std::string& error);
    bool OnShouldClose(Kestrow::SDK::WebView::IWebViewClient& client);
    void RefreshVisibility();

    std::vector<engine::Ref<Popup>> covering_;
    engine::Ref<engine::Transform> boundsBox_;
    engine::Ref<Button> buttonClose_;
    bool enableEscapeKey_ = false;
    bool hasLoaded_ = false;
    bool isShown_ = false;
};

/// A page with an advert. It stays hidden until the page says that there is one.
class PopupAdWebview : public PopupWebview {
public:
    using AdAvailabilityHandler = engine::Delegate<void(bool available)>;

    static void Describe(engine::ClassBuilder<PopupAdWebview>& type);

    /// `shouldShowAd` is asked when the advert is there; without it the advert is shown.
    void Init(const std::string& url, engine::Delegate<bool()> shouldShowAd, AdAvailabilityHandler onAdAvailable);
    void Show();
    void Hide();

protected:
    void SetupWebView() override;
    void OnTravelStart() override { onAdAvailable_(false); }
    void OnPopupNewVisibilityChanged(Popup&, bool) override {}

private:
    void OnMessage(const std::string& path, const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters);
    void OnAd(const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters);

    AdAvailabilityHandler onAdAvailable_;
    engine::Delegate<bool()> shouldShowAd_;
};

}  // namespace KestrowLib
