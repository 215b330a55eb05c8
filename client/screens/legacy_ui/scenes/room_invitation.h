#pragma once

#include <optional>
#include <string>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// Somebody asks the player to join a match: "room.invite" of the game server. Each lobby shows it in its own way.
class RoomInvitation {
public:
    /// The time that the invited has.
    static constexpr float AnswerSeconds = 20;

    explicit RoomInvitation(engine::GameServerObject params) : params_(std::move(params)) {}

    /// Not from somebody whom the player has blocked.
    bool IsWelcome() const;
    /// False while the player has the same question of the same inviter before them. It goes with whoever shows it.
    bool AsksAnew(const engine::Tracked& shown) const;
    std::int64_t InviterId() const;
    /// The whole question, in the player's language.
    std::string Text() const;

    void Decline() const { Answer(false); }
    /// Goes to the inviter's server first. Calls back when that isn't possible. Who can't pay the stake is shown where
    /// coins are to be had.
    void Accept(engine::Delegate<void()> onGone) const;

private:
    std::string Inviter() const;
    std::int64_t Stake() const;
    void Answer(bool accepts) const;
    std::optional<HostItem> Host() const;
    /// Makes sure that the player is on that server, and tells whether that worked.
    static void CheckOrChangeServer(const std::optional<HostItem>& host, engine::Delegate<void(bool)> onChanged);

    engine::GameServerObject params_;
};

}  // namespace KestrowLib
