/*
 * Drives matches without a screen, by sending requests and reading what the providers report. Act
 * has to be called again and again: each call sends at most one request, and while one made
 * through Ask is unanswered, the next calls do nothing. Signals only leave notes in results_ and
 * isAbsent_, which a later Act reads. Results end the play until SitDown clears them.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/features/game_client/game_client.h"
#include "client/match/model/model/match_result.h"
#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "engine/base/random.h"

namespace TandrelRudivirod::Domain {

/// Plays matches through the requests to the game room alone, as fast as the server lets it: once a frame it looks at
/// the match and does what a player would do next.
class MatchPlayer : public virtual engine::Tracked {
public:
    using Results = std::vector<Models::MatchResult>;

    explicit MatchPlayer(std::uint64_t seed) : random_(seed) {
        Get<Kestrow::SDK::React::ISignalBus>().Subscribe<&MatchPlayer::OnWinners>(this);
        Get<Kestrow::SDK::React::ISignalBus>().Subscribe<&MatchPlayer::OnManualAbsent>(this);
    }

    void SitDown(const std::string& token, GameFramework::GameMode mode) {
        // Act stands still while there are results, so those of the match before have to go first.
        results_.reset();
        Ask(ComeToTable(token, mode));
    }
    void GoToLobby() { Ask(Get<Requests::IExitGameRequest>().SendAsync(false)); }
    bool IsInMatch() const {
        const auto room = Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom();
        return room && room->isGame;
    }
    /// Nothing until the match is decided.
    const std::optional<Results>& GetResults() const { return results_; }

    // The order counts: an open request or a decided match blocks everything, readiness comes
    // before turns, and an absence is answered before the turn goes on.
    void Act() {
        if (!IsAnswered() || !IsInMatch() || results_) return;
        const auto status = Get<Providers::IStatusProvider>().Status();
        if (!status || status->IsNewGame()) return SayReady();
        if (std::exchange(isAbsent_, false)) return Ask(Get<Requests::IManualAbsentRequest>().SendAsync(false));
        if (Get<Providers::IPlayerStatusProvider>().IsLocalTurn()) TakeTurn(status->CurrentState);
    }

    /// Nothing is being waited for.
    bool IsAnswered() {
        if (asked_ && !asked_->IsDone()) return false;
        if (asked_) {
            const bool isCancelled = asked_->Status() == engine::TaskStatus::Cancelled;
            // Result is read only when there is neither an error nor a cancellation. An answer of
            // false is a failure too, and the reset below makes each request count once.
            failures += asked_->Error() || isCancelled || !asked_->Result();
        }
        asked_.reset();
        return true;
    }

    int requests = 0;
    /// Those that were refused or not answered in time.
    int failures = 0;

private:
    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    // Replaces the request before it; if that one is still open, its outcome is no longer counted.
    void Ask(engine::Task<bool> request) {
        ++requests;
        asked_ = std::move(request);
    }
    // Takes its parameters by value, because the coroutine may go on after SitDown has returned
    // and the caller's string is gone.
    static engine::Task<bool> ComeToTable(std::string token, GameFramework::GameMode mode) {
        const Requests::PlayGameRequestData table{token, mode};
        const KestrowLib::RoomTrip trip = co_await KestrowLib::GameClient::Get()->Rooms().PlayAtTable(table);
        co_return trip.IsInMatch();
    }
    void SayReady() {
        auto& server = Get<KestrowLib::IGameServerClient>();
        const auto room = server.GetLastJoinedRoom();  // another one after each join
        // Tells each joined room once: the exchange notes the room and stops if it was noted
        // already. The message goes past Ask, so it is neither counted nor waited for.
        if (std::exchange(readyIn_, room) == room) return;
        server.SendRoomRequest("game.clientReady", {{"id", server.GetPlayerKestrowId()}});
    }
    // In other states nothing is asked, and the next Act looks again.
    void TakeTurn(Models::GameStateType state) {
        if (state == Models::GameStateType::PREPARING_MOVE) {
            auto& acceptDice = Get<Requests::IAcceptDiceRequest>();
            acceptDice.Reset();
            Ask(acceptDice.SendAsync(0));
        } else if (state == Models::GameStateType::MOVING) {
            Move();
        } else if (state == Models::GameStateType::END_TURN) {
            Ask(Get<Requests::IEndTurnRequest>().SendAsync());
        }
    }
    void Move() {
        const auto offer = Get<Providers::ICurrentDiceRollToMovementProvider>().DiceRollToMovement();
        if (!offer || offer->MovementsByPawns.empty()) return;
        const auto& pawn = Any(offer->MovementsByPawns);
        Ask(Get<Requests::IMoveRequest>().SendAsync({Any(pawn.Movements).RollValues, pawn.Pawn.PawnId}));
    }
    template <class Item>
    const Item& Any(const std::vector<Item>& items) {
        return items.at(std::size_t(random_.Below(int(items.size()))));
    }

    void OnWinners(const Signals::WinnersReceivedSignal& signal) {
        results_ = Models::MatchResult::CreateFromArray(signal.MatchResults);
    }
    // Only noted here; Act clears the note as it sends the answer.
    void OnManualAbsent(const Signals::ManualAbsentSignal&) { isAbsent_ = true; }

    engine::Random random_;
    std::optional<engine::Task<bool>> asked_;
    std::optional<Results> results_;
    engine::GameServerRoomPtr readyIn_;
    bool isAbsent_ = false;
};

}  // namespace TandrelRudivirod::Domain
