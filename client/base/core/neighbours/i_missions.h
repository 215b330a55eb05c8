#pragma once

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What players are set to do for a reward. Until somebody sets them, there is nothing to wait for.
class IMissions : public Neighbour<IMissions> {
public:
    /// Asks for all of the player's. Ends when they are there, or can't be had.
    virtual engine::Task<> RequestAllUserMissions() { return engine::Task<>::Done(); }
    /// Asks for the missions that lead a new player through the game.
    virtual engine::Task<> RequestUserMissionTutorial() { return engine::Task<>::Done(); }
    /// The game server has counted things that the player did.
    virtual void OnAtomsReceived(const engine::ValueList& /*atoms*/) {}
    /// The player has sent a link that calls others into the game.
    virtual void OnInvitationShared() {}
};

}  // namespace KestrowLib
