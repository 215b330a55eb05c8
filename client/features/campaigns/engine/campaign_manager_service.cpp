#include "client/features/campaigns/engine/campaign_manager_service.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/features/campaigns/older/popup_campaign.h"
#include "client/features/game_client/game_client.h"
#include "client/features/online/push/push_messaging.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/net/users/player_avatars.h"
#include "client/servers/settings/server/campaigns_server_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Services::Campaign {
namespace {

using KestrowLib::CurrentScene;
using KestrowLib::GameClient;
using KestrowLib::ScreenMoment;
using KestrowLib::Events::GlobalEventManager;
using KestrowLib::Services::InApps::StoreControllerOnPurchaseEvent;
using Scenes::SceneType;
using SDK::Campaign::KnockData;

constexpr const char *NotStarted = "GAME_EXIT_NOT_STARTED", *AfterMerge = "GUEST_POST_MERGE";
/// Most answers are there sooner, and need no cover that flashes up.
constexpr float PatienceWithoutCover = 0.3f;

/// Moments of which the player doesn't know that anybody was told.
struct UnaskedMoment {
    std::string_view decisionPoint;
    ScreenMoment moment;
    bool isFrequent = false;  ///< it comes again with every other tap
};
constexpr UnaskedMoment Unasked[] = {
    {"INIT_CONFIG", ScreenMoment::InLobby},
    {"LOGIN", ScreenMoment::InLobby},
    {"LINK", ScreenMoment::InLobby},
    {"LOBBY", ScreenMoment::InLobby, true},
    {"OPEN_PETS", ScreenMoment::InLobby, true},
    {"OPEN_COMMON_STORE", ScreenMoment::InLobby, true},
    {"OPEN_ROOMS", ScreenMoment::InLobby, true},
    {"OPEN_CHAT", ScreenMoment::InLobby, true},
    {"OPEN_COINS_STORE", ScreenMoment::InLobby, true},
    {"OPEN_CREDITS_STORE", ScreenMoment::InLobby, true},
    {"CLOSE_COINS_STORE", ScreenMoment::InLobby, true},
    {"CLOSE_CREDITS_STORE", ScreenMoment::InLobby, true},
    {"CLOSE_EXTRA_BONUS", ScreenMoment::InLobby},
    {"CLOSE_EXTRA_BONUS_PAYMENT", ScreenMoment::InLobby},
    {"CLOSE_EXTRA_BONUS_AD_REWARD", ScreenMoment::InLobby},
    {"GAME_EXIT_WIN", ScreenMoment::InLobby},
    {"GAME_EXIT_LOSE", ScreenMoment::InLobby},
    {"GAME_LEAVE", ScreenMoment::InLobby},
    {NotStarted, ScreenMoment::InLobby},
    {AfterMerge, ScreenMoment::InLobby},
    {"PROTECTOR_LEVEL_UP", ScreenMoment::InLobby},
    {"GAME_START", ScreenMoment::InLobbyOrMatch},
    {"GAME_JOIN", ScreenMoment::InLobbyOrMatch},
    {"GAME_EVENT", ScreenMoment::InLobbyOrMatch, true},
    {"AFTER_BUY_OK", ScreenMoment::InLobbyOrMatch},
    {"AFTER_BUY_CANCEL", ScreenMoment::InLobbyOrMatch},
    {"AFTER_BUY_ERROR", ScreenMoment::InLobbyOrMatch},
    {"AD_FINISH", ScreenMoment::InLobbyOrMatch},
    {"MAX_COINS", ScreenMoment::InLobbyOrMatch, true},
};

/// The player has tapped something and waits for what comes. The wheel covers its own waits, a message from outside may
/// come in the middle of a match, and nobody taps for the results of one.
bool IsWaitedFor(std::string_view decisionPoint) {
    return decisionPoint != "PUSH" && !decisionPoint.starts_with("GAME_END_") &&
           decisionPoint.find("EXTRA_BONUS") == decisionPoint.npos;
}

/// None for what the player has asked for.
const UnaskedMoment* FindUnasked(std::string_view decisionPoint) {
    const auto* const found = std::ranges::find(Unasked, decisionPoint, &UnaskedMoment::decisionPoint);
    return found == std::end(Unasked) ? nullptr : found;
}

const KestrowLib::Settings::CampaignOptions& Options() {
    return KestrowLib::Settings::CampaignsServerSettings::Current().Options;
}

const std::map<std::string, std::int32_t>& UsagesByDecision() {
    return KestrowLib::Settings::CampaignsServerSettings::Current().UsagesByDecision();
}

engine::Table DefaultClientData() {
    const GameClient* const game = GameClient::Get();
    return game ? game->GameDefaultClientData() : engine::Table();
}

/// Where in the game a purchase began, and of what.
engine::Table AfterBuyClientData(const StoreControllerOnPurchaseEvent& event) {
    using KestrowLib::Extensions::MiscExt::Name;
    return {{"buy_started_from", Name(event.PaymentZone, false)},
            {"sku_id", event.Receipt ? event.Receipt->Sku() : std::string()}};
}

/// That which the player has opened, and which waits for this moment.
std::shared_ptr<OnlineSystem::OnlineSystemMessageAction> PendingMessage() {
    return KestrowLib::IOC::ActiveContainer::Resolve<OnlineSystem::IOnlineSystemMessaging>()->PendingAction();
}

/// The backend chooses what the player gets for a tap; on a slow line nothing would show that it comes. The page of
/// another campaign, which has to end first, stays free.
engine::Task<> CoverWait(std::weak_ptr<KnockData> told) {
    const std::function<bool()> hasSomething = [told] {
        const SDK::Campaign::KnockPtr knock = told.lock();
        return !knock || knock->CampaignHandledKnock || KestrowLib::IPopups::Current().IsOpen("PopupCampaignWebview");
    };
    co_await engine::UntilOrAfter(PatienceWithoutCover, hasSomething);
    if (hasSomething()) co_return;
    const KestrowLib::LoadingCover cover;
    co_await engine::Until(hasSomething);
}

}  // namespace

CampaignManagerService& CampaignManagerService::Get() {
    return engine::Application::Current().Get<CampaignManagerService>();
}

void CampaignManagerService::Start() {
    manager_.emplace();
    lastGameResult_ = NotStarted;
    if (!HasCurrent()) SetCurrent(this);
    GlobalEventManager::AddListener<&CampaignManagerService::OnTravelStarted>(this);
    GlobalEventManager::AddListener<&CampaignManagerService::OnTravelOutroCompleted>(this);
    GlobalEventManager::AddListener<&CampaignManagerService::OnPurchaseReceived>(this);
    GlobalEventManager::AddListener<&CampaignManagerService::OnPurchaseCancelled>(this);
    GlobalEventManager::AddListener<&CampaignManagerService::OnPurchaseFailed>(this);
}

bool CampaignManagerService::IsListAwaited() const {
    return !GameFeaturesV2Campaigns() && !KestrowLib::OlderCampaigns::Get().HasList();
}

/// Half of the players may be left out, so that somebody can see what difference it makes.
bool CampaignManagerService::GameFeaturesV2Campaigns() const {
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    return Options().UseV2 && (!Options().TestABV2 || (player && player->TestABIsPlayerA()));
}

// Knocks

void CampaignManagerService::KnockDecisionPoint(const std::string& name, const engine::Table& data,
                                                engine::Delegate<void(bool)> onComplete) {
    auto knock = std::make_shared<KnockData>(name, data.IsEmpty() ? DefaultClientData() : data, std::move(onComplete));
    if (IsConsumed(name)) return;  // whoever knocked is told when the knock is let go
    Knock(std::move(knock));
    ConsumeCounter(name, -1);
}

bool CampaignManagerService::IsDecisionPointUnique(const std::string& name) {
    return UsagesByDecision().contains(name);
}

bool CampaignManagerService::IsConsumed(const std::string& name) const {
    if (!IsDecisionPointUnique(name)) return false;
    const auto counter = counters_.find({KestrowLib::IGameClient::Current().GetPlayerKestrowId(), name});
    return UsagesByDecision().at(name) + (counter == counters_.end() ? 0 : counter->second) < 1;
}

void CampaignManagerService::ConsumeCounter(const std::string& name, int usages) {
    if (IsDecisionPointUnique(name))
        counters_[{KestrowLib::IGameClient::Current().GetPlayerKestrowId(), name}] += usages;
}

void CampaignManagerService::KnockAtOnce(const std::string& name) {
    if (IsConsumed(name)) return;
    manager_->KnockDecisionPoint(std::make_shared<KnockData>(name, DefaultClientData()));
    ConsumeCounter(name, -1);
}

void CampaignManagerService::Knock(KnockPtr knock) {
    if (const UnaskedMoment* const unasked = FindUnasked(knock->DecisionPoint))
        return KnockInTurn(std::move(knock), unasked->moment);
    const std::weak_ptr<KnockData> told = knock;
    const bool isWaitedFor = IsWaitedFor(knock->DecisionPoint);
    manager_->KnockDecisionPoint(std::move(knock));
    if (isWaitedFor) CoverWait(told);
}

/// One of a sort is enough.
void CampaignManagerService::KnockInTurn(KnockPtr knock, ScreenMoment moment) {
    const auto isSame = [&](const KnockPtr& other) { return other->DecisionPoint == knock->DecisionPoint; };
    if (std::ranges::any_of(waiting_, isSame)) {
        knock->CampaignHandledKnock = true;
        return;
    }
    const std::weak_ptr<KnockData> told = knock;
    waiting_.push_back(std::move(knock));
    Views::ScreenQueue::Current().Add(
        *this, [this, told] { return AnswerInTurn(told); }, moment);
}

/// The next screen of the queue comes when nobody has anything to do with this knock any more.
engine::Task<> CampaignManagerService::AnswerInTurn(std::weak_ptr<KnockData> told) {
    if (KnockPtr knock = told.lock()) {
        std::erase(waiting_, knock);
        if (!FindUnasked(knock->DecisionPoint)->isFrequent || !IsTooSoon())
            manager_->KnockDecisionPoint(std::move(knock));
    }
    const std::function<bool()> isAnswered = [told] { return told.expired(); };
    co_await engine::Until(isAnswered);
}

bool CampaignManagerService::IsTooSoon() const {
    const double last = manager_->LastShown();
    return last > 0 && engine::Application::Current().Clock().PreciseTime() < last + Options().SecondsBetweenCampaigns;
}

bool CampaignManagerService::IsPlayersWish() const {
    const KnockData* const knock = manager_->CurrentKnockData();
    return knock && !FindUnasked(knock->DecisionPoint);
}

/// What such a button holds is also what its tap says.
void CampaignManagerService::ProcessCommand(const std::string& name, const engine::Table& content) {
    KestrowLib::IOC::ActiveContainer::Resolve<SDK::Campaign::ICampaignManagerCommandProcessor>()->ProcessCommand(
        name, content, content);
}

// Travels

/// The other account begins in a lobby of its own, where the player hears what became of the guest.
void CampaignManagerService::OnTravelStarted(const KestrowLib::Events::AppLifeCycleTravelStartedEvent&) {
    for (const KnockPtr& knock : std::exchange(waiting_, {})) {
        if (knock->DecisionPoint == AfterMerge) manager_->KeepForLobby(*knock);
        knock->CampaignHandledKnock = true;
    }
    manager_->ResetCampaign();
}

void CampaignManagerService::OnTravelOutroCompleted(const KestrowLib::Events::AppLifeCycleTravelOutroCompletedEvent&) {
    if (!CurrentScene::Is(SceneType::Lobby)) return;
    if (KestrowLib::Settings::DefaultGameServerSettings::Current().Options.HasInitConfig)
        KnockDecisionPoint("INIT_CONFIG", {}, {});
    const SceneType previous = CurrentScene::PreviousType();
    for (KnockPtr& knock : manager_->TakeKnocksForLobby())
        if (!Includes(previous, SceneType::Login)) Knock(std::move(knock));
    if (Includes(previous, SceneType::Login)) KnockLoginDecisionPoint();
    if (Includes(previous, SceneType::Game)) KnockGameExitDecisionPoint();
}

/// A message that the player has opened goes first, and may have something to show in place of this.
void CampaignManagerService::KnockLoginDecisionPoint() {
    const auto knock = [this] {
        const auto link = KestrowLib::IDeepLinkingService::Current().CurrentDeepLink();
        if (link && link->KwCampaign)
            KnockDecisionPoint("LINK", {{"uidCampaign", *link->KwCampaign}}, {});
        else
            KnockDecisionPoint("LOGIN", {}, {});
    };
    const auto message = PendingMessage();
    if (!message) return knock();
    if (message->HasCampaign()) return message->CallToAction();
    message->CallToAction({*this, [knock](bool) { knock(); }});
}

// Matches

void CampaignManagerService::SetLastGameResult(const std::string& result) {
    const bool isKnown = result == "GAME_EXIT_WIN" || result == "GAME_EXIT_LOSE" || result == "GAME_LEAVE";
    lastGameResult_ = isKnown ? result : NotStarted;
}

void CampaignManagerService::KnockGameEndDecisionPoint(bool isWinner, const engine::Table& data,
                                                       engine::Delegate<void(bool)> onComplete) {
    SetLastGameResult(isWinner ? "GAME_EXIT_WIN" : "GAME_EXIT_LOSE");
    if (GameFeaturesV2Campaigns())
        KnockDecisionPoint(isWinner ? "GAME_END_WIN" : "GAME_END_LOSE", data, std::move(onComplete));
    else
        onComplete(false);
}

void CampaignManagerService::KnockGameExitDecisionPoint() {
    KnockDecisionPoint(std::exchange(lastGameResult_, NotStarted), {}, {});
}

void CampaignManagerService::KnockGameEventDecisionPoint(const std::string& event, const engine::Table& data) {
    engine::Table told = data.IsEmpty() ? DefaultClientData() : data;
    told.Set("event", event);
    KnockDecisionPoint("GAME_EVENT", told, {});
}

// Accounts and purchases

void CampaignManagerService::KnockMergeGuestDecisionPoint() {
    using enum KestrowLib::UserMergeResponse;
    // The account may have another picture now.
    const auto refreshAvatar = engine::Delegate<void(bool)>::Free(
        [](bool) { KestrowLib::SearchAndRefreshAvatars(KestrowLib::IGameClient::Current().GetPlayerKestrowId()); });
    const auto connection = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IConnectionData>();
    const KestrowLib::UserMergeResponse result = connection->MergeResult();
    if (result != NEW_USER && result != EXIST_USER) return KnockDecisionPoint("GUEST_CANT_MERGE", {}, refreshAvatar);
    const std::string response = KestrowLib::Extensions::MiscExt::Name(result, false);
    KnockDecisionPoint(AfterMerge, {{"guestId", connection->GetCachedIdUser()}, {"userExistsResponse", response}},
                       refreshAvatar);
}

void CampaignManagerService::OnPurchaseReceived(
    const KestrowLib::Services::InApps::StoreControllerOnPurchaseReceivedEvent&) {
    KnockDecisionPoint("AFTER_BUY_OK", {}, {});
    ConsumeCounter("OPEN_CHAT", -1);  // who buys needs fewer offers there
}
void CampaignManagerService::OnPurchaseCancelled(
    const KestrowLib::Services::InApps::StoreControllerOnPurchaseCancelledEvent& event) {
    KnockDecisionPoint("AFTER_BUY_CANCEL", AfterBuyClientData(event), {});
}
void CampaignManagerService::OnPurchaseFailed(
    const KestrowLib::Services::InApps::StoreControllerOnPurchaseFailedEvent& event) {
    KnockDecisionPoint("AFTER_BUY_ERROR", AfterBuyClientData(event), {});
}

}  // namespace Kestrow::SDK::Services::Campaign
