#include "engine/net/byte_stream.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>

namespace engine {
namespace {

/// Of what a slow reader lets pile up here.
constexpr std::size_t MaxUnsentBytes = 8 << 20;
/// Of what one call reads, so that a busy peer can't hold up the others.
constexpr std::size_t MaxReadBytes = 256 << 10;
/// Of what nobody has understood yet.
constexpr std::size_t MaxUnreadBytes = 2 << 20;

bool IsOnlyBusy(int error) { return error == EAGAIN || error == EWOULDBLOCK || error == EINTR; }

std::string Numeric(const sockaddr_storage& address, socklen_t size) {
    std::array<char, NI_MAXHOST> text{};
    const auto* generic = reinterpret_cast<const sockaddr*>(&address);
    if (getnameinfo(generic, size, text.data(), text.size(), nullptr, 0, NI_NUMERICHOST) != 0) return {};
    return text.data();
}

std::string PeerOf(int socket) {
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    return getpeername(socket, reinterpret_cast<sockaddr*>(&address), &size) == 0 ? Numeric(address, size) : "";
}

}  // namespace

ByteStream::ByteStream(Descriptor connected) : socket_(std::move(connected)), peerAddress_(PeerOf(socket_.Get())) {
    const int on = 1;
    fcntl(socket_.Get(), F_SETFL, fcntl(socket_.Get(), F_GETFL) | O_NONBLOCK);
    setsockopt(socket_.Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

std::unique_ptr<ByteStream> ByteStream::Connect(const std::string& address, int port) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    addrinfo* found = nullptr;
    const int code = getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found);
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> place(found, &freeaddrinfo);
    auto stream = std::make_unique<ByteStream>(
        place ? Descriptor(::socket(place->ai_family, place->ai_socktype, place->ai_protocol)) : Descriptor());
    stream->peerAddress_ = address;
    if (code != 0)
        stream->error_ = gai_strerror(code);
    else if (::connect(stream->Handle(), place->ai_addr, place->ai_addrlen) != 0 && errno != EINPROGRESS)
        stream->Fail(std::strerror(errno));
    else
        stream->isConnecting_ = true;
    return stream;
}

void ByteStream::FinishConnecting() {
    sockaddr_storage peer{};
    socklen_t size = sizeof peer;
    if (getpeername(socket_.Get(), reinterpret_cast<sockaddr*>(&peer), &size) == 0) {
        isConnecting_ = false;
        return;
    }
    int code = 0;
    size = sizeof code;
    if (getsockopt(socket_.Get(), SOL_SOCKET, SO_ERROR, &code, &size) == 0 && code != 0) Fail(std::strerror(code));
}

void ByteStream::Send(std::span<const std::uint8_t> bytes) {
    if (!socket_) return;
    unsent_.insert(unsent_.end(), bytes.begin(), bytes.end());
    Flush();
    if (unsent_.size() > MaxUnsentBytes) Fail("The other side reads too slowly");
}

void ByteStream::Update() {
    if (isConnecting_ && socket_) FinishConnecting();
    Flush();
    if (!isConnecting_) Read();
}

void ByteStream::Flush() {
    if (isConnecting_) return;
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

void ByteStream::Read() {
    std::array<std::uint8_t, 16 << 10> chunk;
    for (std::size_t total = 0; socket_ && total < MaxReadBytes && received_.size() < MaxUnreadBytes;) {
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

void ByteStream::Fail(std::string error) {
    if (!socket_) return;
    error_ = std::move(error);
    Close();
}

/// A datagram socket that is "connected" sends nothing, but knows the way that it would take.
std::string OwnNetworkAddress() {
    const Descriptor socket(::socket(AF_INET, SOCK_DGRAM, 0));
    sockaddr_in somewhere{};
    somewhere.sin_family = AF_INET;
    somewhere.sin_port = htons(65530);
    inet_pton(AF_INET, "10.0.2.4", &somewhere.sin_addr);
    sockaddr_storage own{};
    socklen_t size = sizeof own;
    const bool isKnown =
        socket && ::connect(socket.Get(), reinterpret_cast<const sockaddr*>(&somewhere), sizeof somewhere) == 0 &&
        getsockname(socket.Get(), reinterpret_cast<sockaddr*>(&own), &size) == 0;
    return isKnown ? Numeric(own, size) : "0.0.0.0";
}

bool IsNetworkAddress(const std::string& text) {
    in6_addr bytes{};
    return inet_pton(AF_INET, text.c_str(), &bytes) == 1 || inet_pton(AF_INET6, text.c_str(), &bytes) == 1;
}

}  // namespace engine
