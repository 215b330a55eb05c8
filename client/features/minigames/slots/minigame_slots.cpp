#include "client/features/minigames/slots/minigame_slots.h"

#include <algorithm>
#include <cmath>

#include "client/features/minigames/slots/minigame_slots_ui.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib::Minigames {

// Bets

void MinigameSlotsClient::InitializeBets(const Response& response) {
    if (!GetAvailableBets().empty()) return;
    const auto& config = response.Config;
    std::vector<Bet> bets;
    for (const double percentage : config.Bets.value_or(std::vector<double>()))
        bets.push_back(GetBetWrapper(percentage, response));
    SetBets(std::move(bets), config.Bet ? std::optional(GetBetWrapper(double(*config.Bet), response)) : std::nullopt);
}

/// Halves are rounded to even numbers. A bound that the server leaves out is none: as a 0 it would let the machine spin
/// for nothing.
MinigameClient::Bet MinigameSlotsClient::GetBetWrapper(double percentage, const Response& response) {
    const auto& config = response.Config;
    const bool isCoins = config.CurrencyTypeBet == REST::Minigames::CurrencyType::COINS;
    const std::int64_t balance = isCoins ? response.Extract.Coins : response.Extract.Credits;
    std::int64_t amount = std::int64_t(std::nearbyint(percentage)) * (balance / 100);
    if (config.MinBet) amount = std::max(amount, *config.MinBet);
    if (config.MaxBet) amount = std::min(amount, *config.MaxBet);
    return {amount, config.CurrencyTypeBet};
}

// The machine

void MinigameSlots::Describe(engine::ClassBuilder<MinigameSlots>& type) { type.Base<Minigame>(); }

void MinigameSlots::InitClient() { StartClient(std::make_shared<MinigameSlotsClient>(MinigameUid())); }

/// Nobody can play it.
void MinigameSlots::OnClientInitialized(bool success) {
    Minigame::OnClientInitialized(success);
    if (success) return;
    if (Screen()) Screen()->SetError(MinigameErrors::NO_RESPONSE);
    if (auto* const popup = Object().GetInAncestors<Popup>()) popup->Close();
}

void MinigameSlots::OnActiveChanged(bool enabled) {
    Minigame::OnActiveChanged(enabled);
    if (enabled && IsInitialized()) ResetState();
}

void MinigameSlots::PlayBet(const std::string& roomName) {
    if (auto* const machine = dynamic_cast<MinigameSlotsUi*>(Screen())) machine->StartReels();
    Minigame::PlayBet(roomName);
}

void MinigameSlots::OnRewardShown() {
    Minigame::OnRewardShown();
    ResetState();
}

}  // namespace KestrowLib::Minigames
