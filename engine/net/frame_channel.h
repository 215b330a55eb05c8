#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

using Frame = std::vector<std::uint8_t>;

/// One end of a connection that carries whole frames in order. Used by one thread; none of the calls waits.
class IFrameChannel {
public:
    enum class State { Connecting, Open, Closed };

    virtual ~IFrameChannel() = default;

    /// Closed also when the other side went away, could not be reached or broke the rules. Once it reads Closed, the
    /// next Receive() gives all that had come before.
    virtual State GetState() const = 0;
    /// Why it was closed, in words for a log line; empty when that was in order.
    virtual std::string Error() const = 0;
    /// The numeric address of the other side, once it is known.
    virtual std::string PeerAddress() const = 0;

    /// Frames handed to a channel that is not open are lost.
    virtual void Send(Frame frame) = 0;
    /// What has come since the last call.
    virtual std::vector<Frame> Receive() = 0;
    virtual void Close() = 0;
};

/// Opens a channel to a host and port. Returns at once; the state tells how it went.
using OpenChannel = std::function<std::unique_ptr<IFrameChannel>(const std::string& host, int port)>;

}  // namespace engine
