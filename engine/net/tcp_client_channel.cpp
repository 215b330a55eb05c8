#include "engine/net/tcp_client_channel.h"

#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <mutex>
#include <utility>

#include "engine/base/errors.h"
#include "engine/net/socket_channel.h"

namespace engine {

namespace {

/// For each address of the host.
constexpr int ConnectMilliseconds = 5'000;
/// With this much unread data the thread stops reading, and the server has to wait.
constexpr std::size_t MaxWaitingBytes = 8 * TcpClientChannel::MaxFrameBytes;

using Addresses = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;

Addresses FindAddresses(const std::string& host, int port, std::string& error) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (const int code = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found)) {
        error = gai_strerror(code);
    }
    return {found, &freeaddrinfo};
}

/// Ends a poll() of the thread from outside.
class Bell {
public:
    Bell() {
        int ends[2];
        if (::pipe(ends) != 0) throw EngineException("The network thread can't be woken: no pipe");
        reader_ = Descriptor(ends[0]);
        writer_ = Descriptor(ends[1]);
        for (int end : ends) fcntl(end, F_SETFL, O_NONBLOCK);
    }
    void Ring() {
        const auto written = ::write(writer_.Get(), "!", 1);
        static_cast<void>(written);  // a full pipe rings as well
    }
    void Silence() {
        std::array<char, 64> rings;
        while (::read(reader_.Get(), rings.data(), rings.size()) > 0) continue;
    }
    pollfd Listen() const { return {reader_.Get(), POLLIN, 0}; }

private:
    Descriptor reader_;
    Descriptor writer_;
};

}  // namespace

/// What the thread and its owner share. The thread holds it too, so that a slow name server can't hold up the owner.
class TcpClientChannel::Worker {
public:
    void Run(const std::string& host, int port) {
        std::string error;
        const auto addresses = FindAddresses(host, port, error);
        {
            const std::lock_guard lock(mutex);
            isFindingHost = false;
        }
        Descriptor socket;
        for (const auto* address = addresses.get(); address && !socket; address = address->ai_next) {
            socket = Connect(*address, error);
        }
        if (socket) error = Serve(SocketChannel(std::move(socket), MaxFrameBytes));
        const std::lock_guard lock(mutex);
        state = State::Closed;
        this->error = std::move(error);
    }

    std::mutex mutex;
    Bell bell;

    // Under the mutex
    State state = State::Connecting;
    std::string error;
    std::string peerAddress;
    std::vector<Frame> received;
    std::size_t receivedBytes = 0;
    std::vector<Frame> unsent;
    bool isFindingHost = true;
    bool isClosing = false;

private:
    Descriptor Connect(const addrinfo& address, std::string& error) {
        Descriptor socket(::socket(address.ai_family, address.ai_socktype, address.ai_protocol));
        fcntl(socket.Get(), F_SETFL, O_NONBLOCK);
        int code = ::connect(socket.Get(), address.ai_addr, address.ai_addrlen) == 0 ? 0 : errno;
        if (code == EINPROGRESS) {
            std::array polled = {pollfd{socket.Get(), POLLOUT, 0}, bell.Listen()};
            code = ::poll(polled.data(), polled.size(), ConnectMilliseconds) > 0 ? 0 : ETIMEDOUT;
            if (polled[1].revents) code = ECANCELED;  // nothing but closing rings before the line is open
            socklen_t size = sizeof code;
            if (code == 0) getsockopt(socket.Get(), SOL_SOCKET, SO_ERROR, &code, &size);
        }
        if (code == 0) return socket;
        error = std::strerror(code);
        return Descriptor();
    }

    /// Moves frames between the queues and the socket until one side closes. Returns the channel's error.
    std::string Serve(SocketChannel channel) {
        {
            const std::lock_guard lock(mutex);
            state = State::Open;
            peerAddress = channel.PeerAddress();
        }
        for (;;) {
            const bool reads = SendWaiting(channel);
            if (reads) KeepReceived(channel.Receive());
            if (channel.GetState() == State::Closed) return channel.Error();

            const int events = (reads ? POLLIN : 0) | (channel.WantsToWrite() ? POLLOUT : 0);
            std::array polled = {pollfd{events ? channel.Handle() : -1, short(events), 0}, bell.Listen()};
            ::poll(polled.data(), polled.size(), -1);
            if (polled[1].revents) bell.Silence();
        }
    }

    /// False when there is no room for answers at present.
    bool SendWaiting(SocketChannel& channel) {
        std::unique_lock lock(mutex);
        const auto frames = std::exchange(unsent, {});
        const bool closes = isClosing;
        const bool hasRoom = receivedBytes < MaxWaitingBytes;
        lock.unlock();
        for (const Frame& frame : frames) channel.Send(frame);
        channel.Flush();
        if (closes) channel.Close();
        return hasRoom;
    }

    void KeepReceived(std::vector<Frame> frames) {
        const std::lock_guard lock(mutex);
        for (Frame& frame : frames) {
            receivedBytes += frame.size();
            received.push_back(std::move(frame));
        }
    }
};

TcpClientChannel::TcpClientChannel(const std::string& host, int port) : worker_(std::make_shared<Worker>()) {
    thread_ = std::thread([worker = worker_, host, port] { worker->Run(host, port); });
}

TcpClientChannel::~TcpClientChannel() {
    Close();
    std::unique_lock lock(worker_->mutex);
    const bool mayTakeLong = worker_->isFindingHost;
    lock.unlock();
    mayTakeLong ? thread_.detach() : thread_.join();
}

IFrameChannel::State TcpClientChannel::GetState() const {
    const std::lock_guard lock(worker_->mutex);
    return worker_->isClosing ? State::Closed : worker_->state;
}

std::string TcpClientChannel::Error() const {
    const std::lock_guard lock(worker_->mutex);
    return worker_->error;
}

std::string TcpClientChannel::PeerAddress() const {
    const std::lock_guard lock(worker_->mutex);
    return worker_->peerAddress;
}

void TcpClientChannel::Send(Frame frame) {
    {
        const std::lock_guard lock(worker_->mutex);
        if (worker_->state != State::Open) return;
        worker_->unsent.push_back(std::move(frame));
    }
    worker_->bell.Ring();
}

std::vector<Frame> TcpClientChannel::Receive() {
    std::unique_lock lock(worker_->mutex);
    const bool wasFull = std::exchange(worker_->receivedBytes, 0) >= MaxWaitingBytes;
    auto frames = std::exchange(worker_->received, {});
    lock.unlock();
    if (wasFull) worker_->bell.Ring();
    return frames;
}

void TcpClientChannel::Close() {
    {
        const std::lock_guard lock(worker_->mutex);
        worker_->isClosing = true;
    }
    worker_->bell.Ring();
}

}  // namespace engine
