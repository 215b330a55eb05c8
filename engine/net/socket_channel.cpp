#include "engine/net/socket_channel.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <array>
#include <cerrno>
#include <cstring>

namespace engine {

namespace {

constexpr std::size_t LengthBytes = 4;
/// Of what a slow reader lets pile up here.
constexpr std::size_t MaxUnsentBytes = 8 << 20;
/// Of what one call reads, so that a busy peer can't hold up the others.
constexpr std::size_t MaxReadBytes = 256 << 10;

bool IsOnlyBusy(int error) { return error == EAGAIN || error == EWOULDBLOCK || error == EINTR; }

std::string NumericPeer(int socket) {
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    std::array<char, NI_MAXHOST> text{};
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    if (getpeername(socket, generic, &size) != 0) return {};
    if (getnameinfo(generic, size, text.data(), text.size(), nullptr, 0, NI_NUMERICHOST) != 0) return {};
    return text.data();
}

}  // namespace

SocketChannel::SocketChannel(Descriptor socket, std::size_t maxFrameBytes)
    : socket_(std::move(socket)), maxFrameBytes_(maxFrameBytes), peerAddress_(NumericPeer(socket_.Get())) {
    const int on = 1;
    fcntl(socket_.Get(), F_SETFL, fcntl(socket_.Get(), F_GETFL) | O_NONBLOCK);
    setsockopt(socket_.Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

void SocketChannel::Send(Frame frame) {
    const auto size = std::uint32_t(frame.size());
    for (std::size_t i = 0; i < LengthBytes; ++i) unsent_.push_back(std::uint8_t(size >> (8 * i)));
    unsent_.insert(unsent_.end(), frame.begin(), frame.end());
    Flush();
    if (unsent_.size() > MaxUnsentBytes) Fail("The other side reads too slowly");
}

void SocketChannel::Flush() {
    std::size_t written = 0;
    while (socket_ && written < unsent_.size()) {
        const auto count = ::send(socket_.Get(), unsent_.data() + written, unsent_.size() - written, MSG_NOSIGNAL);
        if (count < 0) {
            if (!IsOnlyBusy(errno)) Fail(std::strerror(errno));
            break;
        }
        written += std::size_t(count);
    }
    unsent_.erase(unsent_.begin(), unsent_.begin() + std::ptrdiff_t(std::min(written, unsent_.size())));
}

std::vector<Frame> SocketChannel::Receive() {
    if (!socket_) return {};
    Flush();
    Read();
    return CutFrames();
}

void SocketChannel::Read() {
    std::array<std::uint8_t, 16 << 10> chunk;
    for (std::size_t total = 0; socket_ && total < MaxReadBytes;) {
        const auto count = ::recv(socket_.Get(), chunk.data(), chunk.size(), 0);
        if (count == 0) return Close();
        if (count < 0) {
            if (!IsOnlyBusy(errno)) Fail(std::strerror(errno));
            return;
        }
        received_.insert(received_.end(), chunk.begin(), chunk.begin() + count);
        total += std::size_t(count);
    }
}

std::vector<Frame> SocketChannel::CutFrames() {
    std::vector<Frame> frames;
    std::size_t start = 0;
    while (received_.size() - start >= LengthBytes) {
        std::size_t size = 0;
        for (std::size_t i = 0; i < LengthBytes; ++i) size |= std::size_t(received_[start + i]) << (8 * i);
        if (size > maxFrameBytes_) {
            Fail("The other side sent a frame that is too long");
            break;
        }
        if (received_.size() - start - LengthBytes < size) break;
        const auto content = received_.begin() + std::ptrdiff_t(start + LengthBytes);
        frames.emplace_back(content, content + std::ptrdiff_t(size));
        start += LengthBytes + size;
    }
    received_.erase(received_.begin(), received_.begin() + std::ptrdiff_t(start));
    return frames;
}

void SocketChannel::Close() { socket_.Close(); }

void SocketChannel::Fail(std::string error) {
    if (!socket_) return;
    error_ = std::move(error);
    Close();
}

}  // namespace engine
