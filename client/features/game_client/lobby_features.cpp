// What the older screens ask the game client for besides matches: options that cost nothing, tips, gifts of links.

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_quiz.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/game_client/currency_sinks.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/features/rewards/gifts/promotions.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/share_controller.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

/// Asks for the answer, since a second tap isn't sent while one waits for it: nobody means to pay twice.
engine::Task<> PayTip(std::int64_t amount, CurrencyType currency) {
    const int wireNumber = CurrencyTypeConv::ToInt(currency);
    const auto answer = co_await GameRequests::RequestDeleteCurrency.Ask("tipsStewardess", amount, wireNumber);
    auto* const scene = CurrentScene::Get();
    if (answer.Success() && scene) scene->BaseScene().OnReceivedDeleteCurrencyEvent(answer.Result->Params());
}

}  // namespace

bool GameRequests::RequestDailyBonus() {
    const GameClient* const client = GameClient::Get();
    return !(client && client->dailyBonusOpen) && SendGameRequest("lobby.dailybonus");
}

bool GameClient::IsOptionFree(const std::string& equipment) const {
    const std::pair<const char*, bool> options[] = {
        {"lobby.private.game", FreePrivateGame}, {"lobby.pair.game", FreePairsGame}, {"lobby.fast.game", FreeFastGame}};
    for (const auto& [name, isFree] : options)
        if (name == equipment) return isFree;
    return false;
}

// At a table

void GameClient::RequestIncreaseBet(std::int64_t coins) { GameRequests::RequestIncreaseBet(coins); }
void GameClient::RequestIncreaseBetResponse(bool accepts) { GameRequests::RequestIncreaseBetResponse(accepts); }
void GameClient::RequestDoubleOrNothingStatus() { GameRequests::RequestDoubleOrNothingStatus(); }
void GameClient::RequestBasicVariables(std::int64_t kestrowId) { GameRequests::RequestBasicVariables(kestrowId); }

engine::Task<bool> GameClient::RequestRepeat() {
    const RoomTrip trip = co_await rooms_->RequestRepeat();
    co_return trip.IsInMatch();
}

void GameClient::RequestExitRoom(bool notPlaying) {
    KWLog::L(CommonLogCategories::Core)("{0} ; RequestExitRoom notPlaying? {1}",
                                        engine::Application::Current().Clock().PreciseTime(), notPlaying);
    GameRequests::RequestExitRoom(notPlaying);
}

void GameClient::RequestManualAbsent(bool absent) {
    GameRequests::RequestManualAbsent(absent);
    absent ? GameScene::ShowManualAbsentPopup() : GameScene::CloseManualAbsentPopup();
}

// Tips

std::pair<CurrencyType, std::int64_t> GameClient::GetZirerurTipPrice() const {
    const CurrencySinks::Price price = CurrencySinks::PriceOf(CurrencySinks::Tip);
    return {price.currency, price.amount};
}

/// Whoever can't afford one comes to the store.
void GameClient::VurodizIrid() {
    const auto [currency, amount] = GetZirerurTipPrice();
    if (player_.UserVariables.HasEnoughCurrency(currency, amount))
        PayTip(amount, currency);
    else
        IStore::Current().OpenWithCurrency(currency);
}

bool GameClient::HasItemsByEquipmentType(const std::string& equipmentType) const {
    const auto items = ItemsByEquipmentType.find(equipmentType);
    return items != ItemsByEquipmentType.end() && !items->second.empty();
}

bool GameFeatures::FeaturesWelcomePopup() const {
    return Settings::DefaultGameServerSettings::Current().Options.ShowWelcomePopup;
}

void GameClient::ShareGame() {
    KestrowPlugin::ShareController::ShareGameLink(ProjectSettings::GetGameHost(), ProjectSettings::GetGameName());
}

void GameClient::RequestMiniGameQuiz() {
    if (FeaturesMiniGameQuiz()) IQuiz::Current().InitQuiz();
}

void GameClient::RequestLobbyListFriends() {
    if (FeaturesFriends()) IFriends::Current().RequestLists();
}

// The link that the player came by

/// Scenes say so whenever the player's variables come. From the first time on the device keeps what the link promises,
/// whatever becomes of the answer.
void GameClient::RequestDeepLinkPromo() {
    auto& links = IDeepLinkingService::Current();
    const auto link = links.CurrentDeepLink();
    const std::string promo = link ? link->Promo.value_or("") : std::string();
    if (promo.empty()) return;
    links.ClearPromo();
    PromisedPresents::Current().Give(promo);
}

void GameClient::ProcessFastPromoResponse(const FastPromoResponse& response) {
    if (!response.IsGranted() && CurrentScene::Get())
        NodePopups::ShowMessage(ILocales::Current().Get(response.StatusKey()));
}

/// Used once, whether it works or not.
void GameClient::PutDeepLinkFriendLink() {
    auto& links = IDeepLinkingService::Current();
    const auto link = links.CurrentDeepLink();
    if (!link || !link->FriendLink) return KWLog::L(CommonLogCategories::Friends)("Friend link null");
    KWLog::L(CommonLogCategories::Friends)("Friend link");
    links.ClearFriendLink();
    AddDeepLinkFriend(*link->FriendLink);
}

engine::Task<> GameClient::AddDeepLinkFriend(std::string link) {
    const bool isFriend = co_await IFriends::Current().PutFriendLink(link);
    if (isFriend) co_return RequestLobbyListFriends();
    if (auto* const scene = dynamic_cast<SpriteScene*>(CurrentScene::Get())) co_return scene->ShowExpiredMessage();
    IMessages::Current().ShowMessage(ILocales::Current().Get("PopupSystem.ExpiredMessage"), FeedbackType::Neutral);
}

}  // namespace KestrowLib
