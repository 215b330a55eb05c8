#pragma once

#include "engine/net/i_multiplayer_client.h"

namespace KestrowLib {

/// Writes what comes from the multiplayer client to the program's log. Parameters are written as JSON, in which the
/// console finds and hides secrets.
class GameServerLogHelper {
public:
    static bool IsEventLogEnabled();
    /// With all its parameters, while the category GameServerEventLog is on.
    static void LogEvent(const engine::MultiplayerEvent& event);
    /// From now on the client's own lines go to the category GameServer.
    static void ConnectToClientLog(engine::IMultiplayerClient& client);
};

}  // namespace KestrowLib
