#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/react/callback_chain.h"
#include "client/screens/web_pages/web_view_client.h"

namespace Kestrow::SDK::WebView {

/// Handlers that decide together whether a page may close: it does when all of them say so.
class ShouldCloseChain {
public:
    ShouldCloseChain& operator+=(ShouldCloseDelegate handler) {
        handlers_.push_back(std::move(handler));
        return *this;
    }
    void Remove(const ShouldCloseDelegate& handler) { std::erase(handlers_, handler); }
    bool operator()(IWebViewClient& client) const;

private:
    std::vector<ShouldCloseDelegate> handlers_;
};

/// A page on a screen of the game, as those who talk with it see it; see KestrowLib::WidgetWebview.
class IWidgetWebView : public virtual engine::Tracked {
public:
    virtual bool IsInitialized() const = 0;
    /// On a canvas: where the rectangle is.
    virtual void Init(engine::RectTransform& rectangle, const std::string& url, const engine::Table& headers) = 0;
    /// The game shows through where the page has nothing.
    virtual void SetTransparent(bool transparent) = 0;
    virtual void SetShowSpinnerWhenLoading(bool show) = 0;
    virtual void SetUseWideViewport(bool wide) = 0;
    virtual bool Visible() const = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual void SetBackButtonEnabled(bool enabled) = 0;
    virtual void SetBouncesEnabled(bool enabled) = 0;
    virtual void EvaluateJavascript(const std::string& script, ScriptHandler handler) = 0;

    React::CallbackChain<const std::string& /*path*/, const IWebViewMessage::Data&> OnMessageReceived;
    React::CallbackChain<IWebViewClient&, int /*status*/, const std::string& /*error*/> OnWebViewLoadComplete;
    ShouldCloseChain OnWebViewShouldClose;
};

}  // namespace Kestrow::SDK::WebView

namespace Kestrow::SDK::Services::WebView {

/// Talks with the scripts of a page in events, each with a name and data:
///   interaction_ = interactions_->BuildInteraction(*webview);
///   interaction_->SubscribeEvent("buy", {*this, [this](const std::string&, const engine::Table& data) { … }});
///   interaction_->SendEvent("balance", {{"coins", 500}}, {*this, [](bool arrived) { … }});
class IWebViewInteraction : public virtual engine::Tracked {
public:
    using EventCallback = engine::Delegate<void(const std::string& eventUid, const engine::Table& data)>;
    using Completed = engine::Delegate<void(bool success)>;

    /// One for each event: a later one replaces it.
    virtual void SubscribeEvent(const std::string& eventUid, EventCallback callback) = 0;
    /// Called back once, with whether the page has taken it. Never, when the page is gone before it has answered.
    virtual void SendEvent(const std::string& eventUid, const engine::Table& data, Completed onCompleted) = 0;
    virtual void Destroy() = 0;
};

/// What comes from the page; how it is answered is up to the platform.
class GenericWebViewInteraction : public IWebViewInteraction {
public:
    explicit GenericWebViewInteraction(SDK::WebView::IWidgetWebView& widget);

    /// The page's scripts are ready.
    bool Initialized() const { return initialized_; }
    void SubscribeEvent(const std::string& eventUid, EventCallback callback) override {
        callbacks_[eventUid] = std::move(callback);
    }
    void Destroy() override;

protected:
    SDK::WebView::IWidgetWebView* Widget() const { return widget_.Get(); }
    /// The page answers a script.
    virtual void ProcessEvalMessage(const engine::Table& /*data*/) {}
    /// The page keeps what it has to say until it is asked for the next one.
    virtual void AskForNextMessage() {}

private:
    void OnMessage(const std::string& path, const SDK::WebView::IWebViewMessage::Data& parameters);
    void Process(const std::string& eventUid, const engine::Table& data);

    engine::Ref<SDK::WebView::IWidgetWebView> widget_;
    std::map<std::string, EventCallback> callbacks_;
    bool initialized_ = false;
};

/// With pages that have the script object KwWebview.
class NativeWebViewInteraction : public GenericWebViewInteraction {
public:
    explicit NativeWebViewInteraction(SDK::WebView::IWidgetWebView& widget);

    void SendEvent(const std::string& eventUid, const engine::Table& data, Completed onCompleted) override;

protected:
    void ProcessEvalMessage(const engine::Table& data) override;
    void AskForNextMessage() override;

private:
    /// `name` is what the log has: the code may hold secrets. Answers the zone, or nothing when it can't run.
    std::string RunJavascript(const std::string& name, const std::string& code, Completed onCompleted);
    void RunZoneCallback(const std::string& zoneId, bool success);
    bool Detach(SDK::WebView::IWebViewClient& client);

    std::map<std::string, Completed> zones_;  ///< scripts that the page hasn't answered yet
};

class IWebViewInteractionService : public KestrowLib::IOC::IService {
public:
    virtual std::shared_ptr<IWebViewInteraction> BuildInteraction(SDK::WebView::IWidgetWebView& widget) = 0;
};

class NativeWebViewInteractionService : public IWebViewInteractionService {
public:
    std::shared_ptr<IWebViewInteraction> BuildInteraction(SDK::WebView::IWidgetWebView& widget) override {
        return std::make_shared<NativeWebViewInteraction>(widget);
    }
};

}  // namespace Kestrow::SDK::Services::WebView
