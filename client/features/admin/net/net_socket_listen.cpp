/*
 * Opens a listening socket and makes a client socket of the class given to Listen out of each
 * stream that arrives. Begin opens the listener and starts a loop, which takes in whatever waits
 * once a frame until CloseSafe drops the listener.
 */
#include "client/features/admin/net/net_socket_listen.h"

#include "engine/base/errors.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

bool NetSocketListen::Begin(int backlog, MakeClient makeClient) {
    if (isClosed_) return false;
    socketType_ = makeClient;
    clientId_ = 0;
    // Already listening: the new class and a count from "Client_1" apply from here on, and no
    // second loop starts.
    if (listener_) return true;
    try {
        listener_ = std::make_unique<engine::SocketListener>(port_, listenIP_, backlog);
    } catch (const engine::EngineException& error) {
        OnListenError(*this, error);
        return false;
    }
    // For port 0 this is the number that was really taken.
    port_ = listener_->Port();
    Log("Listening on " + listenIP_ + ":" + std::to_string(port_));
    AcceptLoop();
    return true;
}

engine::Task<> NetSocketListen::AcceptLoop() {
    for (;;) {
        co_await engine::NextFrame();
        const auto self = shared_from_this();  // whoever hears of a connection may drop this socket
        while (auto stream = listener_ ? listener_->AcceptStream() : nullptr) Accept(std::move(stream));
        if (!listener_) co_return;
    }
}

void NetSocketListen::Accept(std::unique_ptr<engine::ByteStream> stream) {
    try {
        const auto client = socketType_(std::move(stream), "Client_" + std::to_string(++clientId_));
        client->OpenStreams();
        OnClientConnected(*this, client);
    } catch (const std::exception& error) {
        // A failure costs this one connection, and the loop goes on.
        Warn("Exception when accepting incoming connection: " + std::string(error.what()));
        OnListenError(*this, error);
    }
}

void NetSocketListen::CloseSafe() {
    isClosed_ = true;
    listener_.reset();
}

}  // namespace KestrowLib
