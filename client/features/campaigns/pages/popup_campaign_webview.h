#pragma once

#include <optional>

#include "client/features/campaigns/pages/campaign_interaction.h"
#include "client/screens/web_pages/popup_webview.h"

namespace KestrowLib {

/// The page of a campaign in front of the game, which shows through. The page brings its own way out; while it shows
/// nothing that could have one, the popup has a button for it.
class PopupCampaignWebview : public PopupWebview {
public:
    static void Describe(engine::ClassBuilder<PopupCampaignWebview>& type);

    void Init(Kestrow::SDK::Campaign::CampaignPage page, Kestrow::SDK::Campaign::ICampaignManagerWebView& host);
    engine::Task<> ShowActionDecision(std::int32_t id);

protected:
    void OnPageMissing() override {}  // the game does something else then
    bool IsWaiting() const override;

private:
    engine::Task<> OfferWayOut(std::int32_t id);

    std::optional<Kestrow::SDK::Campaign::GenericCampaignInteraction> popupCampaignInteraction_;
    std::int32_t step_ = -1;  ///< that is to be seen
};

}  // namespace KestrowLib

namespace Kestrow::SDK::Services::Campaign {

/// Shows the pages of campaigns in such a popup, in whichever scene is on.
class CampaignManagerWebViewService : public SDK::Campaign::ICampaignManagerWebView {
public:
    engine::Task<> Open(SDK::Campaign::CampaignPage page) override;
    engine::Task<> ShowActionDecision(std::int32_t id) override;
    engine::Task<> CleanUpAndClose() override;

private:
    int pages_ = 0;  ///< that were wanted so far: one that comes too late isn't the last
    engine::Ref<KestrowLib::PopupCampaignWebview> popup_;
};

}  // namespace Kestrow::SDK::Services::Campaign
