#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/servers/net/transport/server_command.h"
#include "engine/net/i_multiplayer_client.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

class IGameMode;

/// The game server as the rest of the game sees it:
///   server_->SendRequest("lobby.profile", {{"id", account}}, ExtensionRequestCallback::Of<&Profile::OnAnswer>(this));
///   server_->SubscribeToServerEvent(*this, "winners", ServerCommandHandler::Of<&Results::OnWinners>(this));
/// An answer comes once: what the server sent, or an error when nothing came within 5 seconds of game time or when the
/// same request is waiting already. New code awaits it:
///   const auto answer = co_await server_->Ask("lobby.profile", {{"id", account}});
///   if (answer.Success()) Show(Profile::CreateOrEmpty(answer.Result->Params()));
class IGameServerClient : public IOC::IService {
public:
    using Params = engine::GameServerObject;

    /// For those who get no services injected.
    static IGameServerClient& Current();

    engine::Task<AsyncExtensionRequestResult> Ask(const std::string& cmd, const Params& parameters = {});
    /// Bound to the room joined last; without one the error is "NoRoom".
    engine::Task<AsyncExtensionRequestResult> AskRoom(const std::string& cmd, const Params& parameters = {});

    virtual void SendRequest(const std::string& cmd, const Params& parameters, ExtensionRequestCallback callback) = 0;
    /// Bound to the room joined last. Without one nothing is sent, and the callback is not called.
    virtual void SendRoomRequest(const std::string& cmd, const Params& parameters,
                                 ExtensionRequestCallback callback) = 0;
    // These wait for no answer. False when the request can't be sent.
    virtual bool SendRequest(const std::string& cmd, const Params& parameters) = 0;
    virtual bool SendRoomRequest(const std::string& cmd, const Params& parameters) = 0;
    virtual bool SendRequest(const engine::MultiplayerRequest& request) = 0;

    /// Commands are named like the events of the multiplayer client, or by the "cmd" of an extension's response.
    virtual void SubscribeToServerEvent(const engine::Tracked& listener, const std::string& name,
                                        ServerCommandHandler handler) = 0;
    virtual void UnsubscribeFromServerEvent(const engine::Tracked& listener) = 0;
    virtual void UnsubscribeFromServerEvent(const engine::Tracked& listener, const std::string& name) = 0;
    void SubscribeToRoomVariablesEvent(const engine::Tracked& listener, ServerCommandHandler handler);
    void SubscribeToUserVariablesEvent(const engine::Tracked& listener, ServerCommandHandler handler);
    virtual void RegisterServerCommands() = 0;

    virtual void RequestRoomJoin(const std::string& roomName, const std::string& password) = 0;
    virtual void RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password) = 0;

    // Rooms

    /// None when the player has left it.
    engine::GameServerRoomPtr GetLastJoinedRoom() { return GetClientInstance().LastJoinedRoom(); }
    /// The object under the name among the variables of that room, or none.
    Params GetRoomVariables(const std::string& name = "r");
    std::optional<std::string> GetRoomVariableString(const std::string& name);
    /// 0 without a room.
    std::int32_t GetMaxPlayersInRoom();
    bool IsInRoomsGroup(const std::string& name) { return GetClientInstance().HasRoomGroup(name); }
    std::vector<engine::GameServerRoomPtr> GetSubscribedGroupRoomListByGroupName(const std::string& groupName) {
        return GetClientInstance().RoomsOfGroup(groupName);
    }

    // Players

    /// None until logged in.
    engine::GameServerUserPtr GetPlayerClientUser() { return GetClientInstance().MySelf(); }
    /// 0 until logged in.
    std::int32_t GetPlayerClientId();
    bool IsPlayerAdmin();
    /// The account with the backend.
    virtual std::int64_t GetPlayerKestrowId() = 0;
    virtual std::string GetPlayerNickName() = 0;
    virtual std::string GetPlayerName() = 0;
    virtual std::int64_t GetKestrowId(std::int32_t playerId) = 0;
    virtual std::int64_t GetKestrowId(const engine::GameServerUserPtr& user) = 0;
    virtual std::shared_ptr<IGameMode> GetGameMode(std::int32_t id) = 0;

    // Clocks, see IGameServerTransport

    virtual std::int64_t TimeOffset() = 0;
    virtual float TimeOffsetSeconds() = 0;
    virtual std::int64_t ConvertToLocalTimeInMiliSeconds(std::int64_t date) = 0;

    // Connection

    virtual bool IsPauseInProgress() = 0;
    virtual void SetIsPauseInProgress(bool isInProgress) = 0;
    virtual engine::IMultiplayerClient& GetClientInstance() = 0;
    virtual void Shutdown() = 0;
};

}  // namespace KestrowLib
