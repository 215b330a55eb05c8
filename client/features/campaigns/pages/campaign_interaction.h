#pragma once

#include <map>
#include <set>

#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/campaigns/engine/host.h"
#include "client/screens/web_pages/widget_webview.h"

namespace Kestrow::SDK::Campaign {

/// The talk with the page of a campaign, from its loading to its end. The page gets all steps, shows the one that it is
/// asked for, and tells what the player answers. What it says counts only while it is a page of the static content that
/// nobody can have changed on its way.
class GenericCampaignInteraction : public virtual engine::Tracked {
public:
    /// Seconds that it may take to get ready.
    static constexpr double Patience = 5;

    /// What comes of it is told by the events of `host`.
    GenericCampaignInteraction(KestrowLib::WidgetWebview& widget, CampaignPage page, ICampaignManagerWebView& host);

    /// As soon as the page is ready. Fails when it doesn't get ready, or doesn't do it.
    engine::Task<> ShowActionDecision(std::int32_t id);
    /// The step of this number has something to show.
    bool HasLoadedAction(std::int32_t id) const { return loadedActions_.contains(id); }

private:
    using Parameters = WebView::IWebViewMessage::Data;

    enum class FrameMessageType { DECISION, PACK_UPDATE_REQUEST, SHOW_FRAME, LOAD_FRAME, PARENT_SIZE, KILL };
    friend std::vector<engine::EnumValue> EnumNames(FrameMessageType*);

    void OnLoaded(WebView::IWebViewClient& client, int status, const std::string& error);
    void OnMessage(const std::string& path, const Parameters& parameters);
    void ProcessMessage(const std::string& type, const Parameters& parameters);
    void ProcessActionMessage(std::int32_t decision, const std::string& response);
    void ProcessEvalMessage(const std::string& zoneId, const std::string& status, const std::string& message);
    engine::Task<> GenerateCarouselCampaigns();
    engine::Task<> UpdatePack(std::int32_t decision, engine::Table data);
    /// Ends when the page says that it went well.
    engine::Task<> RunJavascript(const std::string& zone, const std::string& code);
    void RegisterUIEvent(const std::string& name) const;

    KestrowLib::WidgetWebview& widget_;
    ICampaignManagerWebView& host_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::Services::InApps::IInAppsService> store_;
    const CampaignPage page_;
    std::map<std::string, engine::CompletionSource<>> zones_;  ///< scripts that the page hasn't answered yet
    bool jsCarouselIsInitialized_ = false;
    std::set<std::int32_t> loadedActions_;
};

}  // namespace Kestrow::SDK::Campaign
