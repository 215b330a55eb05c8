/*
 * Joins sockets to the events that the rest of the program listens to, for one outgoing connection
 * or for a listening socket with its clients. Sockets are wired before they start, their callbacks
 * arrive in the handlers here, and the handlers first put the actor's own state in order and then
 * tell the event. Bytes become messages through the factory that Wire stored when the socket was
 * created. Closing calls back into the same handlers, so each Close lowers its flag first and a
 * nested call returns at once.
 */
#include "client/features/admin/net/net_actor.h"

namespace KestrowLib {
namespace {

// Callback is deduced from the delegate and Actor from the pointer, so one helper serves delegates
// of different signatures.
template <auto Method, class Callback, class Actor>
void Lead(Callback& callback, Actor* actor) {
    callback = Callback::template Of<Method>(actor);
}

}  // namespace

void NetActor::SetCallbacks(NetSocket& socket) {
    Lead<&NetActor::OnSocketSendData>(socket.OnSendData, this);
    Lead<&NetActor::OnSocketReceiveData>(socket.OnReceiveData, this);
    Lead<&NetActor::OnSocketReceiveError>(socket.OnReveiceError, this);
    Lead<&NetActor::OnSocketSendError>(socket.OnSendError, this);
    Lead<&NetActor::OnSocketDisconnect>(socket.OnDisconnect, this);
}

// Needs a socket to have been created first, since Wire sets the factory. Without bytes the
// message stays as its constructor left it.
std::unique_ptr<INetMessage> NetActor::CreateNetMessage(const std::vector<std::uint8_t>& bytes) const {
    auto message = netMessage_();
    if (!bytes.empty()) message->Deserialize(bytes);
    return message;
}

void NetActor::OnSocketSendData(NetSocket&, int bytesSent) { OnSendData.InvokeSafe(bytesSent > 0); }

void NetActor::OnSocketReceiveData(NetSocket&, const std::vector<std::uint8_t>& bytes) {
    // Without listeners the bytes aren't even parsed. The message lives only during the call, so a
    // listener that needs it later must copy it.
    if (OnReceiveData.Count() > 0) OnReceiveData.InvokeSafe(*CreateNetMessage(bytes));
}

void NetActor::OnSocketDisconnect(NetSocket& socket) {
    Log("Socket Disconnected");
    // When the client closes itself, this runs inside its Close, whose flag is already down. The
    // call then does nothing, and OnDisconnected is heard before OnClosed.
    Close();
    OnDisconnected.InvokeSafe(socket);
}

void NetActor::OnSocketSendError(NetSocket&, const std::exception& error) {
    Warn("Send error: " + std::string(error.what()));
    OnSendError.InvokeSafe(error);
}

void NetActor::OnSocketReceiveError(NetSocket&, const std::exception& error) {
    Warn("Receive error: " + std::string(error.what()));
    OnReceiveError.InvokeSafe(error);
}

// The client

NetActorClient::NetActorClient(std::string name) : NetActor(std::move(name)) {
    // Failed sending and failed reading both mean that the connection is lost, so they share one
    // handler.
    OnSendError.AddListener<&NetActorClient::OnConnectionLostError>(this);
    OnReceiveError.AddListener<&NetActorClient::OnConnectionLostError>(this);
}

bool NetActorClient::CanConnect() const {
    if (server_) Warn("Can not connect because we are already connected");
    return !server_;
}

void NetActorClient::Begin(std::shared_ptr<NetSocketConnect> server, const std::string& address, int port,
                           int timeoutSeconds) {
    Log("Connecting to " + address + ":" + std::to_string(port));
    Lead<&NetActorClient::OnSocketConnected>(server->OnConnected, this);
    Lead<&NetActorClient::OnConnectedError>(server->OnConnectedError, this);
    // All of this must be set before Connect, which reports an address that isn't numeric from
    // within the call. OnConnectedError then runs Close, which would do nothing while isConnected_
    // is false, and server_ would block further attempts.
    server_ = server;
    timeout_ = timeoutSeconds;
    isConnected_ = true;
    server->Connect(address, port);
}

void NetActorClient::OnSocketConnected(NetSocketConnect& socket) {
    Log("Connected to server");
    // The streams are open by now. Reading starts before OnConnected is told, so a listener may
    // send and expect answers.
    socket.BeginReceive(float(timeout_));
    OnConnected.InvokeSafe();
}

void NetActorClient::OnConnectedError(NetSocketConnect&, const std::exception& error) {
    Warn("Connect error: " + std::string(error.what()));
    // Closing comes first, so server_ is empty when listeners hear of the error, and they may call
    // Connect again at once.
    Close();
    OnConnectionError.InvokeSafe(error);
}

// A Disconnect from the other side arrives here too, because the socket reports it as a receive
// error.
void NetActorClient::OnConnectionLostError(const std::exception& error) {
    if (!isConnected_) return;  // the goodbye didn't arrive any more
    Warn("Connection error: " + std::string(error.what()));
    Close();
    OnConnectionError.InvokeSafe(error);
}

void NetActorClient::Send(const INetMessage& message) {
    if (const auto server = server_) server->Send(message);  // an error drops it
}

// server_ is set whenever isConnected_ is, so it needs no test here. The goodbye has to go before
// Disconnect, which closes the stream. The local pointer keeps the socket until both are done,
// though server_ is already empty for whoever is told meanwhile.
void NetActorClient::Close() {
    if (!std::exchange(isConnected_, false)) return;
    Log("Closing Client");
    const auto server = std::exchange(server_, nullptr);
    server->Send({}, NetSocketClient::NetMessageType::Disconnect);
    server->Disconnect();
    Log("Closing Client - Done");
    OnClosed.InvokeSafe();
}

// The server

bool NetActorServer::CanListen() const {
    if (socket_) Warn("Can not listen because we are already listening");
    return !socket_;
}

// The pointer to NetSocketListen::Listen carries the class of the clients, so this part needs no
// template. socket_ is set only on success; after a failure it stays empty and Listen can be tried
// again.
bool NetActorServer::Begin(std::shared_ptr<NetSocketListen> socket, bool (NetSocketListen::*listen)(int), int backlog,
                           int timeoutSeconds) {
    Lead<&NetActorServer::OnSocketListenError>(socket->OnListenError, this);
    Lead<&NetActorServer::OnSocketClientConnected>(socket->OnClientConnected, this);
    timeout_ = timeoutSeconds;
    isListening_ = ((*socket).*listen)(backlog);
    if (isListening_)
        socket_ = std::move(socket);
    else
        socket->Disconnect();
    return isListening_;
}

void NetActorServer::OnSocketListenError(NetSocketListen&, const std::exception& error) {
    Warn("Listen error: " + std::string(error.what()));
    // While Begin is still running, isListening_ is false, so this does nothing and Begin itself
    // gives up the socket. Later it closes the clients as well.
    Close();
    OnListenError.InvokeSafe(error);
}

void NetActorServer::OnSocketClientConnected(NetSocketListen&, const std::shared_ptr<NetSocketClient>& client) {
    Log("Client connected");
    // These handlers, unlike those of NetActor, pass on which client it was. They are set before
    // reading starts, so no message is missed.
    Lead<&NetActorServer::OnClientSocketReceiveData>(client->OnReceiveData, this);
    Lead<&NetActorServer::OnClientSocketSendData>(client->OnSendData, this);
    Lead<&NetActorServer::OnClientSocketReceiveError>(client->OnReveiceError, this);
    Lead<&NetActorServer::OnClientSocketSendError>(client->OnSendError, this);
    Lead<&NetActorServer::OnClientSocketDisconnect>(client->OnDisconnect, this);
    clients_.push_back(client);
    // The first read waits for the next frame, so OnClientConnected is heard before the client's
    // first message.
    client->BeginReceive(float(timeout_));
    OnClientConnected.InvokeSafe(*client);
}

void NetActorServer::OnClientSocketSendData(NetSocket& socket, int bytesSent) {
    OnClientSendData.InvokeSafe(static_cast<NetSocketClient&>(socket), bytesSent > 0);
}

void NetActorServer::OnClientSocketReceiveData(NetSocket& socket, const std::vector<std::uint8_t>& bytes) {
    if (OnClientReceiveData.Count() == 0) return;
    // The cast holds because this handler is set only on a NetSocketClient, in
    // OnSocketClientConnected.
    OnClientReceiveData.InvokeSafe(static_cast<NetSocketClient&>(socket), *CreateNetMessage(bytes));
}

void NetActorServer::OnClientSocketReceiveError(NetSocket& socket, const std::exception& error) {
    Log("Client disconnected: " + std::string(error.what()));
    // Disconnect leads to OnClientSocketDisconnect, so the client has left clients_ and
    // OnClientDisconnected has been told before the error is.
    socket.Disconnect();
    OnClientReceiveError.InvokeSafe(error);
}

void NetActorServer::OnClientSocketSendError(NetSocket& socket, const std::exception& error) {
    Log("Client disconnected: " + std::string(error.what()));
    socket.Disconnect();
    OnClientSendError.InvokeSafe(error);
}

void NetActorServer::OnClientSocketDisconnect(NetSocket& socket) {
    Log("Client disconnected");
    // Taken before the erase, since clients_ may hold the last other pointer and listeners still
    // get the client.
    const auto client = std::static_pointer_cast<NetSocketClient>(socket.shared_from_this());
    std::erase(clients_, client);
    OnClientDisconnected.InvokeSafe(*client);
}

void NetActorServer::Close() {
    if (!std::exchange(isListening_, false)) return;
    Log("Closing Server");
    // Goes over a copy, because each Disconnect erases its client from clients_ while the loop
    // runs. The copy also keeps the clients alive until the end.
    for (const auto& client : std::vector(clients_)) {
        client->Send({}, NetSocketClient::NetMessageType::Disconnect);
        client->Disconnect();
    }
    std::exchange(socket_, nullptr)->Disconnect();
    Log("Closing Server - Done");
    OnClosed.InvokeSafe();
}

}  // namespace KestrowLib
