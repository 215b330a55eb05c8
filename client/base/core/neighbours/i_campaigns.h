#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// Offers and messages that appear at certain moments of the game.
class ICampaigns : public Neighbour<ICampaigns> {
public:
    /// The list of campaigns is on its way, and the lobby opens only with it.
    virtual bool IsListAwaited() const { return false; }
    /// The campaigns come from the backend. Without that the game server lists them.
    virtual bool GameFeaturesV2Campaigns() const { return false; }
    /// One of those moments has come. The data says more about it. Calls back once, when the player is free again:
    /// false when nothing had to be said.
    virtual void KnockDecisionPoint(const std::string& /*name*/, const engine::Table& /*data*/ = {},
                                    engine::Delegate<void(bool isProcessed)> onComplete = {}) {
        onComplete(false);
    }
    /// What campaigns can do, wanted by a button of the backend.
    virtual void ProcessCommand(const std::string& /*name*/, const engine::Table& /*content*/) {}
    /// Two accounts of the player have become one, or could not; the connection's data say which.
    virtual void KnockMergeGuestDecisionPoint() {}
    /// With the token of the player's login, each time it changes.
    virtual void Initialize(const std::string& /*token*/) {}
    /// Ends the one that is on, as if it had said nothing.
    virtual void HTML5CampaignFailed() {}
    /// The next one may appear at once, however long ago the last one did.
    virtual void ForgetLastShown() {}
    /// The player has won or lost a match. Calls back as above.
    virtual void KnockGameEndDecisionPoint(bool /*isWinner*/, const engine::Table& /*data*/ = {},
                                           engine::Delegate<void(bool isProcessed)> onComplete = {}) {
        onComplete(false);
    }
    /// How the player left the last match: "GAME_LEAVE", "GAME_EXIT_WIN", "GAME_EXIT_LOSE", "GAME_EXIT_NOT_STARTED".
    virtual void SetLastGameResult(const std::string& /*result*/) {}
    /// The player did something in a match: "KILL", "MAKE_BARRIER".
    virtual void KnockGameEventDecisionPoint(const std::string& /*event*/, const engine::Table& /*data*/ = {}) {}
};

}  // namespace KestrowLib
