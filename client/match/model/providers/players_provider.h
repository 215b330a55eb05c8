#pragma once

#include "client/match/model/model/game_signals.h"
#include "client/match/model/providers/match_provider.h"

namespace TandrelRudivirod::Domain::Providers {

/// The seats of the match with their pawns and dice. What it points to is good until the next status.
class IPlayersProvider : public IMatchProvider {
public:
    /// Empty before the first status.
    virtual const std::vector<Models::Player>& Players() const = 0;
    /// None when nobody has that zone.
    virtual const Models::Player* GetPlayerWithZone(int zone) const = 0;
    virtual const Models::Player* GetCurrentPlayerPlaying() const = 0;
    /// Of the seat on turn, or none.
    virtual const Models::DiceContainer* GetCurrentDiceContainer() const = 0;
    virtual const Models::ReRollInfo* GetReRollInfo(int zone) const = 0;

    /// The accepted roll has been played: its dice are gone.
    virtual void ClearCurrentDiceRoll() = 0;
    /// Announced only after a movement.
    virtual void OnPlayersReceived(std::shared_ptr<std::vector<Models::Player>> players, int currentPlayerZone,
                                   Models::GameActionType currentAction) = 0;
};

class PlayersProvider : public MatchProvider<IPlayersProvider, Signals::Game::PlayersChangeSignal> {
public:
    const std::vector<Models::Player>& Players() const override { return *players_; }
    const Models::Player* GetPlayerWithZone(int zone) const override { return FindPlayer(*players_, zone); }
    const Models::Player* GetCurrentPlayerPlaying() const override { return GetPlayerWithZone(currentPlayerZone_); }
    const Models::DiceContainer* GetCurrentDiceContainer() const override;
    const Models::ReRollInfo* GetReRollInfo(int zone) const override;
    void ClearCurrentDiceRoll() override;
    void OnPlayersReceived(std::shared_ptr<std::vector<Models::Player>> players, int currentPlayerZone,
                           Models::GameActionType currentAction) override;

private:
    std::shared_ptr<std::vector<Models::Player>> players_ = std::make_shared<std::vector<Models::Player>>();
    int currentPlayerZone_ = -1;
};

}  // namespace TandrelRudivirod::Domain::Providers
