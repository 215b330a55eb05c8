// What the older screens ask the game client for besides matches: options that cost nothing, tips, gifts of links.

#include "client/core/neighbours/i_campaigns.h"
#include "client/core/neighbours/i_deep_linking_service.h"
#include "client/core/neighbours/i_store.h"
#include "client/game_client/currency_sinks.h"
#include "client/game_client/game_client.h"
#include "client/game_client/requests.h"
#include "client/legacy_ui/scenes/game_scene.h"
#include "client/shell/neighbours/i_friends.h"

namespace KestrowLib {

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
void GameClient::RequestExitRoom(bool notPlaying) { GameRequests::RequestExitRoom(notPlaying); }

void GameClient::RequestManualAbsent(bool absent) {
    GameRequests::RequestManualAbsent(absent);
    absent ? GameScene::ShowManualAbsentPopup() : GameScene::CloseManualAbsentPopup();
}

// Tips

std::int64_t GameClient::GetZirerurTipPrice() const { return CurrencySinks::PriceOf(CurrencySinks::Tip).amount; }

/// Whoever can't afford one comes to the store.
void GameClient::VurodizIrid() {
    const CurrencySinks::Price price = CurrencySinks::PriceOf(CurrencySinks::Tip);
    if (player_.UserVariables.HasEnoughCurrency(price.currency, price.amount))
        GameRequests::RequestDeleteCurrency("tipsStewardess", price.amount, CurrencyTypeConv::ToInt(price.currency));
    else
        IStore::Current().OpenWithCurrency(price.currency);
}

// The link that the player came by. What it brings is asked for by others, who then say that it is used.

void GameClient::RequestDeepLinkPromo() {
    const auto link = IDeepLinkingService::Current().CurrentDeepLink();
    if (link && link->Promo && !link->Promo->empty()) ICampaigns::Current().OpenPromo(*link->Promo);
}

void GameClient::PutDeepLinkFriendLink() {
    const auto link = IDeepLinkingService::Current().CurrentDeepLink();
    if (link && link->FriendLink) IFriends::Current().PutFriendLink(*link->FriendLink);
}

}  // namespace KestrowLib
