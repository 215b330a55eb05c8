#pragma once

#include "client/features/admin/net/net_actor.h"
#include "client/features/game_client/admin_tools.h"

namespace KestrowLib {

/// Hears the programs of administrators while the player is one: those on this device, and others only when an
/// administrator wants it, since the line has no password.
class NetAdminServer : public INetAdminServer, public NetActorServer {
public:
    enum class AdminServerMessageType : std::int32_t {
        Success,
        Error,
        Pending,
        UnkownMessage,
        RemoteLog,
        RemoteLog_Subscribe,
        RemoreLog_Unsubscribe,
        Command_Exec,
        Command_Exec_NoCommand,
        Command_Response
    };

    /// Goes as JSON.
    class NetAdminMessage : public INetMessage {
    public:
        NetAdminMessage() = default;
        explicit NetAdminMessage(AdminServerMessageType type, engine::Table data = {})
            : Data(std::move(data)), MessageType(type) {}
        NetAdminMessage(std::int32_t id, AdminServerMessageType type) : Id(id), MessageType(type) {}

        std::vector<std::uint8_t> Serialize() const override;
        /// What can't be read changes nothing.
        void Deserialize(const std::vector<std::uint8_t>& bytes) override;

        std::int32_t Id = -1;  ///< of a request, and of its answer
        engine::Table Data;
        AdminServerMessageType MessageType = AdminServerMessageType::UnkownMessage;
    };

    static constexpr int ADMIN_SERVER_PORT = 5050;

    /// From the next start of a server on, and only in this run of the program.
    static bool IsForNetwork();
    static void SetForNetwork(bool isForNetwork);

    NetAdminServer() : NetAdminServer("AdminServer") {}
    explicit NetAdminServer(std::string name, int port = ADMIN_SERVER_PORT);

    void Init() override;
    void Close() override { NetActorServer::Close(); }
    bool IsListening() const override { return NetActorServer::IsListening(); }

    /// Answers it.
    void HandleMessage(NetSocketClient& client, const INetMessage& message);

protected:
    void OnSocketClientConnected(NetSocketListen& socket, const std::shared_ptr<NetSocketClient>& client) override;

private:
    static NetAdminMessage HandleRemoteLogMessage(const NetAdminMessage& message);
    static NetAdminMessage HandleCommandMessage(NetSocketClient& client, const NetAdminMessage& message);

    int port_;
};

}  // namespace KestrowLib
