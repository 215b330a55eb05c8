#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "engine/net/frame_channel.h"

namespace engine {

/// The last frames that one side of a session sent. After the line broke, the other side tells how many it got, and
/// the rest is sent again over the next line.
class FrameHistory {
public:
    void Add(Frame frame);
    /// The frames after the first so many of the session, or nothing when they are forgotten.
    std::optional<std::vector<Frame>> After(std::int32_t count) const;

private:
    std::deque<Frame> frames_;
    std::size_t bytes_ = 0;
    std::int32_t total_ = 0;
};

}  // namespace engine
