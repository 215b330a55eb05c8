/*
 * Gives web pages a place on a screen of the game and passes what they report to the chains that
 * others join. The client is built at first need, while the view comes from CreateWebView, with
 * which both Init methods begin. After that the setters hand their values to the client, and pages
 * are loaded through Load, which notes the address. Messages, finished loads and questions about
 * closing come back from the client to handlers registered once, and go on to OnMessageReceived,
 * OnWebViewLoadComplete and OnWebViewShouldClose.
 */
#include "client/screens/web_pages/widget_webview.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/string_utils.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {

using Kestrow::SDK::WebView::IWebViewClient;
using Kestrow::SDK::WebView::IWebViewMessage;

void WidgetWebview::Describe(engine::ClassBuilder<WidgetWebview>& type) {
    type.Base<Actor>().Inject(&WidgetWebview::service_).Field("webViewTemplate", &WidgetWebview::webViewTemplate_);
}

// Its place

IWebViewClient& WidgetWebview::Client() {
    // The service has to be injected by now. A WebViewClient built here has no view before
    // CreateWebView, and what is set on it until then has no effect.
    if (!client_) client_ = service_->BuildClient();
    return *client_;
}

void WidgetWebview::Init(engine::RectTransform& rectangle, const std::string& url, const engine::Table& headers) {
    // On a second call the view stays, and only gets the new rectangle and page.
    CreateWebView(false);
    Client().SetFullScreen(false);
    Client().SetReferenceRectTransform(&rectangle);
    LoadUrl(url, headers);
}

void WidgetWebview::Init(bool openLinksInExternalBrowser, bool forceFullScreen, bool hasTitleBar) {
    // Loads nothing: LoadUrl or PostUrl has to follow.
    CreateWebView(hasTitleBar);
    SetOpenLinksInExternalBrowser(openLinksInExternalBrowser);
    forceFullScreen ? SetFullScreen(true) : SetDefaultMargins();
}

void WidgetWebview::CreateWebView(bool hasTitleBar) {
    // The title bar is settled by the first call; later ones change nothing.
    if (webView_) return;
    webView_ = webViewTemplate_ ? &IOC::ActiveContainer::Instantiate(webViewTemplate_, &Object())
                                : &engine::SceneObject::Create("WebView", Object());
    // Has to come before the settings and handlers below, because a WebViewClient without a view
    // ignores them.
    IWebViewClient& client = Client().Init(*webView_, hasTitleBar);
    SetBouncesEnabled(true);
    SetBackButtonEnabled(true);
    SetShowSpinnerWhenLoading(true);
    SetUseWideViewport(false);
    // Once for all: whoever comes later joins the chains.
    client.RegisterReceivedMessageDelegate(
        Kestrow::SDK::WebView::ReceivedMessageDelegate::Of<&WidgetWebview::OnMessage>(this));
    client.RegisterLoadCompleteDelegate({*this, [this](IWebViewClient& loaded, int status, const std::string& error) {
                                             OnWebViewLoadComplete(loaded, int(status), error);
                                         }});
    client.RegisterShouldCloseDelegate(
        {*this, [this](IWebViewClient& closing) { return OnWebViewShouldClose(closing); }});
}

void WidgetWebview::OnDie() {
    Actor::OnDie();
    // Uses client_ itself, as Client() would build a client just to stop it. The page is stopped
    // while its object still exists.
    if (IsInitialized()) client_->Stop();
    if (webView_) webView_->Destroy();
}

void WidgetWebview::SetFullScreen(bool fullScreen) { Client().SetFullScreen(fullScreen); }

void WidgetWebview::UpdateMargins(bool fullScreen) {
    // With false the frame stays as it is; it doesn't go back to the default margins.
    if (fullScreen) SetFullScreen(true);
}

void WidgetWebview::SetDefaultMargins() {
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    const int width = screen.Width(), height = screen.Height();
    // Leaves an eighth free on every side, measured from the lower left corner, so top is the
    // larger number: 1920 x 1080 gives left 240, top 945, right 1680 and bottom 135. The size is
    // read once, so a later change of the screen needs another call.
    SetMargins(width / 8, height - height / 8, width - width / 8, height / 8);
}

void WidgetWebview::SetMargins(int left, int top, int right, int bottom) {
    // The four numbers are positions of edges, not widths of margins. Those of the default margins
    // become a frame at (240, 135) that is 1440 wide and 810 high.
    SetMargins(engine::Rect{float(left), float(bottom), float(right - left), float(top - bottom)});
}

void WidgetWebview::SetMargins(const engine::Rect& frame) {
    Client().SetFrame(frame.x, frame.y, frame.width, frame.height);
}

void WidgetWebview::SetSorting(const std::string& layer, std::int32_t order) { Client().SetSorting(layer, order); }

// Pages

void WidgetWebview::LoadUrl(const std::string& url, const engine::Table& headers) {
    KWLog::L(CommonLogCategories::WebViewVerbose)("WidgetWebview LoadURL: {0}", url);
    KWLog::L(CommonLogCategories::UI)("Loading url: {0}", url);
    engine::WebPage::Request request{.address = url};
    // Values in a table needn't be texts, but those of headers are, so each is converted. Headers
    // stay out of the log, which has the address only.
    for (const auto& [name, value] : headers) request.headers.emplace_back(name, StringUtils::ToSafeString(value));
    Load(request);
}

void WidgetWebview::PostUrl(const std::string& url, const std::string& postData) {
    KWLog::L(CommonLogCategories::UI)("Posting to url: {0}", url);
    Load({.address = url, .form = postData});
}

void WidgetWebview::Load(const engine::WebPage::Request& request) {
    // This is the address as it was asked for, before the client escapes it and before the page
    // leads elsewhere. The client's PageAddress tells where it is now.
    currentUrl_ = request.address;
    Client().Load(request);
}

void WidgetWebview::EvaluateJavascript(const std::string& script, Kestrow::SDK::WebView::ScriptHandler handler) {
    Client().EvaluateJavascript(script, std::move(handler));
}

void WidgetWebview::OnMessage(IWebViewClient& client, const IWebViewMessage& message) {
    // Only messages of this widget's own client are passed on.
    if (&client != client_.get()) return;
    KWLog::L(CommonLogCategories::UI)("Message received: {0}", message.GetRawMessage());
    OnMessageReceived(message.GetPath(), message.GetData());
}

// Looks

void WidgetWebview::SetVisible(bool visible) {
    // Before there is a view the wish isn't remembered: visible_ keeps its value.
    if (!IsInitialized()) return;
    visible_ = visible;
    visible ? client_->Show() : client_->Hide();
}

void WidgetWebview::SetTransparent(bool transparent) {
    transparent_ = transparent;
    // Transparency is a matter of the background color alone: the default color or white.
    bgColor_ = transparent ? engine::Color() : engine::Color::White();
    Client().SetBackgroundColor(bgColor_);
}

void WidgetWebview::SetShowSpinnerWhenLoading(bool show) { Client().SetShowSpinnerWhenLoading(show); }
// WebViewClient ignores this one and SetBouncesEnabled; they count only for other kinds of client.
void WidgetWebview::SetUseWideViewport(bool wide) { Client().SetUseWideViewPort(wide); }
void WidgetWebview::SetBackButtonEnabled(bool enabled) { Client().SetBackButtonEnabled(enabled); }
void WidgetWebview::SetBouncesEnabled(bool enabled) { Client().SetBouncesEnabled(enabled); }
void WidgetWebview::SetOpenLinksInExternalBrowser(bool external) { Client().SetOpenLinksInExternalBrowser(external); }

}  // namespace KestrowLib
