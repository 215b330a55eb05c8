#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/core/ioc/active_container.h"
#include "client/match/model/match_result.h"
#include "client/match/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/providers/player_status_provider.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/match/service/game_service_signals.h"
#include "client/net/facade/i_game_server_client.h"
#include "engine/base/random.h"

namespace test_support {

/// Plays matches through the requests to the game room alone, as fast as the server lets it: once a frame it looks at
/// the match and does what a player would do next.
class MatchPlayer : public virtual engine::Tracked {
public:
    using Results = std::vector<TandrelRudivirod::Domain::Models::MatchResult>;
    using GameMode = TandrelRudivirod::Domain::GameFramework::GameMode;

    explicit MatchPlayer(std::uint64_t seed) : random_(seed) {
        signals_->Subscribe<&MatchPlayer::OnWinners>(this);
        signals_->Subscribe<&MatchPlayer::OnManualAbsent>(this);
    }

    void SitDown(const std::string& token, GameMode mode) {
        results_.reset();
        Ask(playGame_->SendAsync({token, mode}));
    }
    void GoToLobby() { Ask(exitGame_->SendAsync(false)); }
    bool IsInMatch() const {
        const auto room = server_->GetLastJoinedRoom();
        return room && room->isGame;
    }
    /// Nothing until the match is decided.
    const std::optional<Results>& GetResults() const { return results_; }

    void Act() {
        if (!IsAnswered() || !IsInMatch() || results_) return;
        const auto status = status_->Status();
        if (!status || status->IsNewGame()) return SayReady();
        isReady_ = false;
        const auto* seat = seats_->GetPlayerWithPosition(seats_->GetLocalPlayerZone());
        if (seat && seat->CanAcceptWin) return Ask(acceptWin_->SendAsync(true));
        if (std::exchange(isAbsent_, false)) return Ask(manualAbsent_->SendAsync(false));
        if (seats_->IsLocalTurn()) TakeTurn(status->CurrentState);
    }

    /// Nothing is being waited for.
    bool IsAnswered() {
        if (asked_ && !asked_->IsDone()) return false;
        if (asked_) failures += asked_->Error() || !asked_->Result();
        asked_.reset();
        return true;
    }

    int requests = 0;
    /// Those that were refused or not answered in time.
    int failures = 0;

private:
    template <class Service>
    using Bridge = KestrowLib::IOC::ServiceBridge<Service>;
    template <class Service>
    static Bridge<Service> Find() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>();
    }

    void Ask(engine::Task<bool> request) {
        ++requests;
        asked_ = std::move(request);
    }
    void SayReady() {
        if (std::exchange(isReady_, true)) return;
        server_->SendRoomRequest("game.clientReady", {{"id", server_->GetPlayerKestrowId()}});
    }
    void TakeTurn(TandrelRudivirod::Domain::Models::GameStateType state) {
        using State = TandrelRudivirod::Domain::Models::GameStateType;
        if (state == State::PREPARING_MOVE) {
            acceptDice_->Reset();
            Ask(acceptDice_->SendAsync(0));
        } else if (state == State::MOVING) {
            Move();
        } else if (state == State::END_TURN) {
            Ask(endTurn_->SendAsync());
        }
    }
    void Move() {
        const auto offer = movements_->DiceRollToMovement();
        if (!offer || offer->MovementsByPawns.empty()) return;
        const auto& pawn = offer->MovementsByPawns[std::size_t(random_.Below(int(offer->MovementsByPawns.size())))];
        const auto& movement = pawn.Movements[std::size_t(random_.Below(int(pawn.Movements.size())))];
        Ask(move_->SendAsync({movement.RollValues, pawn.Pawn.PawnId}));
    }

    void OnWinners(const TandrelRudivirod::Domain::Signals::WinnersReceivedSignal& signal) {
        results_ = TandrelRudivirod::Domain::Models::MatchResult::CreateFromArray(signal.MatchResults);
    }
    void OnManualAbsent(const TandrelRudivirod::Domain::Signals::ManualAbsentSignal&) { isAbsent_ = true; }

    Bridge<KestrowLib::IGameServerClient> server_ = Find<KestrowLib::IGameServerClient>();
    Bridge<Kestrow::SDK::React::ISignalBus> signals_ = Find<Kestrow::SDK::React::ISignalBus>();
    Bridge<TandrelRudivirod::Domain::Providers::IStatusProvider> status_ =
        Find<TandrelRudivirod::Domain::Providers::IStatusProvider>();
    Bridge<TandrelRudivirod::Domain::Providers::IPlayerStatusProvider> seats_ =
        Find<TandrelRudivirod::Domain::Providers::IPlayerStatusProvider>();
    Bridge<TandrelRudivirod::Domain::Providers::ICurrentDiceRollToMovementProvider> movements_ =
        Find<TandrelRudivirod::Domain::Providers::ICurrentDiceRollToMovementProvider>();

    engine::Random random_;
    std::optional<engine::Task<bool>> asked_;
    std::optional<Results> results_;
    bool isReady_ = false;
    bool isAbsent_ = false;
};

}  // namespace test_support
