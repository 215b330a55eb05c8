#pragma once

#include <cstddef>

#include "engine/net/descriptor.h"
#include "engine/net/frame_channel.h"

namespace engine {

/// Frames over a connected TCP socket: four bytes of length, the lowest first, then the content. Has no thread: it
/// reads inside Receive() and writes inside both Send() and Receive().
class SocketChannel : public IFrameChannel {
public:
    /// A longer frame from the other side ends the connection.
    SocketChannel(Descriptor socket, std::size_t maxFrameBytes);

    State GetState() const override { return socket_ ? State::Open : State::Closed; }
    std::string Error() const override { return error_; }
    std::string PeerAddress() const override { return peerAddress_; }

    void Send(Frame frame) override;
    std::vector<Frame> Receive() override;
    void Close() override;
    /// Writes what the line takes now.
    void Flush();

    /// For poll(): the socket, and whether it has something left to write.
    int Handle() const { return socket_.Get(); }
    bool WantsToWrite() const { return !unsent_.empty(); }

private:
    void Read();
    std::vector<Frame> CutFrames();
    void Fail(std::string error);

    Descriptor socket_;
    std::size_t maxFrameBytes_;
    std::string peerAddress_;
    std::string error_;
    Frame unsent_;
    Frame received_;
};

}  // namespace engine
