#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <thread>

#include "engine/net/frame_channel.h"

namespace engine {

/// A client's way to a server over TCP. A thread of its own finds the host, connects, reads and writes; the calls here
/// only fill and empty its queues.
class TcpClientChannel : public IFrameChannel {
public:
    static constexpr std::size_t MaxFrameBytes = 1 << 20;

    TcpClientChannel(const std::string& host, int port);
    ~TcpClientChannel() override;

    State GetState() const override;
    std::string Error() const override;
    std::string PeerAddress() const override;
    void Send(Frame frame) override;
    std::vector<Frame> Receive() override;
    /// What was sent before still goes out if the line takes it at once.
    void Close() override;

private:
    class Worker;

    std::shared_ptr<Worker> worker_;
    std::thread thread_;
};

}  // namespace engine
