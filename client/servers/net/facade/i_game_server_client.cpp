#include "client/servers/net/facade/i_game_server_client.h"

#include "client/base/core/ioc/active_container.h"

namespace KestrowLib {

IGameServerClient& IGameServerClient::Current() { return IOC::ActiveContainer::Resolve<IGameServerClient>().Service(); }

namespace events = engine::multiplayer_events;

namespace {

using Answer = engine::CompletionSource<AsyncExtensionRequestResult>;

ExtensionRequestCallback CompleteWith(Answer answer) {
    return ExtensionRequestCallback::Free(
        [answer](const AsyncExtensionRequestResult& result) mutable { answer.Complete(result); });
}

}  // namespace

engine::Task<AsyncExtensionRequestResult> IGameServerClient::Ask(const std::string& cmd, const Params& parameters) {
    const Answer answer;
    SendRequest(cmd, parameters, CompleteWith(answer));
    return answer.Task();
}

engine::Task<AsyncExtensionRequestResult> IGameServerClient::AskRoom(const std::string& cmd, const Params& parameters) {
    if (!GetLastJoinedRoom()) return engine::Task<AsyncExtensionRequestResult>::Done({.Error = "NoRoom"});
    const Answer answer;
    SendRoomRequest(cmd, parameters, CompleteWith(answer));
    return answer.Task();
}

void IGameServerClient::SubscribeToRoomVariablesEvent(const engine::Tracked& listener, ServerCommandHandler handler) {
    SubscribeToServerEvent(listener, std::string(events::RoomVariablesUpdate), std::move(handler));
}

void IGameServerClient::SubscribeToUserVariablesEvent(const engine::Tracked& listener, ServerCommandHandler handler) {
    SubscribeToServerEvent(listener, std::string(events::UserVariablesUpdate), std::move(handler));
}

IGameServerClient::Params IGameServerClient::GetRoomVariables(const std::string& name) {
    const auto room = GetLastJoinedRoom();
    const auto* variable = room ? room->variables.Find<Params>(name) : nullptr;
    return variable ? *variable : nullptr;
}

std::optional<std::string> IGameServerClient::GetRoomVariableString(const std::string& name) {
    const auto room = GetLastJoinedRoom();
    const auto* variable = room ? room->variables.Find<std::string>(name) : nullptr;
    return variable ? std::optional(*variable) : std::nullopt;
}

std::int32_t IGameServerClient::GetMaxPlayersInRoom() {
    const auto room = GetLastJoinedRoom();
    return room ? room->maxUsers : 0;
}

std::int32_t IGameServerClient::GetPlayerClientId() {
    const auto user = GetPlayerClientUser();
    return user ? user->id : 0;
}

bool IGameServerClient::IsPlayerAdmin() {
    const auto user = GetPlayerClientUser();
    return user && user->isAdmin;
}

}  // namespace KestrowLib
