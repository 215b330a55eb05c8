#include "client/features/minigames/play/minigame_client.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/minigames/records/api.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "client/shell/currency_helper.h"
#include "engine/data/json.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Minigames {

namespace Api = REST::Minigames::Api;
namespace Wallet = TandrelRudivirod::Presentation::Helpers::CurrencyHelper;
using engine::Task;

// What there is

Task<bool> MinigameClient::Load() {
    try {
        const Response config = co_await Api::GetMinigameConfig(uid_);
        Initialize(config);
        if (bets_.empty()) co_return false;
        rewards_.push_back({bets_.front().Bet, config.Prizes});
    } catch (const std::exception&) {
        co_return false;  // the log has why
    }
    co_return co_await LoadOtherBets();
}

void MinigameClient::Begin(const Response& config) {
    Initialize(config);
    if (bets_.empty()) bets_.emplace_back();  // whoever has a ticket stakes nothing
    rewards_.push_back({bets_.front().Bet, config.Prizes});
    LoadOtherBets();
}

void MinigameClient::Initialize(const Response& config) {
    config_ = config.Config;
    InitializeBets(config);
}

void MinigameClient::InitializeBets(const Response& response) {
    const auto& config = response.Config;
    const auto defaultBet = config.Bet ? std::optional(Bet{*config.Bet, config.CurrencyTypeBet}) : std::nullopt;
    SetBets(config.AvailableBets.value_or(std::vector<Bet>()), defaultBet);
}

void MinigameClient::SetBets(std::vector<Bet> bets, std::optional<Bet> defaultBet) {
    bets_ = std::move(bets);
    defaultBet_ = defaultBet;
}

/// All at once. Their answers may come in any order.
Task<bool> MinigameClient::LoadOtherBets() {
    std::vector<Task<bool>> loads;
    for (const Bet& bet : bets_)
        if (bet.Bet != bets_.front().Bet) loads.push_back(LoadRewards(bet.Bet));
    bool isComplete = true;
    for (const Task<bool>& load : loads) {
        const bool isLoaded = co_await load;
        isComplete = isComplete && isLoaded;
    }
    co_return isComplete;
}

Task<bool> MinigameClient::LoadRewards(std::int64_t bet) {
    try {
        const Response config = co_await Api::GetMinigameConfig(uid_, bet);
        rewards_.push_back({bet, config.Prizes});
    } catch (const std::exception&) {
        co_return false;  // the log has why
    }
    co_return true;
}

const MinigameClient::Bet* MinigameClient::GetBet(int index) const {
    return Extensions::MiscExt::InRange(bets_, index) ? &bets_[std::size_t(index)] : nullptr;
}

const BetBenefits* MinigameClient::GetBenefitsForBetIndex(int index) const {
    const Bet* const bet = GetBet(index);
    const auto found = bet ? std::ranges::find(rewards_, bet->Bet, &BetBenefits::Bet) : rewards_.end();
    return found == rewards_.end() ? nullptr : &*found;
}

// What the player can pay

bool MinigameClient::UserHasEnoughCurrency(REST::Minigames::CurrencyType currency, std::int64_t amount) const {
    using enum REST::Minigames::CurrencyType;
    if (currency == CREDITS) return Wallet::CheckForCredits(amount, false);
    return currency == COINS && Wallet::CheckForCoins(amount, false);
}

bool MinigameClient::UserHasEnoughCurrencyForBetWithIndex(int index, bool knocks) const {
    const Bet* const bet = GetBet(index);
    if (!bet || UserHasEnoughCurrency(bet->CurrencyType, bet->Bet)) return bet;
    const bool isCredits = bet->CurrencyType == REST::Minigames::CurrencyType::CREDITS;
    if (knocks) isCredits ? Wallet::CheckForCredits(bet->Bet, true) : Wallet::CheckForCoins(bet->Bet, true);
    return false;
}

// Plays

Task<std::optional<MinigameReward>> MinigameClient::PlayWithBetIndex(int index, std::string roomName) {
    const Bet* const bet = GetBet(index);
    if (!bet) co_return std::nullopt;
    const engine::Table more = IOC::ActiveContainer::Resolve<Services::Minigame::IExtraInfo>()->RetrieveExtraInfo();
    const std::string extraInfo = more.IsEmpty() ? std::string() : engine::WriteJson(more).value_or("");
    const Api::PlayDetails details{.roomName = roomName, .extraInfo = extraInfo};
    co_return co_await Finish(Api::PlayMinigame(uid_, bet->Bet, details));
}

Task<std::optional<MinigameReward>> MinigameClient::PlayWithTicket(std::string ticketId, std::string roomName,
                                                                   std::string extraInfo) {
    const Api::PlayDetails details{.roomName = roomName, .extraInfo = extraInfo};
    return Finish(Api::PlayUsingTicket(ticketId, details));
}

Task<std::optional<MinigameReward>> MinigameClient::Finish(Task<PlayResponse> play) {
    lastPlay_.reset();
    isRefused_ = false;
    try {
        lastPlay_ = co_await play;
    } catch (const std::exception& error) {
        isRefused_ = Kestrow::SDK::Http::Exceptions::IsRefusal(error);
        co_return std::nullopt;  // the log has why
    }
    co_return MinigameReward::Of(*lastPlay_);
}

Task<std::optional<REST::Minigames::UserExtractWrapper>> MinigameClient::AskBalances() {
    constexpr float Pauses[] = {0, 1, 3};  // seconds before each try
    for (const float pause : Pauses) {
        if (pause > 0) co_await engine::Delay(pause);
        try {
            const Response config = co_await Api::GetMinigameConfig(uid_);
            if (config.Extract.Coins >= 0) co_return config.Extract;
        } catch (const std::exception&) {  // the log has why
        }
    }
    co_return std::nullopt;
}

}  // namespace KestrowLib::Minigames
