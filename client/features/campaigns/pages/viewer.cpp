#include "client/features/campaigns/pages/viewer.h"

#include "client/features/campaigns/pages/campaign_scripts.h"

namespace Kestrow::SDK::Campaign {

void Viewer::Describe(engine::ClassBuilder<Viewer>& type) { type.Base<Actor>(); }

void Viewer::Init(CampaignPage page, ICampaignManagerWebView& host) {
    webview_ = &Object().Add<KestrowLib::WidgetWebview>();
    webview_->Init(true, true, false);
    webview_->SetTransparent(true);
    const auto leave = [&host](WebView::IWebViewClient&) {
        host.OnClosed.InvokeSafe();
        return true;
    };
    webview_->OnWebViewShouldClose += WebView::ShouldCloseDelegate(*this, leave);
    interaction_.emplace(*webview_, std::move(page), host);
    webview_->LoadUrl(CampaignWebViewUtils::BuildURL());
    webview_->SetVisible(false);
}

engine::Task<> Viewer::ShowActionDecision(std::int32_t id) {
    webview_->SetVisible(true);
    return interaction_->ShowActionDecision(id);
}

engine::Task<> CampaignManagerGenericWebView::Open(CampaignPage page) {
    if (!viewer_) viewer_ = &engine::SceneObject::Create("Viewer").Add<Viewer>();
    viewer_->Init(std::move(page), *this);
    return engine::Task<>::Done();
}

engine::Task<> CampaignManagerGenericWebView::ShowActionDecision(std::int32_t id) {
    if (!viewer_) throw engine::EngineException("The page has gone");
    return viewer_->ShowActionDecision(id);
}

engine::Task<> CampaignManagerGenericWebView::CleanUpAndClose() {
    if (viewer_) viewer_->Object().Destroy();
    viewer_ = nullptr;
    return engine::Task<>::Done();
}

}  // namespace Kestrow::SDK::Campaign
