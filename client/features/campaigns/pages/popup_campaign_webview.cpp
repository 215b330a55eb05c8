#include "client/features/campaigns/pages/popup_campaign_webview.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/features/campaigns/pages/campaign_scripts.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using Kestrow::SDK::Campaign::CampaignPage;
using Kestrow::SDK::Campaign::ICampaignManagerWebView;

void PopupCampaignWebview::Describe(engine::ClassBuilder<PopupCampaignWebview>& type) { type.Base<PopupWebview>(); }

void PopupCampaignWebview::Init(CampaignPage page, ICampaignManagerWebView& host) {
    Options options;
    options.transparent = true;
    options.showCloseButton = options.enableEscapeKey = false;
    options.onClosed = Callback(*this, [&host](Popup&) { host.OnClosed.InvokeSafe(); });
    PopupWebview::Init(Kestrow::SDK::Campaign::CampaignWebViewUtils::BuildURL(), options);
    if (IsClosing()) return;
    Webview()->SetOpenLinksInExternalBrowser(true);
    popupCampaignInteraction_.emplace(*Webview(), std::move(page), host);
}

engine::Task<> PopupCampaignWebview::ShowActionDecision(std::int32_t id) {
    if (!popupCampaignInteraction_) throw engine::EngineException("There is no page");
    step_ = id;
    OfferWayOut(id);
    co_await popupCampaignInteraction_->ShowActionDecision(id);
}

bool PopupCampaignWebview::IsWaiting() const {
    return !popupCampaignInteraction_ || !popupCampaignInteraction_->HasLoadedAction(step_);
}

engine::Task<> PopupCampaignWebview::OfferWayOut(std::int32_t id) {
    Button* const button = GetChildButton("ButtonClose");
    if (!button) co_return;
    const std::function<bool()> hasLoaded = [this, id] { return popupCampaignInteraction_->HasLoadedAction(id); };
    co_await engine::UntilOrAfter(Kestrow::SDK::Campaign::GenericCampaignInteraction::Patience, hasLoaded);
    button->Object().SetActive(!hasLoaded());
}

}  // namespace KestrowLib

namespace Kestrow::SDK::Services::Campaign {

using KestrowLib::PopupCampaignWebview;

namespace {

/// Seconds until a popup that was asked for must be there.
constexpr double LongestOpening = 5;

}  // namespace

engine::Task<> CampaignManagerWebViewService::Open(SDK::Campaign::CampaignPage page) {
    Diagnostics::CoreLogger::Campaigns().Debug()("OpenHTML Campaign. CampaignAlias: {0} - CampaignId: {1}",
                                                 "MainCampaignWebview", page.campaignId);
    const int number = ++pages_;
    const auto init = [this, number, page](PopupCampaignWebview& popup) {
        if (number != pages_) return popup.CleanUpAndClose();
        popup_ = &popup;
        popup.Init(page, *this);
    };
    PopupCampaignWebview::OpenWebview<PopupCampaignWebview>({*this, init});
    const std::function<bool()> isThere = [this] { return bool(popup_); };
    co_await engine::UntilOrAfter(LongestOpening, isThere);
    if (!isThere()) throw engine::EngineException("There is no place for a page now");
}

engine::Task<> CampaignManagerWebViewService::ShowActionDecision(std::int32_t id) {
    if (!popup_) throw engine::EngineException("The page has gone");
    co_await popup_->ShowActionDecision(id);
}

engine::Task<> CampaignManagerWebViewService::CleanUpAndClose() {
    ++pages_;
    if (popup_) popup_->CleanUpAndClose();
    const std::function<bool()> isGone = [this] { return !popup_; };
    co_await engine::Until(isGone);
}

}  // namespace Kestrow::SDK::Services::Campaign
