#pragma once

#include <memory>
#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/screens/web_pages/web_view_interaction.h"
#include "engine/math/rect.h"

namespace KestrowLib {

/// A page of the web on a screen of the game, on a canvas or among older widgets:
///   webview_->Init(false, true, false);
///   webview_->OnWebViewLoadComplete += {*this, …};
///   webview_->LoadUrl("https://…", {{"Authorization", token}});
/// It is hidden until somebody shows it, and ends with its object.
class WidgetWebview : public Kestrow::SDK::Behaviour::Actor, public Kestrow::SDK::WebView::IWidgetWebView {
public:
    static void Describe(engine::ClassBuilder<WidgetWebview>& type);

    /// On a canvas: where the rectangle is.
    void Init(engine::RectTransform& rectangle, const std::string& url, const engine::Table& headers) override;
    /// On older screens. Without full screen it leaves an eighth of the screen free on each side.
    void Init(bool openLinksInExternalBrowser, bool forceFullScreen, bool hasTitleBar);
    bool IsInitialized() const override { return client_ && client_->IsInitialized(); }

    /// The headers count for this page only.
    void LoadUrl(const std::string& url, const engine::Table& headers = {});
    /// A form: "name=value&…", escaped.
    void PostUrl(const std::string& url, const std::string& postData);
    /// Where it was last sent to.
    const std::string& CurrentUrl() const { return currentUrl_; }
    /// The page that is there now, wherever it has led: ask before telling it a secret.
    std::string PageAddress() const { return client_ ? client_->PageAddress() : std::string(); }
    void EvaluateJavascript(const std::string& script, Kestrow::SDK::WebView::ScriptHandler handler) override;

    /// Changes nothing before the page has its place.
    bool Visible() const override { return visible_; }
    void SetVisible(bool visible) override;

    void SetFullScreen(bool fullScreen);
    void UpdateMargins(bool fullScreen);
    void SetDefaultMargins();
    /// In pixels from the lower left corner of the screen; `top` is the higher number.
    void SetMargins(int left, int top, int right, int bottom);
    void SetMargins(const engine::Rect& frame);
    /// Who is drawn in front of it.
    void SetSorting(const std::string& layer, std::int32_t order);

    bool Transparent() const { return transparent_; }
    void SetTransparent(bool transparent) override;
    const engine::Color& BgColor() const { return bgColor_; }
    void SetShowSpinnerWhenLoading(bool show) override;
    void SetUseWideViewport(bool wide) override;
    void SetBackButtonEnabled(bool enabled) override;
    void SetBouncesEnabled(bool enabled) override;
    void SetOpenLinksInExternalBrowser(bool external);

protected:
    void OnDie() override;

private:
    Kestrow::SDK::WebView::IWebViewClient& Client();
    void CreateWebView(bool hasTitleBar);
    void Load(const engine::WebPage::Request& request);
    void OnMessage(Kestrow::SDK::WebView::IWebViewClient& client,
                   const Kestrow::SDK::WebView::IWebViewMessage& message);

    std::shared_ptr<const engine::SceneObject> webViewTemplate_;
    IOC::ServiceBridge<Kestrow::SDK::Services::WebView::IWebViewService> service_;
    std::shared_ptr<Kestrow::SDK::WebView::IWebViewClient> client_;
    engine::Ref<engine::SceneObject> webView_;
    std::string currentUrl_;
    engine::Color bgColor_ = engine::Color::White();
    bool visible_ = false;
    bool transparent_ = false;
};

}  // namespace KestrowLib
