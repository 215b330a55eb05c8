#pragma once

#include "client/base/core/game_names.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace TandrelRudivirod::Presentation {

/// The player wants to leave the match, and perhaps to log out then. ExitQuestion asks them first.
struct ExitWantedSignal : Kestrow::SDK::React::Signal {
    bool LogsOut = false;
};

/// The player is about to leave the match. False: the server refused, and they stay.
struct LeavingMatchSignal : Kestrow::SDK::React::Signal {
    bool IsLeaving = true;
};

/// The player left the match although the server couldn't be asked. See MatchLine, which tells it later.
struct AbandonedMatchSignal : Kestrow::SDK::React::Signal {
    bool NotPlaying = false;  ///< it hadn't begun
};

/// The way out of a match. The server opens it; when it is out of reach or says nothing, the player goes all the same,
/// and it hears of that as soon as it can be told.
class MatchExit : public virtual engine::Tracked {
public:
    static void Describe(engine::ClassBuilder<MatchExit>& type);

    /// False when the server refused, which the player is told: they are still at the table. `notPlaying`: the match
    /// hasn't begun.
    engine::Task<bool> Leave(bool notPlaying = false);

private:
    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exit_;
    ServiceBridge<KestrowLib::IGameServerConnection> connection_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;
};

}  // namespace TandrelRudivirod::Presentation
