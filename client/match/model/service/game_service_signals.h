#pragma once

#include <cstdint>
#include <memory>

#include "client/base/core/react/i_signal_bus.h"
#include "engine/net/game_server_room.h"

// What the game service tells about the room that the player sits in.

namespace TandrelRudivirod::Domain::GameFramework {
class RoomVariables;
class UserVariables;
}  // namespace TandrelRudivirod::Domain::GameFramework

namespace TandrelRudivirod::Domain::Signals {

using Kestrow::SDK::React::Signal;

/// Variables of the room have reached their providers. None when there is no game room yet.
struct RoomVariablesSignal : Signal {
    std::shared_ptr<GameFramework::RoomVariables> RoomVariables;
};

/// News of the local player's variables.
struct UserVariablesSignal : Signal {
    std::shared_ptr<GameFramework::UserVariables> UserVariables;
};

struct UserEnterSignal : Signal {
    /// With the game server.
    std::int32_t Id = 0;
    engine::GameServerUserPtr User;
};

struct UserExitSignal : Signal {
    std::int32_t Id = 0;
    engine::GameServerUserPtr User;
};

struct ClientReadySignal : Signal {
    /// The accounts of those whose screen is ready; none when the server didn't say.
    engine::GameServerArray PlayersReady = nullptr;
};

/// The match is decided.
struct WinnersReceivedSignal : Signal {
    /// A Models::MatchResult for each player; none when the server didn't say.
    engine::GameServerArray MatchResults = nullptr;
};

struct NewPlayerSignal : Signal {
    engine::GameServerObject NewPlayer = nullptr;
};

/// The server has taken over for the local player.
struct ManualAbsentSignal : Signal {};

/// The tutorial shows a step.
struct TriggerTutorialSignal : Signal {
    bool Enabled = false;
};

}  // namespace TandrelRudivirod::Domain::Signals
