#pragma once

#include <cstddef>
#include <memory>

#include "engine/net/descriptor.h"
#include "engine/net/socket_channel.h"

namespace engine {

/// Takes TCP connections on the loopback interface.
class SocketListener {
public:
    /// Port 0 takes any free one. Throws an EngineException when the port can't be had.
    explicit SocketListener(int port);

    int Port() const { return port_; }
    int Handle() const { return socket_.Get(); }
    /// The next connection that waits, or nothing.
    std::unique_ptr<SocketChannel> Accept(std::size_t maxFrameBytes);

private:
    Descriptor socket_;
    int port_ = 0;
};

}  // namespace engine
