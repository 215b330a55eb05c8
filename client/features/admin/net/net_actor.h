#pragma once

#include "client/base/core/react/event.h"
#include "client/features/admin/net/net_socket_client.h"
#include "client/features/admin/net/net_socket_listen.h"

namespace KestrowLib {

/// Owns sockets, turns the bytes that they bring into messages, and tells what happens to them.
class NetActor : public NetNamed {
public:
    template <class... Args>
    using Event = Kestrow::SDK::React::Event<Args...>;

    using NetNamed::NetNamed;

    Event<bool> OnSendData;
    Event<const INetMessage&> OnReceiveData;
    Event<NetSocket&> OnDisconnected;
    Event<const std::exception&> OnSendError, OnReceiveError;
    Event<> OnClosed;

    virtual void Close() { OnClosed.InvokeSafe(); }
    virtual void Send(NetSocketClient& client, const INetMessage& message) { client.Send(message); }

protected:
    // Sockets whose callbacks lead here, and whose bytes are messages of that class.

    template <class Socket, class Message>
    std::shared_ptr<Socket> CreateClientSocket() {
        return Wire<Message>(std::make_shared<Socket>(Name));
    }
    template <class Socket, class Message>
    std::shared_ptr<Socket> CreateListenSocket(const std::string& address, int port) {
        return Wire<Message>(std::make_shared<Socket>(address, port, Name));
    }
    virtual std::unique_ptr<INetMessage> CreateNetMessage(const std::vector<std::uint8_t>& bytes) const;

    virtual void OnSocketSendData(NetSocket& socket, int bytesSent);
    virtual void OnSocketReceiveData(NetSocket& socket, const std::vector<std::uint8_t>& bytes);
    virtual void OnSocketDisconnect(NetSocket& socket);
    virtual void OnSocketSendError(NetSocket& socket, const std::exception& error);
    virtual void OnSocketReceiveError(NetSocket& socket, const std::exception& error);

private:
    template <class Message, class Socket>
    std::shared_ptr<Socket> Wire(std::shared_ptr<Socket> socket) {
        netMessage_ = []() -> std::unique_ptr<INetMessage> { return std::make_unique<Message>(); };
        SetCallbacks(*socket);
        return socket;
    }
    void SetCallbacks(NetSocket& socket);

    std::unique_ptr<INetMessage> (*netMessage_)() = nullptr;
};

/// Connects to one program.
class NetActorClient : public NetActor {
public:
    explicit NetActorClient(std::string name);

    Event<> OnConnected;
    /// No connection came about, or the one there was is lost. Another one may be tried.
    Event<const std::exception&> OnConnectionError;

    /// To a numeric address, with a sign of life every so many seconds. False when there is a connection already.
    template <class Message>
    bool Connect(const std::string& address, int port, int timeoutSeconds) {
        if (!CanConnect()) return false;
        Begin(CreateClientSocket<NetSocketConnect, Message>(), address, port, timeoutSeconds);
        return true;
    }
    /// Also while it is still connecting.
    bool IsConnected() const { return isConnected_; }
    /// Messages would arrive.
    bool IsOpen() const { return server_ && server_->AreStreamsOpen(); }

    using NetActor::Send;
    virtual void Send(const INetMessage& message);
    void Close() override;

protected:
    virtual void OnSocketConnected(NetSocketConnect& socket);
    virtual void OnConnectedError(NetSocketConnect& socket, const std::exception& error);
    virtual void OnConnectionLostError(const std::exception& error);

private:
    bool CanConnect() const;
    void Begin(std::shared_ptr<NetSocketConnect> server, const std::string& address, int port, int timeoutSeconds);

    std::shared_ptr<NetSocketConnect> server_;
    int timeout_ = 0;
    bool isConnected_ = false;
};

/// Lets programs connect to it.
class NetActorServer : public NetActor {
public:
    using NetActor::NetActor;

    Event<NetSocketClient&> OnClientConnected, OnClientDisconnected;
    Event<NetSocketClient&, bool> OnClientSendData;
    Event<NetSocketClient&, const INetMessage&> OnClientReceiveData;
    Event<const std::exception&> OnListenError, OnClientSendError, OnClientReceiveError;

    /// With a sign of life to each client every so many seconds. False when it listens already, or can't.
    template <class Client, class Message>
    bool Listen(int port, const std::string& address, int backlog, int timeoutSeconds) {
        return CanListen() && Begin(CreateListenSocket<NetSocketListen, Message>(address, port),
                                    &NetSocketListen::Listen<Client>, backlog, timeoutSeconds);
    }
    bool IsListening() const { return isListening_; }
    /// 0 while it doesn't listen.
    int Port() const { return socket_ ? socket_->Port() : 0; }
    int ConnectedClients() const { return int(clients_.size()); }
    void Close() override;

protected:
    virtual void OnSocketClientConnected(NetSocketListen& socket, const std::shared_ptr<NetSocketClient>& client);
    virtual void OnClientSocketSendData(NetSocket& socket, int bytesSent);
    virtual void OnClientSocketReceiveData(NetSocket& socket, const std::vector<std::uint8_t>& bytes);
    virtual void OnClientSocketReceiveError(NetSocket& socket, const std::exception& error);
    virtual void OnClientSocketSendError(NetSocket& socket, const std::exception& error);
    virtual void OnClientSocketDisconnect(NetSocket& socket);

private:
    bool CanListen() const;
    bool Begin(std::shared_ptr<NetSocketListen> socket, bool (NetSocketListen::*listen)(int), int backlog,
               int timeoutSeconds);
    void OnSocketListenError(NetSocketListen& socket, const std::exception& error);

    std::shared_ptr<NetSocketListen> socket_;
    std::vector<std::shared_ptr<NetSocketClient>> clients_;
    int timeout_ = 0;
    bool isListening_ = false;
};

}  // namespace KestrowLib
