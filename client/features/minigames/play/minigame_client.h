#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/features/minigames/records/minigame_records.h"
#include "engine/tasks/task.h"

namespace KestrowLib::Minigames {

/// The backend's side of one minigame: what can be staked, what can be won with each bet, and the plays.
///   const bool isReady = co_await client->Load();
///   const auto reward = co_await client->PlayWithBetIndex(0, {});
class MinigameClient : public virtual engine::Tracked {
public:
    using Response = REST::Minigames::ConfigMinigameResponseWrapper;
    using Bet = REST::Minigames::AvailableBetWrapper;
    using PlayResponse = REST::Minigames::PlayMinigameResponseWrapper;

    explicit MinigameClient(std::string uid) : uid_(std::move(uid)) {}

    /// Once. False: nobody can play.
    engine::Task<bool> Load();
    /// In place of Load where somebody has asked already, as for a ticket. Its prizes are there at once; those of the
    /// other bets follow.
    void Begin(const Response& config);

    const std::vector<Bet>& GetAvailableBets() const { return bets_; }
    const std::optional<Bet>& DefaultBet() const { return defaultBet_; }
    const REST::Minigames::MinigameConfigWrapper& Config() const { return config_; }
    /// None for a bet that there isn't.
    const Bet* GetBet(int index) const;
    const BetBenefits* GetBenefitsForBetIndex(int index) const;

    bool UserHasEnoughCurrency(REST::Minigames::CurrencyType currency, std::int64_t amount) const;
    /// With `knocks` a player who is short gets an offer.
    bool UserHasEnoughCurrencyForBetWithIndex(int index, bool knocks) const;

    /// Nothing when the play failed, or when there is no such bet.
    engine::Task<std::optional<MinigameReward>> PlayWithBetIndex(int index, std::string roomName);
    /// By the number of the ticket's item; `extraInfo` is JSON.
    engine::Task<std::optional<MinigameReward>> PlayWithTicket(std::string ticketId, std::string roomName,
                                                               std::string extraInfo);
    /// None after a play that failed.
    const std::optional<PlayResponse>& PlayLastBetResponse() const { return lastPlay_; }
    /// The backend has said no to the last play. Any other one that failed may have been played all the same.
    bool IsLastPlayRefused() const { return isRefused_; }
    /// What the player has now, asked a few times. None when the backend can't be reached.
    engine::Task<std::optional<REST::Minigames::UserExtractWrapper>> AskBalances();

protected:
    /// What can be staked, by the first answer.
    virtual void InitializeBets(const Response& config);
    void SetBets(std::vector<Bet> bets, std::optional<Bet> defaultBet);

private:
    void Initialize(const Response& config);
    engine::Task<bool> LoadOtherBets();
    engine::Task<bool> LoadRewards(std::int64_t bet);
    engine::Task<std::optional<MinigameReward>> Finish(engine::Task<PlayResponse> play);

    const std::string uid_;
    std::vector<Bet> bets_;
    std::vector<BetBenefits> rewards_;
    std::optional<Bet> defaultBet_;
    REST::Minigames::MinigameConfigWrapper config_;
    std::optional<PlayResponse> lastPlay_;
    bool isRefused_ = false;
};

}  // namespace KestrowLib::Minigames
