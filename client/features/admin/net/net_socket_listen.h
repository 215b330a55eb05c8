#pragma once

#include "client/features/admin/net/net_socket_client.h"
#include "engine/net/socket_listener.h"

namespace KestrowLib {

/// Waits for programs that want to connect.
class NetSocketListen : public NetSocket {
public:
    /// Port 0 takes any free one. The address is one of this device's own.
    NetSocketListen(std::string address, int port, std::string name)
        : NetSocket(std::move(name)), listenIP_(std::move(address)), port_(port) {}

    engine::Delegate<void(NetSocketListen&, const std::exception&)> OnListenError;
    /// Whoever wants the connection keeps the socket.
    engine::Delegate<void(NetSocketListen&, const std::shared_ptr<NetSocketClient>&)> OnClientConnected;

    /// Each connection becomes a socket of that class: "Client_1", "Client_2" … False when it isn't possible, which
    /// OnListenError is told, or when this socket was closed.
    template <class Client = NetSocketClient>
    bool Listen(int backlog) {
        return Begin(backlog, [](std::unique_ptr<engine::ByteStream> stream, std::string name) {
            return std::shared_ptr<NetSocketClient>(std::make_shared<Client>(std::move(stream), std::move(name)));
        });
    }
    void CloseSafe() override;

    const std::string& ListenIP() const { return listenIP_; }
    int Port() const { return port_; }

private:
    using MakeClient = std::shared_ptr<NetSocketClient> (*)(std::unique_ptr<engine::ByteStream>, std::string name);

    bool Begin(int backlog, MakeClient makeClient);
    engine::Task<> AcceptLoop();
    void Accept(std::unique_ptr<engine::ByteStream> stream);

    std::string listenIP_;
    int port_;
    std::unique_ptr<engine::SocketListener> listener_;
    bool isClosed_ = false;
    MakeClient socketType_ = nullptr;
    std::uint32_t clientId_ = 0;
};

}  // namespace KestrowLib
