/*
 * Lets the game ask for a video and tells listeners what became of it. A request becomes an
 * AdTicket, which goes from RequestAd through Run and Show; the result then goes to whoever asked,
 * to the OnFinished listeners and to the campaigns, in that order. isShowing_ holds back a second
 * video until the first has ended. The network starts once, from the settings at hand or from
 * those that arrive later.
 */
#include "client/features/adverts/ad_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/adverts/ad_stats.h"
#include "client/features/campaigns/engine/accepted_question.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::VideoAds;
using Kestrow::SDK::Diagnostics::CoreLogger;
namespace StringExtensions = Kestrow::SDK::Extensions::StringExtensions;

/// The moment for which a campaign wants a video.
std::string CampaignsMoment() {
    const auto* const knock =
        Kestrow::SDK::Services::Campaign::CampaignManagerService::Get().Manager().CurrentKnockData();
    return knock ? knock->DecisionPoint : "NONE";
}

const char* PlacementId(AdPlacement placement) {
    return placement == AdPlacement::Rewarded ? "rewardedVideo" : "video";
}

}  // namespace

AdService& AdService::Current() { return engine::Application::Current().Get<AdService>(); }

void AdService::Start() {
    Events::GlobalEventManager::AddListener<&AdService::OnServerSettingsSynced>(this);
    Events::GlobalEventManager::AddListener<&AdService::OnWheelTicketRewarded>(this);
    AddCommands();
    StartNetwork();
}

void AdService::OnServerSettingsSynced(const Settings::ServerSettingsSyncedEvent& event) {
    if (isStarted_) return;
    CoreLogger::Ads().Info()("OnServerSettingsSyncedEvent received on AdService...");
    CoreLogger::Ads().Info()(event.Success ? "... Trying to init adService" : "... Skipping init adService");
    if (event.Success) StartNetwork();
}

void AdService::OnWheelTicketRewarded(const ExtraBonusRewardTicketEvent& event) {
    // The ticket is taken out as it is read, so one finished video is reported as rewarded at most
    // once, and prizes that come with no ticket waiting are passed over.
    const auto ticket = std::exchange(wheelTicket_, std::nullopt);
    if (!ticket) return;
    std::vector<BenefitWrapper> benefits;
    for (const engine::Value& prize : event.Prizes)
        if (const auto* const table = prize.If<engine::Table>())
            benefits.push_back(BenefitWrapper::CreateOrEmpty(*table));
    OnRewarded.InvokeSafe(*ticket, benefits);
}

void AdService::StartNetwork() {
    const auto& network = Settings::DefaultGameServerSettings::Current().Configuration.VideoAds;
    // The order of the two tests matters: while Init is off, isStarted_ stays false, so settings
    // that arrive later can still start the network. Once it is set, each further call ends here.
    if (!network.Init || std::exchange(isStarted_, true)) return;
    VideoAds::Current().Start(network.GameId, network.TestMode);
}

VideoAds::State AdService::GetPlacementState(AdPlacement placement) {
    return VideoAds::Current().StateOf(PlacementId(placement));
}

bool AdService::IsPlacementReady(AdPlacement placement) const {
    return !isShowing_ && GetPlacementState(placement) == VideoAds::State::Ready;
}

void AdService::SayNoVideo() { IToasts::Current().FireInfoToast("", ILocales::Current().Get("Toast.NoAds")); }

void AdService::SayNotReady() {
    if (GetPlacementState() == VideoAds::State::NoFill) return SayNoVideo();
    IToasts::Current().FireErrorToast("", ILocales::Current().Get("Toast.ErrPlacement"));
}

engine::Task<AdShowResult> AdService::RequestAd(AdZone zone, AdPlacement placement, std::string decisionPoint) {
    // AdCount is read before Run raises OnRequested, on which the statistics add one, so the
    // player's first ticket has 0 and the third has 2.
    AdTicket ticket{.Placement = placement,
                    .Zone = zone,
                    .DecisionPoint = std::move(decisionPoint),
                    .KestrowId = IGameClient::Current().GetPlayerKestrowId(),
                    .Timestamp = TimeUtils::CurrentTimeMillis(),
                    .AdCount = AdStatsUserSettings::CountRequested()};
    engine::CompletionSource<AdShowResult> answer;
    // A request during a show gets its answer at once, with the default code Failed. It never
    // reaches Run, so no event is raised, nothing is counted and campaigns hear nothing.
    if (std::exchange(isShowing_, true))
        answer.Complete({.Ticket = std::move(ticket)});
    else
        Run(std::move(ticket), answer);
    return answer.Task();
}

engine::Task<> AdService::Run(AdTicket ticket, engine::CompletionSource<AdShowResult> answer) {
    CoreLogger::Ads().Info()("Requested AdVideo with AdTicket: {0}", ticket);
    OnRequested.InvokeSafe(ticket);
    AdShowResult result{.Ticket = ticket};
    result.Code = co_await Show(ticket);
    // Cleared before the answer is given, so that whoever asked can request the next video
    // straight away. The ticket for the wheel is also kept before that, so it is in place when the
    // prizes are told.
    isShowing_ = false;
    if (ticket.Zone == AdZone::RewardedExtraBonus && result.Code == AdShowResultCode::Finished) wheelTicket_ = ticket;
    answer.Complete(result);
    CoreLogger::Ads().Info()("Finished AdVideo with AdShowResult: {0}", result);
    OnFinished.InvokeSafe(result);
    ICampaigns::Current().KnockDecisionPoint("AD_FINISH", result.ToHash());
}

engine::Task<AdShowResultCode> AdService::Show(AdTicket ticket) {
    const auto block = [](bool isOn) {
        if (auto* const controller = GameController::Instance()) controller->BlockInputForAd = isOn;
    };
    // Shared with the callback, which may come after the wait has given up: it then writes to a
    // value that nobody reads any more, instead of to a frame that is gone.
    const auto end = std::make_shared<std::optional<AdShowResultCode>>();
    const auto begin = [this, ticket] {
        CoreLogger::Ads().Info()("Started AdVideo with AdTicket: {0}", ticket);
        OnStarted.InvokeSafe(ticket);
    };
    block(true);
    VideoAds::Current().Show(PlacementId(ticket.Placement), {*this, begin},
                             {*this, [end](VideoAds::Result result) { *end = result; }});
    // Somebody may call in the middle: only what the player can see of it counts.
    const std::function<bool()> isOver = [end, shown = 0.f]() mutable {
        constexpr float LongestFrame = 1;
        engine::Application& app = engine::Application::Current();
        // Each check adds the time of one frame, so it has to run once a frame. Paused time adds
        // nothing, and a frame counts for one second at most: a first frame of 200 seconds after a
        // call adds 1, not 200, which would have passed the limit of 180.
        if (!app.IsPaused()) shown += std::min(app.Clock().UnscaledDelta(), LongestFrame);
        return end->has_value() || shown > LONGEST_SHOW;
    };
    co_await engine::Until(isOver);
    block(false);
    co_return end->value_or(AdShowResultCode::Failed);
}

/// Campaigns may have the player watch one, and pay for it.
void AdService::AddCommands() {
    using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
    auto& commands = IOC::ActiveContainer::Resolve<ICampaignManagerCommandProcessor>().Service();
    commands.AddNative("native.campaign.ad",
                       {*this, [this](engine::CompletionSource<bool> answer) { AnswerCampaign(answer); }});
    // Nobody waits for the task here: the campaign learns the end of the show from the AD_FINISH
    // knock in Run. Any placement but "rewarded", in whatever case, asks for Interstitial.
    commands.Add("show_ad", {*this, [this](const engine::Table& content, const engine::Table&) {
                                 const ServerObject options(content);
                                 const std::string wanted = options.GetString("adticket.adshowdata.adplacement");
                                 const bool isRewarded = StringExtensions::EqualsIgnoreCase(wanted, "rewarded");
                                 RequestAd(AdZone::CampaignCommand,
                                           isRewarded ? AdPlacement::Rewarded : AdPlacement::Interstitial,
                                           CampaignsMoment());
                             }});
}

/// One video is enough until the player has got what it pays.
engine::Task<> AdService::AnswerCampaign(engine::CompletionSource<bool> answer) {
    const std::string moment = CampaignsMoment();
    if (PromisedPresents::IsOwed(moment)) {
        PromisedPresents::Current().Hurry();
        IToasts::Current().SayThatItComesLater();
        answer.Complete(false);
        co_return;
    }
    using Kestrow::SDK::Campaign::AcceptedQuestion;
    // An open question means that a video was already seen for this moment, so the campaign gets
    // true without a second one.
    bool isSeen = AcceptedQuestion(IGameClient::Current().GetPlayerKestrowId(), moment).IsOpen();
    if (!isSeen && IsPlacementReady()) {
        const AdShowResult result = co_await RequestAd(AdZone::CampaignCommand, AdPlacement::Rewarded, moment);
        isSeen = result.Code == AdShowResultCode::Finished;
        // Remembered for the player on the ticket, who was logged in at the request: another may
        // be logged in by the time the video ends.
        if (isSeen) AcceptedQuestion(result.Ticket.KestrowId, moment).Remember();
    }
    if (!isSeen) SayNoVideo();
    answer.Complete(isSeen);
}

}  // namespace KestrowLib
