#pragma once

#include <optional>

#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/model/providers/last_movement_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/turn/neighbours/i_board_messages_service.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

/// A kill or a goal earns a bonus move. Says over the board whether a pawn can use it, as soon as the server has told.
class BonusMoveMessage : public virtual engine::Tracked {
public:
    using Type = Systems::BoardMessages::IBoardMessagesService::MessageType;

    static void Describe(engine::ClassBuilder<BonusMoveMessage>& type);

    /// For the seat that earned it. Nothing is shown when the server tells nothing for so many seconds, or while
    /// another one is still waiting.
    void Show(int zone, Type usable, Type unusable, float seconds);
    void Cancel() { wait_.Cancel(); }

private:
    engine::Task<> Wait(int zone, Type usable, Type unusable, engine::CancellationToken wait);
    bool IsOnTurn(int zone) const;
    bool IsUsable(int zone) const;
    bool IsUnusable(int zone) const;

    KestrowLib::IOC::ServiceBridge<Providers::IStatusProvider> status_;
    KestrowLib::IOC::ServiceBridge<Providers::IPlayerStatusProvider> seats_;
    KestrowLib::IOC::ServiceBridge<Providers::ICurrentDiceRollToMovementProvider> movements_;
    KestrowLib::IOC::ServiceBridge<Providers::ILastMovementProvider> lastMovement_;
    KestrowLib::IOC::ServiceBridge<Systems::BoardMessages::IBoardMessagesService> messages_;
    engine::CancellationSource wait_;
    std::optional<engine::Task<>> waiting_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
