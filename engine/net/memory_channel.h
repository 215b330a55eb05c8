#pragma once

#include <utility>

#include "engine/net/frame_channel.h"

namespace engine {

/// Frames between two ends in the same thread, without sockets: a match simulation runs as fast as it can.
class MemoryChannel : public IFrameChannel {
public:
    using Ends = std::pair<std::unique_ptr<MemoryChannel>, std::unique_ptr<MemoryChannel>>;
    static Ends Connect();
    ~MemoryChannel() override { Close(); }

    State GetState() const override { return line_->isOpen ? State::Open : State::Closed; }
    std::string Error() const override { return {}; }
    std::string PeerAddress() const override { return "memory"; }

    void Send(Frame frame) override;
    std::vector<Frame> Receive() override { return std::exchange(line_->waiting[end_], {}); }
    void Close() override { line_->isOpen = false; }

private:
    struct Line {
        std::vector<Frame> waiting[2];
        bool isOpen = true;
    };
    MemoryChannel(std::shared_ptr<Line> line, int end) : line_(std::move(line)), end_(end) {}

    std::shared_ptr<Line> line_;
    int end_;
};

}  // namespace engine
