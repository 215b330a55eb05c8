#pragma once

#include <cstddef>
#include <memory>
#include <string>

#include "engine/net/descriptor.h"
#include "engine/net/socket_channel.h"

namespace engine {

/// Takes TCP connections from this device, or from the network as well.
class SocketListener {
public:
    /// Port 0 takes any free one. The address is one of this device's own: whoever knows it may come. So many may wait
    /// to be accepted, if the system allows it. Throws an EngineException when the port can't be had.
    explicit SocketListener(int port, const std::string& address = "127.0.0.1", int backlog = 4096);

    int Port() const { return port_; }
    int Handle() const { return socket_.Get(); }
    /// The next connection that waits, or nothing.
    std::unique_ptr<SocketChannel> Accept(std::size_t maxFrameBytes);
    std::unique_ptr<ByteStream> AcceptStream();

private:
    Descriptor socket_;
    int port_ = 0;
};

}  // namespace engine
