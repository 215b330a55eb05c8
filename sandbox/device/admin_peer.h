#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "engine/net/byte_stream.h"
#include "engine/net/socket_listener.h"

namespace sandbox {

/// The other end of the line that the tools of administrators have: hears the log of a game, and has it carry out
/// commands.
class AdminPeer {
public:
    struct Message {
        std::int32_t type = -1, id = 0;
        engine::Table data;
    };

    /// Waits on this device for a game to connect, and asks it for its log. Port 0 takes any free one.
    explicit AdminPeer(int port) : listener_(std::make_unique<engine::SocketListener>(port)) {}
    /// Connects to a game that listens on this device.
    static AdminPeer ConnectTo(int port);

    int Port() const { return listener_ ? listener_->Port() : 0; }
    bool HasEnded() const { return stream_ && stream_->GetState() == engine::ByteStream::State::Closed; }
    /// What has come since the last call.
    std::vector<Message> Update();
    void SendCommand(int command, std::int32_t id) { Send(7, {{"type", command}, {"data", engine::Table()}}, id); }

private:
    AdminPeer() = default;
    void Send(std::int32_t type, const engine::Table& data, std::int32_t id);

    std::unique_ptr<engine::SocketListener> listener_;
    std::unique_ptr<engine::ByteStream> stream_;
};

/// For a person at the terminal: "log [PORT]" writes what a game says, "command NUMBER [PORT]" what it answers. Answers
/// what went wrong, or nothing.
std::string TalkToGame(const std::vector<std::string>& words);

}  // namespace sandbox
