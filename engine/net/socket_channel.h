#pragma once

#include <cstddef>

#include "engine/net/byte_stream.h"
#include "engine/net/frame_channel.h"

namespace engine {

/// Frames over a connected TCP socket: four bytes of length, the lowest first, then the content. Has no thread: it
/// reads inside Receive() and writes inside both Send() and Receive().
class SocketChannel : public IFrameChannel {
public:
    /// A longer frame from the other side ends the connection.
    SocketChannel(Descriptor socket, std::size_t maxFrameBytes);

    State GetState() const override {
        return stream_.GetState() == ByteStream::State::Closed ? State::Closed : State::Open;
    }
    std::string Error() const override { return stream_.Error(); }
    std::string PeerAddress() const override { return stream_.PeerAddress(); }

    void Send(Frame frame) override;
    std::vector<Frame> Receive() override;
    void Close() override { stream_.Close(); }
    /// Writes what the line takes now.
    void Flush() { stream_.Flush(); }

    /// For poll(): the socket, and whether it has something left to write.
    int Handle() const { return stream_.Handle(); }
    bool WantsToWrite() const { return stream_.WantsToWrite(); }

private:
    std::vector<Frame> CutFrames();

    ByteStream stream_;
    std::size_t maxFrameBytes_;
};

}  // namespace engine
