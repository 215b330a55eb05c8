#include "engine/net/socket_listener.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <cerrno>
#include <cstring>
#include <string>

#include "engine/base/errors.h"

namespace engine {

SocketListener::SocketListener(int port, const std::string& where, int backlog)
    : socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
    const int on = 1;
    setsockopt(socket_.Get(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    fcntl(socket_.Get(), F_SETFL, O_NONBLOCK);

    sockaddr_in address{};
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    errno = EADDRNOTAVAIL;
    if (inet_pton(AF_INET, where.c_str(), &address.sin_addr) != 1 || ::bind(socket_.Get(), generic, size) != 0 ||
        ::listen(socket_.Get(), backlog) != 0 || ::getsockname(socket_.Get(), generic, &size) != 0) {
        throw EngineException("Can't listen on " + where + ", port " + std::to_string(port) + ": " +
                              std::strerror(errno));
    }
    port_ = ntohs(address.sin_port);
}

std::unique_ptr<SocketChannel> SocketListener::Accept(std::size_t maxFrameBytes) {
    Descriptor accepted(::accept(socket_.Get(), nullptr, nullptr));
    return accepted ? std::make_unique<SocketChannel>(std::move(accepted), maxFrameBytes) : nullptr;
}

std::unique_ptr<ByteStream> SocketListener::AcceptStream() {
    Descriptor accepted(::accept(socket_.Get(), nullptr, nullptr));
    return accepted ? std::make_unique<ByteStream>(std::move(accepted)) : nullptr;
}

}  // namespace engine
