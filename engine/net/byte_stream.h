#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/net/descriptor.h"

namespace engine {

/// Bytes over TCP, for those who frame them in a way of their own. Has no thread, and no call waits: Update, once a
/// frame, sends and receives what the line takes and has.
///   stream.Update();
///   while (const auto message = CutMessage(stream.Received())) Handle(*message);
class ByteStream {
public:
    enum class State { Connecting, Open, Closed };

    explicit ByteStream(Descriptor connected);
    /// To a numeric address, such as "192.168.1.7"; the state tells how it went. Names of hosts aren't looked up.
    static std::unique_ptr<ByteStream> Connect(const std::string& address, int port);

    /// Closed also when the other side went away. What had come before can still be read.
    State GetState() const { return !socket_ ? State::Closed : isConnecting_ ? State::Connecting : State::Open; }
    /// Why it was closed, in words for a log line; empty when that was in order.
    const std::string& Error() const { return error_; }
    /// The numeric address of the other side.
    const std::string& PeerAddress() const { return peerAddress_; }

    /// A reader who lets too much pile up here loses the line. Nothing happens to a closed one.
    void Send(std::span<const std::uint8_t> bytes);
    void Update();
    /// What has come, from the oldest on. Whoever understands some of it erases that; no more than 2 MB wait here.
    std::vector<std::uint8_t>& Received() { return received_; }
    void Close() { socket_.Close(); }
    /// Closes it because the other side broke the rules.
    void Fail(std::string error);

    /// For poll(): the socket, and whether it has something left to write.
    int Handle() const { return socket_.Get(); }
    bool WantsToWrite() const { return isConnecting_ || !unsent_.empty(); }
    /// Only sends.
    void Flush();

private:
    void FinishConnecting();
    void Read();

    Descriptor socket_;
    bool isConnecting_ = false;
    std::string peerAddress_, error_;
    std::vector<std::uint8_t> unsent_, received_;
};

/// This device's numeric address in its network; "0.0.0.0" where it is in none.
std::string OwnNetworkAddress();
/// "192.168.1.7" or "::1", and no name of a host.
bool IsNetworkAddress(const std::string& text);

}  // namespace engine
