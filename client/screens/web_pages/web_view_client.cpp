/*
 * Passes what the game wants of a page on to the engine's WebView, and turns what the engine
 * reports into the types that the game's handlers take. Init comes first: without a view the
 * setters and loads do nothing, and a handler registered before it is lost. What a page says is
 * kept as raw text and parsed anew whenever its path or its data is asked for. The service at the
 * end builds clients through the container and remembers them weakly, so that it can clear cookies
 * without keeping a client alive.
 */
#include "client/screens/web_pages/web_view_client.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/web_pages/null_web_view.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"
#include "engine/ui/web_view.h"

namespace Kestrow::SDK::WebView {
namespace {

/// Pages that don't escape their data leave braces in it.
std::optional<UriExtensions::Uri> ParseMessage(const std::string& raw) {
    return UriExtensions::Uri::Parse(UriExtensions::UriUtils::EscapeWhatIsLeft(raw));
}

}  // namespace

void IWebViewComponent::Describe(engine::ClassBuilder<IWebViewComponent>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullWebViewComponent>());
}

// What pages say

std::string WebViewMessage::GetPath() const {
    const auto address = ParseMessage(raw_);
    return address ? address->authority.value_or("") + address->path : std::string();
}

IWebViewMessage::Data WebViewMessage::GetData() const {
    const auto address = ParseMessage(raw_);
    // A message that can't be parsed gives an empty map, so handlers find no names in it instead
    // of getting an error.
    return address ? UriExtensions::UriUtils::TryParseQueryArgs(*address) : Data();
}

// The client

IWebViewClient& WebViewClient::Init(engine::SceneObject& webViewObject, bool hasTitleBar) {
    // A template may bring its own WebView, which is then used; otherwise one is added. The object
    // owns it, and view_ only refers to it.
    view_ = &webViewObject.GetOrAdd<engine::WebView>();
    view_->SetTitleBar(hasTitleBar);
    return *this;
}

void WebViewClient::Show() {
    if (view_) view_->Show();
}
void WebViewClient::Hide() {
    if (view_) view_->Hide();
}

void WebViewClient::Load(const engine::WebPage::Request& request, bool skipEncoding) {
    // A request without a view is dropped, not kept for later.
    if (!view_) return;
    engine::WebPage::Request sent = request;
    if (!skipEncoding) sent.address = UriExtensions::UriUtils::EscapeWhatIsLeft(sent.address);
    view_->Load(sent);
}
void WebViewClient::Stop() {
    if (view_) view_->Stop();
}

void WebViewClient::SetBackButtonEnabled(bool enabled) {
    if (view_) view_->SetBackKey(enabled);
}
void WebViewClient::SetOpenLinksInExternalBrowser(bool external) {
    if (view_) view_->SetLinksOutside(external);
}
void WebViewClient::SetReferenceRectTransform(engine::RectTransform* rectangle) {
    if (view_) view_->Follow(rectangle);
}

void WebViewClient::SetFullScreen(bool fullScreen) {
    if (!view_) return;
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    // The frame is set before the mode changes, and only on the way in: (0, 0, 1920, 1080) on a
    // screen of that size. Leaving full screen sets no frame here, so the caller gives the page
    // its place afterwards.
    if (fullScreen && !view_->IsFullScreen()) SetFrame(0, 0, float(screen.Width()), float(screen.Height()));
    view_->SetFullScreen(fullScreen);
}
void WebViewClient::SetFrame(float x, float y, float width, float height) {
    if (view_) view_->SetArea({x, y, width, height});
}
void WebViewClient::SetSorting(const std::string& layer, std::int32_t order) {
    if (view_) view_->SetSorting(layer, order);
}

void WebViewClient::SetBackgroundColor(const engine::Color& color) {
    if (view_) view_->SetBackground(color);
}
void WebViewClient::SetShowSpinnerWhenLoading(bool show) {
    if (view_) view_->SetSpinner(show);
}

void WebViewClient::EvaluateJavascript(const std::string& script, ScriptHandler handler) {
    if (!view_) return;
    // The answer may come after this method has returned, so the lambda holds its own copy of the
    // handler. The engine's true becomes "0" and false becomes "1".
    view_->Run(script, {*this, [handler](bool success, const std::string& json) {
                            handler(ScriptResult{success ? "0" : "1", json});
                        }});
}
void WebViewClient::EvaluateJavascriptResult(const std::string& script,
                                             engine::Delegate<void(const std::optional<std::string>&)> handler) {
    // Only a missing view gives nullopt. A script that fails still gives its code "1", and the
    // JSON value is dropped in both cases.
    if (!view_) return handler(std::nullopt);
    EvaluateJavascript(script,
                       {*this, [handler](const ScriptResult& result) { handler(std::optional(result.resultCode)); }});
}

// Needs no view, so it works before Init too.
void WebViewClient::ClearCookies() { engine::WebView::ForgetPlayer(); }

void WebViewClient::RegisterShouldCloseDelegate(ShouldCloseDelegate handler) {
    if (view_) view_->OnClose({*this, [this, handler] { return handler(*this); }});
}
void WebViewClient::RegisterReceivedMessageDelegate(ReceivedMessageDelegate handler) {
    // The message lives only as long as the call: a handler that needs it later has to copy what
    // it wants.
    if (view_)
        view_->OnMessage({*this, [this, handler](const std::string& raw) { handler(*this, WebViewMessage(raw)); }});
}
void WebViewClient::RegisterLoadCompleteDelegate(LoadCompleteDelegate handler) {
    if (view_)
        view_->OnFinished(
            {*this, [this, handler](int status, const std::string& error) { handler(*this, int(status), error); }});
}

std::string WebViewClient::PageAddress() const { return view_ ? view_->Address() : std::string(); }

}  // namespace Kestrow::SDK::WebView

namespace Kestrow::SDK::Services::WebView {
namespace {

class NullWebViewService : public IWebViewService {
public:
    std::shared_ptr<SDK::WebView::IWebViewClient> BuildClient() override {
        return KestrowLib::IOC::ActiveContainer::ResolveComponent<SDK::WebView::IWebViewComponent>();
    }
    void ClearCookies() override {}
};

}  // namespace

void IWebViewService::Describe(engine::ClassBuilder<IWebViewService>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullWebViewService>());
}

std::shared_ptr<SDK::WebView::IWebViewClient> WebViewService::BuildClient() {
    const auto client = KestrowLib::IOC::ActiveContainer::ResolveComponent<SDK::WebView::IWebViewComponent>();
    // Entries of clients that are gone stay in the list until the next ClearCookies.
    clients_.push_back(std::shared_ptr<SDK::WebView::IWebViewClient>(client));
    return client;
}

void WebViewService::ClearCookies() {
    // Expired clients go first, because an empty list is what tells the last line that nobody was
    // there to do the clearing.
    std::erase_if(clients_, [](const auto& client) { return client.expired(); });
    // Runs over a copy, so that a client built meanwhile can't upset the loop. One that has died
    // since is skipped by lock.
    for (const auto& client : std::vector(clients_))
        if (const auto alive = client.lock()) alive->ClearCookies();
    if (clients_.empty()) engine::WebView::ForgetPlayer();  // all pages share them, also those to come
}

}  // namespace Kestrow::SDK::Services::WebView
