#include "engine/net/memory_channel.h"

namespace engine {

MemoryChannel::Ends MemoryChannel::Connect() {
    const auto line = std::make_shared<Line>();
    return {std::unique_ptr<MemoryChannel>(new MemoryChannel(line, 0)),
            std::unique_ptr<MemoryChannel>(new MemoryChannel(line, 1))};
}

void MemoryChannel::Send(Frame frame) {
    if (line_->isOpen) line_->waiting[1 - end_].push_back(std::move(frame));
}

}  // namespace engine
