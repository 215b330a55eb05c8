#pragma once

#include "client/screens/web_pages/web_view_client.h"

// Places for pages on devices that can't show any, and in programs without this service. They take everything and do
// nothing. Who would wait in vain for an answer is told so: those operations throw an engine::EngineException.

namespace Kestrow::SDK::WebView {

class InertWebView : public virtual IWebViewClient {
public:
    IWebViewClient& Init(engine::SceneObject&, bool) override { return *this; }
    bool IsInitialized() const override { return true; }
    void Show() override {}
    void Hide() override {}
    void Load(const engine::WebPage::Request&, bool) override {}
    void Stop() override {}
    void SetBouncesEnabled(bool) override {}
    void SetBackButtonEnabled(bool) override {}
    void SetOpenLinksInExternalBrowser(bool) override {}
    void SetReferenceRectTransform(engine::RectTransform*) override { Refuse("SetReferenceRectTransform"); }
    void SetFullScreen(bool) override {}
    void SetFrame(float, float, float, float) override {}
    void SetBackgroundColor(const engine::Color&) override {}
    void SetShowSpinnerWhenLoading(bool) override {}
    void SetUseWideViewPort(bool) override {}
    void EvaluateJavascript(const std::string&, ScriptHandler) override {}
    void EvaluateJavascriptResult(const std::string&,
                                  engine::Delegate<void(const std::optional<std::string>&)>) override {}
    void ClearCookies() override {}
    void RegisterShouldCloseDelegate(ShouldCloseDelegate) override {}
    void RegisterReceivedMessageDelegate(ReceivedMessageDelegate) override {}
    void RegisterLoadCompleteDelegate(LoadCompleteDelegate) override {}
    std::string PageAddress() const override { return {}; }
    void SetSorting(const std::string&, std::int32_t) override {}

protected:
    [[noreturn]] static void Refuse(const char* operation) {
        throw engine::EngineException(std::string(operation) + " is not implemented: nothing shows pages here");
    }
};

/// What the service container makes then.
class NullWebViewComponent : public IWebViewComponent, public InertWebView {
public:
    void EvaluateJavascriptResult(const std::string&,
                                  engine::Delegate<void(const std::optional<std::string>&)>) override {
        Refuse("EvaluateJavascriptResult");
    }
    void RegisterShouldCloseDelegate(ShouldCloseDelegate) override { Refuse("RegisterShouldCloseDelegate"); }
    void RegisterReceivedMessageDelegate(ReceivedMessageDelegate) override {
        Refuse("RegisterReceivedMessageDelegate");
    }
    void RegisterLoadCompleteDelegate(LoadCompleteDelegate) override { Refuse("RegisterLoadCompleteDelegate"); }
};

/// For those who make their own. Its callbacks may be registered, though none is ever called.
class NullWebViewService : public InertWebView {
public:
    void SetFullScreen(bool) override { Refuse("SetFullScreen"); }
};

}  // namespace Kestrow::SDK::WebView
