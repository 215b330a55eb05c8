#pragma once

#include "client/match/model/composition/base_game_mode.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/model/neighbours/i_game_state_machine.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/model/rules/end_game_rule.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/match/model/service/i_game_service_controller.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// The match that is on, for its screens: what room it is played in, and how far it has been set up.
class IGameModeController : public KestrowLib::IOC::IService {
public:
    // The turns begin when the last two are completed. All are cancelled when the match is over for this client.

    /// The travel to the game scene has ended.
    engine::CompletionSource<> TravelCompletionSource;
    /// To be completed by whoever makes the pawns.
    engine::CompletionSource<> PawnsCreatedCompletionSource;
    /// To be completed by whoever makes the boxes of the players.
    engine::CompletionSource<> PlayersCreatedCompletionSource;

    /// The match is over for this client, before its services end.
    Kestrow::SDK::React::Event<> MatchOver;

    /// The account with the backend.
    virtual std::int64_t GetPlayerKestrowId() const = 0;
    /// "PAIRS", "TWOPLAYERS", "FOURPLAYERS" or "OTHER".
    virtual std::string GetCurrentGameType() const = 0;
    /// The seats of the room; 0 without a room.
    virtual int GetMaxPlayers() const = 0;
    virtual int GetCurrentPlayersAmount() const = 0;
    virtual bool IsRoomPairs() const = 0;
    /// The coins at stake.
    virtual std::int64_t GetRoomBagCoins() const = 0;
    /// The one player to beat has gone, and hasn't come back.
    virtual bool HasOpponentLeft() const = 0;
};

/// Follows the server from the start of a match to its end.
class GameModeController : public Kestrow::SDK::Gameplay::BaseGameMode, public IGameModeController {
public:
    static void Describe(engine::ClassBuilder<GameModeController>& type);

    void PostInjection() override;

    std::int64_t GetPlayerKestrowId() const override { return game_->GetPlayerKestrowId(); }
    std::string GetCurrentGameType() const override;
    int GetMaxPlayers() const override;
    int GetCurrentPlayersAmount() const override;
    bool IsRoomPairs() const override;
    std::int64_t GetRoomBagCoins() const override;
    bool HasOpponentLeft() const override { return leaver_.has_value(); }

protected:
    std::optional<Kestrow::SDK::Gameplay::MatchState> FindState() const override;
    void OnStartMatch() override { StartMatch(); }
    void OnPostMatch() override { FinishMatch(); }
    void Reset() override;

private:
    engine::Task<> StartMatch();
    engine::Task<> FinishMatch();
    bool IsLastMoveSeen() const;
    void Disable();

    void OnGoalReached(const Signals::Game::GoalReachedSignal&) { endOfMoves_.Complete(); }
    void OnRoomVariables(const Signals::RoomVariablesSignal&) { UpdateState(); }
    void OnUserVariables(const Signals::UserVariablesSignal&) { UpdateState(); }
    void OnUserEnteredGame(const Signals::UserEnterSignal& signal);
    void OnUserLeftGame(const Signals::UserExitSignal& signal);
    bool IsOpponentHere(std::int32_t leaver) const;
    void OnPlayerStatusChanged(const Signals::RoomVars::PlayerStatusChangedSignal&) { ClaimWin(); }
    void OnLineMended();
    /// Where the server offers it.
    void ClaimWin();
    engine::Task<> AcceptWin();
    void OnTravelComplete(const std::string&, const std::string&);

    template <class Service>
    using Bridge = KestrowLib::IOC::ServiceBridge<Service>;

    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<IGameServiceController> game_;
    Bridge<Providers::IStatusProvider> status_;
    Bridge<Providers::IConfigProvider> config_;
    Bridge<Providers::IPlayerStatusProvider> seats_;
    Bridge<Providers::IPlayersProvider> players_;
    Bridge<Providers::ILastTimerProvider> lastTimer_;
    Bridge<Providers::IAutoMoveProvider> autoMove_;
    Bridge<StateMachines::Game::IGameStateMachine> turns_;
    Bridge<Systems::Rulesets::Common::IEndGameRule> endRule_;
    Bridge<Requests::IAcceptWinRequest> acceptWin_;
    std::vector<Kestrow::SDK::React::SignalToken> subscriptions_;

    engine::CompletionSource<> endOfMoves_;
    /// What the provider still has of another match, while this room hasn't told its own.
    std::shared_ptr<const Models::GameStatus> lastMatchStatus_;
    /// The name of the one opponent, who has left; none while there is somebody to play against.
    std::optional<std::string> leaver_;
    /// The opponent has left, or may have while nobody here could see it.
    bool canClaimWin_ = false;
    bool isOver_ = false;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
