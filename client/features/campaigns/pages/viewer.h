#pragma once

#include <optional>

#include "client/base/core/behaviour/actor.h"
#include "client/features/campaigns/pages/campaign_interaction.h"

namespace Kestrow::SDK::Campaign {

/// The page of a campaign over the whole screen, without any of the game's popups. The way out is the page's own.
class Viewer : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<Viewer>& type);

    void Init(CampaignPage page, ICampaignManagerWebView& host);
    engine::Task<> ShowActionDecision(std::int32_t id);

private:
    engine::Ref<KestrowLib::WidgetWebview> webview_;
    std::optional<GenericCampaignInteraction> interaction_;
};

/// Shows campaigns in a Viewer: for whoever runs them without a place of their own for pages.
class CampaignManagerGenericWebView : public ICampaignManagerWebView {
public:
    engine::Task<> Open(CampaignPage page) override;
    engine::Task<> ShowActionDecision(std::int32_t id) override;
    engine::Task<> CleanUpAndClose() override;

private:
    engine::Ref<Viewer> viewer_;
};

}  // namespace Kestrow::SDK::Campaign
