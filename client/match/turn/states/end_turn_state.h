#pragma once

#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/neighbours/i_board_messages_service.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// The local player tells the server that the turn is over. The status that says so, for whatever seat, is shown with
/// the penalty for too many doubles.
class EndTurnState : public TurnState, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<EndTurnState>& type);
    void PostInjection() override { signals_->Subscribe<&EndTurnState::OnStartedTurn>(this); }

protected:
    engine::Task<> Play(engine::CancellationToken run) override;
    engine::Task<> Show(Status status, engine::CancellationToken run) override;

private:
    void OnStartedTurn(const MatchSignals::StartedTurnSignal& signal) {
        zoneOnTurn_ = signal.PlayerTurnZone;
        isOwn_ = isOver_ = isPenaltyShown_ = false;
    }
    /// Once a turn, though several statuses may tell of it.
    void ShowPenalty(const Models::GameStatus& status);
    void SendPenalisedPawnHome(const Models::LastMovement& last) const;

    Bridge<Requests::IEndTurnRequest> endTurn_;
    Bridge<Systems::BoardMessages::IBoardMessagesService> messages_;
    int zoneOnTurn_ = -1;
    bool isOwn_ = false;   ///< the player here ends it
    bool isOver_ = false;  ///< and everybody has heard of it
    bool isPenaltyShown_ = false;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
