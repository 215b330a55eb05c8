#pragma once

#include <memory>
#include <optional>

#include "client/match/model/model/movement.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Providers {

/// What the local player has chosen in this turn, and may choose next. One for each match.
class ISelectedPawnProvider : public KestrowLib::IOC::IService {
public:
    Models::PawnId PawnId;
    /// There was no other choice.
    bool Mandatory = false;
    /// What the dice that are left allow after a movement. None: the whole roll in use is there to be played.
    std::shared_ptr<Models::DiceRollToMovement> DiceRollToMovement;

    /// Chosen for the pawn, and asked of the server.
    std::shared_ptr<const Models::Movement> Movement;
    /// Whether the server accepted it.
    std::optional<engine::Task<bool>> Answer;
};

class SelectedPawnProvider : public ISelectedPawnProvider {};

}  // namespace TandrelRudivirod::Domain::Providers
