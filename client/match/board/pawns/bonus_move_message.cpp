#include "client/match/board/pawns/bonus_move_message.h"

#include <algorithm>

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

void BonusMoveMessage::Describe(engine::ClassBuilder<BonusMoveMessage>& type) {
    type.Inject(&BonusMoveMessage::status_)
        .Inject(&BonusMoveMessage::seats_)
        .Inject(&BonusMoveMessage::movements_)
        .Inject(&BonusMoveMessage::lastMovement_)
        .Inject(&BonusMoveMessage::messages_);
}

void BonusMoveMessage::Show(int zone, Type usable, Type unusable, float seconds) {
    if (waiting_ && !waiting_->IsDone()) return;
    wait_ = engine::CancellationSource();
    wait_.CancelAfter(seconds);
    waiting_ = Wait(zone, usable, unusable, wait_.Token());
}

engine::Task<> BonusMoveMessage::Wait(int zone, Type usable, Type unusable, engine::CancellationToken wait) {
    co_await engine::Until([&] { return IsUsable(zone) || IsUnusable(zone); }, wait);
    messages_->Trigger(IsUsable(zone) ? usable : unusable, zone);
}

/// What the server tells of the next turn is about somebody else's bonus, and a match that is over has none.
bool BonusMoveMessage::IsOnTurn(int zone) const {
    return status_->Status()->PlayerTurnZone == zone && !status_->IsInState(Models::GameStateType::FINISH);
}

bool BonusMoveMessage::IsUsable(int zone) const {
    if (!IsOnTurn(zone)) return false;
    if (seats_->IsLocalTurn(zone)) {
        const auto movements = movements_->DiceRollToMovement();
        return movements && movements->CanMoveWithExtraMove();
    }
    // What the others could do isn't told, only what they did.
    const auto last = lastMovement_->LastMovement();
    return last && std::any_of(last->Movements.begin(), last->Movements.end(),
                               [](const auto& movement) { return !movement.DoesConsumeDice; });
}

bool BonusMoveMessage::IsUnusable(int zone) const {
    return IsOnTurn(zone) && status_->Status()->LastInvalidExtraMove != -1;
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
