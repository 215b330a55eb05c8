#include "client/base/core/ioc/bucket.h"
#include "client/features/campaigns/commands/command_processor.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/campaigns/engine/generic_rest_client.h"
#include "client/features/campaigns/offers/lobby_offer_buttons.h"
#include "client/features/campaigns/offers/widget_special_offer.h"
#include "client/features/campaigns/older/campaign_generic_widget.h"
#include "client/features/campaigns/older/campaign_pack_widget.h"
#include "client/features/campaigns/older/lottery_tickets.h"
#include "client/features/campaigns/pages/popup_campaign_webview.h"
#include "client/features/campaigns/pages/viewer.h"
#include "client/subsystems.h"

namespace {

using namespace Kestrow::SDK;

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<AdventButton, CampaignGenericWidget, CampaignPackItemWidget, CampaignPackWidget, PopupCampaign,
              LobbyDailyOfferButton, LobbySpecialOfferButton, PopupCampaignWebview, WidgetSpecialOffer,
              Campaign::Viewer>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<Campaign::ICampaignManagerWebView, Services::Campaign::CampaignManagerWebViewService>()
        .Add<Campaign::ICampaignManagerCommandProcessor, Services::Campaign::CampaignManagerCommandProcessorService>();
}

/// They hear of logins and travels before anybody knocks.
void StartServices() {
    Campaign::CampaignManagerGenericRestClient::InjectIfMissing();
    Services::Campaign::CampaignManagerService::Get().Start();
    KestrowLib::OlderCampaigns::Get().Start();
    KestrowLib::LotteryTickets::Current().Start();
}

}  // namespace

const Subsystem Subsystems::Campaigns{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
