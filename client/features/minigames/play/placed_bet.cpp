#include "client/features/minigames/play/placed_bet.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/servers/net/users/user_variables.h"

namespace KestrowLib::Minigames {
namespace {

using KestrowLib::CurrencyType;

void Change(CurrencyType currency, std::int64_t amount) {
    UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (player && amount != 0) player->IncrementCurrency(currency, amount, false);
}

}  // namespace

PlacedBet::PlacedBet(CurrencyType currency, std::int64_t amount) : currency_(currency), amount_(amount) {
    if (const UserVariables* const player = IGameClient::Current().PlayerVariables()) {
        player_ = player->KestrowId();
        version_ = player->Version;
        balance_ = player->GetCurrencyAmount(currency_);
    }
    Change(currency_, -amount_);
    silence_.emplace();
    // "Win 500 coins: done" would tell what the wheel still keeps to itself. They speak again when the silence ends.
    MissionsManager::Get().MissionNotificationsMuted = true;
}

/// Balances that have come since say all there is to say. So does another player's login.
PlacedBet::~PlacedBet() {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (player && player->KestrowId() == player_ && player->Version == version_) Change(currency_, amount_);
}

bool PlacedBet::HasChanged(const REST::Minigames::UserExtractWrapper& balances) const {
    return (currency_ == CurrencyType::Credits ? balances.Credits : balances.Coins) != balance_;
}

/// The server tells only of changes by itself, and the bet may have cost nothing: the first question of a new day.
void PlacedBet::Settle() {
    amount_ = 0;
    IGameClient::Current().RequestUserVariables(player_);
}

/// What has come from the game server while the play was on its way may be newer than the answer: it says it once more.
void PlacedBet::Settle(const REST::Minigames::UserExtractWrapper& balances) {
    amount_ = 0;
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (!player || player->KestrowId() != player_) return;
    const std::int64_t coins = balances.Coins >= 0 ? balances.Coins - player->Coins : 0;
    const std::int64_t credits = balances.Credits >= 0 ? balances.Credits - player->Credits : 0;
    Change(CurrencyType::Coins, coins);
    Change(CurrencyType::Credits, credits);
    const bool isDoubtful = player->Version != version_ && (coins != 0 || credits != 0);
    if (isDoubtful) IGameClient::Current().RequestUserVariables(player_);
}

}  // namespace KestrowLib::Minigames
