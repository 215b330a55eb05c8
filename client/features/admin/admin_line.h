#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/features/game_client/admin_tools.h"
#include "engine/data/value.h"
#include "engine/net/byte_stream.h"
#include "engine/net/socket_listener.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

enum class AdminServerMessageType : std::int32_t {
    Success,
    Error,
    Pending,
    UnkownMessage,
    RemoteLog,
    RemoteLog_Subscribe,
    RemoreLog_Unsubscribe,
    Command_Exec,
    Command_Exec_NoCommand,
    Command_Response
};

struct NetAdminMessage {
    AdminServerMessageType Type = AdminServerMessageType::UnkownMessage;
    engine::Table Data = {};
    std::int32_t Id = -1;

    std::string ToJson() const;
    /// What can't be read keeps its default.
    static NetAdminMessage FromJson(const std::string& text);
};

/// One end of the line to a program of administrators: frames of JSON over TCP, and an empty one now and then, so that
/// a line that broke is noticed. Whoever sends what isn't allowed loses it.
class AdminLine : public virtual engine::Tracked {
public:
    static constexpr double KeepAliveSeconds = 30;
    static constexpr std::size_t LongestMessage = 1 << 20;
    /// The others wait: whoever floods the line slows down nobody but itself.
    static constexpr std::size_t MostMessagesInFrame = 100;

    explicit AdminLine(std::unique_ptr<engine::ByteStream> stream);

    /// What has come since the last frame.
    std::vector<NetAdminMessage> Update();
    void Send(const NetAdminMessage& message);
    /// Tells the other side.
    void Close();

    engine::ByteStream::State State() const { return stream_->GetState(); }
    const std::string& Error() const { return stream_->Error(); }

private:
    /// The next message from that place on, which it moves behind it.
    std::optional<std::string> Cut(std::size_t& place);
    void SendFrame(const std::string& content);

    std::unique_ptr<engine::ByteStream> stream_;
    double lastSign_;
};

/// Hears the programs of administrators while the player is one: those on this device, and others only when an
/// administrator wants it, since the line has no password.
class NetAdminServer : public INetAdminServer {
public:
    static constexpr int ADMIN_SERVER_PORT = 5050;

    /// From the next start of a server on, and only in this run of the program.
    static bool IsForNetwork();
    static void SetForNetwork(bool isForNetwork);

    NetAdminServer() : NetAdminServer(ADMIN_SERVER_PORT, Address()) {}
    NetAdminServer(int port, std::string address) : port_(port), address_(std::move(address)) {}

    void Init(const std::string& name) override;
    void Close() override;
    bool IsListening() const override { return bool(listener_); }
    int Port() const { return listener_ ? listener_->Port() : 0; }
    std::size_t ConnectedClients() const { return clients_.size(); }

private:
    static std::string Address();
    engine::Task<> Serve();
    void Accept();
    NetAdminMessage HandleMessage(const std::shared_ptr<AdminLine>& client, const NetAdminMessage& message);
    static NetAdminMessage HandleRemoteLogMessage(const NetAdminMessage& message);

    int port_;
    std::string address_;
    std::unique_ptr<engine::SocketListener> listener_;
    std::vector<std::shared_ptr<AdminLine>> clients_;
    int run_ = 0;
};

}  // namespace KestrowLib
