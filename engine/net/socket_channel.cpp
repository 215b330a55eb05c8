#include "engine/net/socket_channel.h"

#include <array>
#include <utility>

namespace engine {

namespace {

constexpr std::size_t LengthBytes = 4;

}  // namespace

SocketChannel::SocketChannel(Descriptor socket, std::size_t maxFrameBytes)
    : stream_(std::move(socket)), maxFrameBytes_(maxFrameBytes) {}

void SocketChannel::Send(Frame frame) {
    std::array<std::uint8_t, LengthBytes> length;
    for (std::size_t i = 0; i < LengthBytes; ++i) length[i] = std::uint8_t(std::uint32_t(frame.size()) >> (8 * i));
    frame.insert(frame.begin(), length.begin(), length.end());
    stream_.Send(frame);
}

std::vector<Frame> SocketChannel::Receive() {
    if (GetState() == State::Closed) return {};
    stream_.Update();
    return CutFrames();
}

std::vector<Frame> SocketChannel::CutFrames() {
    std::vector<Frame> frames;
    std::vector<std::uint8_t>& received = stream_.Received();
    std::size_t start = 0;
    while (received.size() - start >= LengthBytes) {
        std::size_t size = 0;
        for (std::size_t i = 0; i < LengthBytes; ++i) size |= std::size_t(received[start + i]) << (8 * i);
        if (size > maxFrameBytes_) {
            stream_.Fail("The other side sent a frame that is too long");
            break;
        }
        if (received.size() - start - LengthBytes < size) break;
        const auto content = received.begin() + std::ptrdiff_t(start + LengthBytes);
        frames.emplace_back(content, content + std::ptrdiff_t(size));
        start += LengthBytes + size;
    }
    received.erase(received.begin(), received.begin() + std::ptrdiff_t(start));
    return frames;
}

}  // namespace engine
