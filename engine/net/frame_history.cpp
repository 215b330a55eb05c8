#include "engine/net/frame_history.h"

#include <utility>

namespace engine {

namespace {

/// Far more than can be on its way when a line breaks.
constexpr std::size_t MaxFrames = 256;
constexpr std::size_t MaxBytes = 1 << 20;

}  // namespace

void FrameHistory::Add(Frame frame) {
    ++total_;
    bytes_ += frame.size();
    frames_.push_back(std::move(frame));
    while (frames_.size() > MaxFrames || bytes_ > MaxBytes) {
        bytes_ -= frames_.front().size();
        frames_.pop_front();
    }
}

std::optional<std::vector<Frame>> FrameHistory::After(std::int32_t count) const {
    const auto forgotten = total_ - std::int32_t(frames_.size());
    if (count < forgotten || count > total_) return std::nullopt;
    return std::vector<Frame>(frames_.begin() + (count - forgotten), frames_.end());
}

}  // namespace engine
