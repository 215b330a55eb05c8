/*
 * Answers requests that programs send as JSON, either writing their text to the log or passing
 * their commands on to the game client. Init starts listening, the base class turns frames into
 * NetAdminMessage objects, and HandleMessage picks the handler by type and sends back one answer
 * with the id of the request. Whether the player is an administrator is asked both when a program
 * connects and at each message. The choice of network or this device lies in the application,
 * outside the server.
 */
#include "client/features/admin/net/net_admin_server.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/http/net_utils.h"
#include "engine/console/console.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;
using Kestrow::SDK::Extensions::HashtableExtensions::Get;
using Kestrow::SDK::Extensions::HashtableExtensions::GetHash;

constexpr int Backlog = 10, KeepAlifeSeconds = 30;

// Begins as false in each run. As it belongs to no server, it can be set before one exists and
// outlasts one that is replaced.
struct NetworkChoice {
    bool isForNetwork = false;
};

}  // namespace

std::vector<std::uint8_t> NetAdminServer::NetAdminMessage::Serialize() const {
    // The type goes as its number, Command_Exec as 7 for instance, so the order of the enumerators
    // is part of the protocol. New ones belong at the end.
    const engine::Table table{{"type", std::int32_t(MessageType)}, {"data", Data}, {"id", Id}};
    const std::string json = engine::WriteJson(table).value_or("");
    return {json.begin(), json.end()};
}

void NetAdminServer::NetAdminMessage::Deserialize(const std::vector<std::uint8_t>& bytes) {
    const auto table = engine::ParseJsonTable(std::string(bytes.begin(), bytes.end()));
    // The message keeps its type UnkownMessage and its id -1, and is still handed on, so the
    // sender gets an answer with these. A readable table without an id gets 0 instead.
    if (!table) return CoreLogger::Admin().Warning()("An administrator's program sent what can't be read");
    Data = GetHash(*table, "data");
    MessageType = AdminServerMessageType(Get(*table, "type", std::int32_t(AdminServerMessageType::UnkownMessage)));
    Id = Get(*table, "id", std::int32_t(0));
}

bool NetAdminServer::IsForNetwork() { return engine::Application::Current().Get<NetworkChoice>().isForNetwork; }
void NetAdminServer::SetForNetwork(bool isForNetwork) {
    engine::Application::Current().Get<NetworkChoice>().isForNetwork = isForNetwork;
}

NetAdminServer::NetAdminServer(std::string name, int port) : NetActorServer(std::move(name)), port_(port) {
    OnClientReceiveData.AddListener<&NetAdminServer::HandleMessage>(this);
}

void NetAdminServer::Init() {
    const std::string own = IsForNetwork() ? NetUtils::GetPrivateIp() : "0.0.0.0";
    Listen<NetSocketAdmin, NetAdminMessage>(port_, own == "0.0.0.0" ? "127.0.0.1" : own, Backlog, KeepAlifeSeconds);
}

/// Only while the player is an administrator: before that nobody's words are read.
void NetAdminServer::OnSocketClientConnected(NetSocketListen& socket, const std::shared_ptr<NetSocketClient>& client) {
    if (IGameClient::Current().IsPlayerAdmin()) return NetActorServer::OnSocketClientConnected(socket, client);
    // This client was neither wired nor put into clients_, and its reading never begins, so no
    // event tells of it.
    client->Send({}, NetSocketClient::NetMessageType::Disconnect);
    client->Disconnect();
}

void NetAdminServer::HandleMessage(NetSocketClient& client, const INetMessage& message) {
    const auto* const request = dynamic_cast<const NetAdminMessage*>(&message);
    if (!request) return Send(client, NetAdminMessage(AdminServerMessageType::Error));
    NetAdminMessage answer;
    // Asked again for each message, since a connection may outlast the player's rights.
    if (!IGameClient::Current().IsPlayerAdmin())
        answer.MessageType = AdminServerMessageType::Error;
    else if (request->MessageType == AdminServerMessageType::RemoteLog)
        answer = HandleRemoteLogMessage(*request);
    else if (request->MessageType == AdminServerMessageType::Command_Exec)
        answer = HandleCommandMessage(client, *request);
    // Lets the other side match answers to requests. A type that no branch above handles is
    // answered with UnkownMessage, the default.
    answer.Id = request->Id;
    Send(client, answer);
}

NetAdminServer::NetAdminMessage NetAdminServer::HandleCommandMessage(NetSocketClient& client,
                                                                     const NetAdminMessage& message) {
    AdminCommand command = AdminCommand::FromHash(message.Data, client.shared_from_this());
    CoreLogger::Admin().Info()("Admin Command received: {0}", command.Type);
    if (command.Type == AdminCommandType::UnkownCommand)
        return NetAdminMessage(AdminServerMessageType::Command_Exec_NoCommand);
    // The command takes the id of its request along, as the answer given here is only Pending: the
    // command has been passed on, and its outcome isn't known yet.
    command.Id = message.Id;
    GameClient::Get()->Commands().SendAdminCommand(std::move(command));
    return NetAdminMessage(AdminServerMessageType::Pending);
}

NetAdminServer::NetAdminMessage NetAdminServer::HandleRemoteLogMessage(const NetAdminMessage& message) {
    enum { Warning = 2, Log = 3 };
    const std::string text = Get(message.Data, "message", "") + "\n" + Get(message.Data, "trace", "");
    // A missing type counts as 0 and so, like any number but 2 and 3, is logged as an error.
    switch (Get(message.Data, "type", std::int32_t(0))) {
        case Warning:
            engine::LogWarning(text);
            break;
        case Log:
            engine::Log(text);
            break;
        default:
            engine::LogError(text);
    }
    return NetAdminMessage(AdminServerMessageType::Success);
}

}  // namespace KestrowLib
