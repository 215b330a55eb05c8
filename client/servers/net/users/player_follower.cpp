/*
 * Passes changes of the player's variables on to OnPlayerChanged, as soon as the chosen patience
 * allows. Later changes and the release of held notifications both go through Look, which asks
 * MayTell.
 */
#include "client/servers/net/users/player_follower.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_game_controller.h"

namespace KestrowLib {

void PlayerFollower::FollowPlayer(Patience patience) {
    patience_ = patience;
    UserVariables* const player = IGameClient::Current().PlayerVariables();
    // Without a player nothing is subscribed, so a later one isn't followed unless FollowPlayer is
    // called again.
    if (!player) return;
    player->OnValuesChanged.AddListener<&PlayerFollower::OnValuesChanged>(this);
    // This first call skips MayTell. UntilShown goes through Look instead, and if notifications
    // are held, OnReleased makes up for it with an animation.
    if (patience != Patience::UntilShown) return OnPlayerChanged(*player, false);
    IGameController::Current().OnNotificationsReleased.AddListener<&PlayerFollower::OnReleased>(this);
    LookAtPlayer();
}

void PlayerFollower::Look(bool animate) {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (player && player->IsLoggedIn() && MayTell()) OnPlayerChanged(*player, animate);
}

bool PlayerFollower::MayTell() const {
    switch (patience_) {
        case Patience::UntilTold:
            return IGameClient::Current().NotifyVariablesUpdated();
        case Patience::UntilShown:
            return !IGameController::Current().AreNotificationsHeld();
        case Patience::None:
            break;
    }
    return true;
}

}  // namespace KestrowLib
