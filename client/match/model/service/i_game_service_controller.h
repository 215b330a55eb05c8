#pragma once

#include <string>
#include <vector>

#include "client/match/model/model/pawn.h"
#include "client/match/model/service/i_game_service.h"
#include "client/servers/net/records/game_mode.h"
#include "client/servers/net/transport/server_command.h"

namespace TandrelRudivirod::Domain::GameFramework {

class RoomVariables;
class UserVariables;

/// The game service with all that matches ask of it: their variables, and the commands to their room. The requests in
/// client/match/requests know when a command makes sense; call those instead.
class IGameServiceController : public Kestrow::SDK::GameFramework::Gameplay::IGameService {
public:
    // The variables of the game room and those of the local player. None until the first has come.

    virtual std::shared_ptr<GameFramework::RoomVariables> RoomVariables() const = 0;
    virtual std::shared_ptr<GameFramework::UserVariables> UserVariables() const = 0;
    /// Read them anew from what the game server has told so far. Nothing happens without a room or a login.
    virtual void CreateRoomVariables() = 0;
    virtual void CreateUserVariables() = 0;
    /// Hands all variables to their providers again and publishes both signals.
    virtual void ForceUpdateRoomAndUserVariables() = 0;
    /// At the end of a match.
    virtual void ResetData() = 0;

    /// None when the player is in none.
    virtual engine::GameServerRoomPtr GetLastJoinedRoom() const = 0;

    // Commands. Each answers once, see KestrowLib::IGameServerClient; without a room a room's command fails at once.

    using Callback = KestrowLib::ExtensionRequestCallback;

    /// To sit down at a table of this sort.
    virtual void RequestPlayGame(const std::string& token, GameMode mode, Callback callback) = 0;
    virtual void RequestExitGame(bool notPlaying, Callback callback) = 0;
    virtual void RequestAcceptDice(int diceIndex, Callback callback) = 0;
    virtual void RequestRolledDice(Callback callback) = 0;
    virtual void RequestMove(const std::vector<int>& diceValues, const Models::PawnId& pawn, Callback callback) = 0;
    virtual void RequestEndTurn(Callback callback) = 0;
    virtual void RequestManualAbsent(bool isAbsent, Callback callback) = 0;
    virtual void RequestAcceptWin(bool accept, Callback callback) = 0;
    virtual void RequestDestroyRookie(Callback callback) = 0;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
