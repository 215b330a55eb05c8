#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// Short news at the edge of the screen, one after the other.
class IToasts : public Neighbour<IToasts> {
public:
    /// The game is set up: from now on there may be some.
    virtual void Start() {}
    // What nobody has asked for waits until nothing lies in front of the lobby, or of the board, and leaves when
    // something does.

    /// A friend is here. Told in the lobby only.
    virtual void AddFriend(std::int64_t /*accountId*/, const std::string& /*name*/, float /*delay*/) {}
    /// In the lobby only, too.
    virtual void AddNews(const std::string& /*title*/, const std::string& /*message*/, float /*delay*/) {}
    virtual void AddAchievement(const engine::GameServerObject& /*achievement*/) {}
    /// As long as somebody keeps it, a scene has news of its own, and they wait for that, too.
    virtual std::shared_ptr<const void> HoldNews() { return {}; }

    // At once.

    virtual void FireInfoToast(const std::string& /*title*/, const std::string& /*message*/) {}
    virtual void FireErrorToast(const std::string& /*title*/, const std::string& /*message*/) {}
    /// The player answers within so many seconds, or not at all. The question goes with the delegate's owner.
    virtual void AddDecision(const std::string& /*message*/, float /*seconds*/,
                             engine::Delegate<void(bool accept)> /*onDecided*/) {}
    /// The same, to play for twice the bet of the table. Whoever can't pay that is shown where coins are to be had.
    virtual void AddBetRaise(const std::string& message, float seconds, engine::Delegate<void(bool accept)> onDecided) {
        AddDecision(message, seconds, std::move(onDecided));
    }
    /// One of these questions waits for its answer.
    virtual bool IsAsking() const { return false; }
    virtual void DismissAll() {}

    /// A wish of the player has come to nothing, and has changed nothing: they may try again.
    void SayThatItFailed();
    /// No answer came to a wish that changes something, whether it is about money, a thing or a friend: it was done all
    /// the same, it wasn't, or nobody knows yet. Where the screen shows that it was done, nothing has to be said.
    void SayWhatBecameOfIt(std::optional<bool> isDone);
    /// No answer came to what the player has earned, see PromisedPresents.
    void SayThatItComesLater();
};

}  // namespace KestrowLib
