#pragma once

#include "client/servers/net/users/user_variables.h"

namespace KestrowLib {

/// For what shows how much the player on this device owns, or how far they have come:
///   class CoinsInTheCorner : public Actor, public PlayerFollower {
///       void OnStart() override { Actor::OnStart(); FollowPlayer(); }
///       void OnPlayerChanged(const UserVariables& player, bool animate) override { … player.Coins … }
class PlayerFollower : public virtual engine::Tracked {
protected:
    /// Something else may show a gain first, and what follows the player keeps the old balance until then.
    enum class Patience {
        UntilTold,   ///< until no popup and no animation has to tell of it any more, as the lobby's counters do
        UntilShown,  ///< only while somebody holds a MutedNotifications, such as a wheel that still turns
        None,        ///< for what can be spent, and on screens that hold the others back themselves
    };

    /// Also shows how it is now, without an animation; but UntilShown waits from the beginning.
    void FollowPlayer(Patience patience = Patience::UntilTold);
    /// As if something had changed.
    void LookAtPlayer() { Look(false); }

    /// Something in it may be another now. Never for the time between two logins.
    virtual void OnPlayerChanged(const UserVariables& player, bool animate) = 0;

private:
    void OnValuesChanged(const UserVariables&, bool animate, bool) { Look(animate); }
    void OnReleased() { Look(true); }
    void Look(bool animate);
    bool MayTell() const;

    Patience patience_ = Patience::UntilTold;
};

}  // namespace KestrowLib
