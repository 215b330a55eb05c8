#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/i_web_view_service.h"
#include "engine/base/ref.h"
#include "engine/math/color.h"
#include "engine/ports/web_engine.h"

namespace engine {
class RectTransform;
class SceneObject;
class WebView;
}  // namespace engine

// Pages of the web, as the game speaks with whatever shows them on the device.

namespace Kestrow::SDK::WebView {

class IWebViewClient;

/// What a page says: "app://path?name=value".
class IWebViewMessage {
public:
    using Data = std::map<std::string, std::string>;
    virtual ~IWebViewMessage() = default;
    virtual std::string GetPath() const = 0;
    virtual Data GetData() const = 0;
    virtual std::string GetRawMessage() const = 0;
};

class WebViewMessage : public IWebViewMessage {
public:
    explicit WebViewMessage(std::string raw) : raw_(std::move(raw)) {}
    std::string GetPath() const override;
    Data GetData() const override;
    std::string GetRawMessage() const override { return raw_; }

private:
    std::string raw_;
};

/// Of a script: "0" is a success, and the data its value as JSON.
struct ScriptResult {
    std::string resultCode;
    std::string data;
};

/// Whether the page may close.
using ShouldCloseDelegate = engine::Delegate<bool(IWebViewClient& client)>;
using ReceivedMessageDelegate = engine::Delegate<void(IWebViewClient& client, const IWebViewMessage& message)>;
/// Statuses from 400 on are failures.
using LoadCompleteDelegate =
    engine::Delegate<void(IWebViewClient& client, int statusCode, const std::string& errorMessage)>;
using MessageHandler = engine::Delegate<void(const std::string& path, const IWebViewMessage::Data& parameters)>;
using ScriptHandler = engine::Delegate<void(const ScriptResult& result)>;

/// One place on the screen for pages. Whoever shows it on a screen of the game uses a WidgetWebview, which has one.
class IWebViewClient : public virtual engine::Tracked {
public:
    IWebViewClient() = default;
    IWebViewClient(const IWebViewClient&) = delete;
    IWebViewClient& operator=(const IWebViewClient&) = delete;

    /// Takes the object, a copy of a template, for its place.
    virtual IWebViewClient& Init(engine::SceneObject& webViewObject, bool hasTitleBar) = 0;
    virtual bool IsInitialized() const = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    /// Headers and a form count for this page only. Characters that an address can't have are escaped unless told not
    /// to.
    virtual void Load(const engine::WebPage::Request& request, bool skipEncoding = false) = 0;
    virtual void Stop() = 0;
    virtual void SetBouncesEnabled(bool enabled) = 0;
    virtual void SetBackButtonEnabled(bool enabled) = 0;
    virtual void SetOpenLinksInExternalBrowser(bool external) = 0;
    /// It stays where that is.
    virtual void SetReferenceRectTransform(engine::RectTransform* rectangle) = 0;
    virtual void SetFullScreen(bool fullScreen) = 0;
    /// In pixels, from the lower left corner.
    virtual void SetFrame(float x, float y, float width, float height) = 0;
    virtual void SetBackgroundColor(const engine::Color& color) = 0;
    virtual void SetShowSpinnerWhenLoading(bool show) = 0;
    virtual void SetUseWideViewPort(bool wide) = 0;
    virtual void EvaluateJavascript(const std::string& script, ScriptHandler handler) = 0;
    /// The result's code; nothing without a result.
    virtual void EvaluateJavascriptResult(const std::string& script,
                                          engine::Delegate<void(const std::optional<std::string>& code)> handler) = 0;
    /// The cookies of all pages, and all else that they kept.
    virtual void ClearCookies() = 0;
    virtual void RegisterShouldCloseDelegate(ShouldCloseDelegate handler) = 0;
    virtual void RegisterReceivedMessageDelegate(ReceivedMessageDelegate handler) = 0;
    virtual void RegisterLoadCompleteDelegate(LoadCompleteDelegate handler) = 0;
    /// The page that is there now, wherever it has led: ask before telling it a secret.
    virtual std::string PageAddress() const = 0;
    /// Who is drawn in front of it.
    virtual void SetSorting(const std::string& layer, std::int32_t order) = 0;
};

class WebViewClient : public virtual IWebViewClient {
public:
    IWebViewClient& Init(engine::SceneObject& webViewObject, bool hasTitleBar) override;
    bool IsInitialized() const override { return bool(view_); }
    void Show() override;
    void Hide() override;
    void Load(const engine::WebPage::Request& request, bool skipEncoding) override;
    void Stop() override;
    void SetBouncesEnabled(bool) override {}  // pages never do here
    void SetBackButtonEnabled(bool enabled) override;
    void SetOpenLinksInExternalBrowser(bool external) override;
    void SetReferenceRectTransform(engine::RectTransform* rectangle) override;
    void SetFullScreen(bool fullScreen) override;
    void SetFrame(float x, float y, float width, float height) override;
    void SetBackgroundColor(const engine::Color& color) override;
    void SetShowSpinnerWhenLoading(bool show) override;
    void SetUseWideViewPort(bool) override {}  // pages are always as wide as their place
    void EvaluateJavascript(const std::string& script, ScriptHandler handler) override;
    void EvaluateJavascriptResult(const std::string& script,
                                  engine::Delegate<void(const std::optional<std::string>&)> handler) override;
    void ClearCookies() override;
    void RegisterShouldCloseDelegate(ShouldCloseDelegate handler) override;
    void RegisterReceivedMessageDelegate(ReceivedMessageDelegate handler) override;
    void RegisterLoadCompleteDelegate(LoadCompleteDelegate handler) override;
    std::string PageAddress() const override;
    void SetSorting(const std::string& layer, std::int32_t order) override;

private:
    engine::Ref<engine::WebView> view_;
};

/// The client that the service container makes, one for each user.
class IWebViewComponent : public KestrowLib::IOC::IService,
                          public KestrowLib::IOC::IComponent,
                          public virtual IWebViewClient {
public:
    static void Describe(engine::ClassBuilder<IWebViewComponent>& type);
};
class WebViewComponent : public IWebViewComponent, public WebViewClient {};

}  // namespace Kestrow::SDK::WebView

namespace Kestrow::SDK::Services::WebView {

class WebViewService : public IWebViewService {
public:
    std::shared_ptr<SDK::WebView::IWebViewClient> BuildClient() override;
    void ClearCookies() override;

private:
    std::vector<std::weak_ptr<SDK::WebView::IWebViewClient>> clients_;
};

}  // namespace Kestrow::SDK::Services::WebView
