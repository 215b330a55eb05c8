#pragma once

#include <optional>

#include "client/features/admin/net/net_socket.h"
#include "engine/data/value.h"
#include "engine/net/byte_stream.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What can be sent over such a line.
class INetMessage {
public:
    virtual ~INetMessage() = default;
    virtual std::vector<std::uint8_t> Serialize() const = 0;
    virtual void Deserialize(const std::vector<std::uint8_t>& bytes) = 0;
};

/// A connection. What goes over it are frames: their type and, with a content, its length, as numbers of four bytes,
/// the lowest first, then the content. An empty one now and then shows whether the line still holds.
class NetSocketClient : public NetSocket {
public:
    enum class NetMessageType : std::int32_t { Disconnect = 1, Frame = 2 };
    static constexpr std::int32_t LongestFrame = 1 << 20;
    /// The others wait: whoever floods the line slows down nobody but itself.
    static constexpr int MostFramesInPoll = 100;

    NetSocketClient(std::unique_ptr<engine::ByteStream> client, std::string name);

    /// Nothing happens before its streams are open, and after their end.
    void Send(const std::vector<std::uint8_t>& bytes, NetMessageType type = NetMessageType::Frame);
    void Send(const INetMessage& message) { Send(message.Serialize()); }

    /// From the next frame on, until the streams are closed. With a sign of life every so many seconds.
    void BeginReceive(float timeoutSeconds);
    /// Looks once at what has come.
    void Receive();
    void KeepAlife(float timeoutSeconds);

    virtual void OpenStreams() { stream_ = client_.get(); }
    virtual void CloseStreams() { stream_ = nullptr; }
    bool AreStreamsOpen() const { return stream_ != nullptr; }
    /// None once it is closed.
    const engine::ByteStream* Client() const { return client_.get(); }
    void CloseSafe() override;

    engine::Table ClientData;  ///< whatever its owner wants to know of it

protected:
    std::unique_ptr<engine::ByteStream> client_;

private:
    engine::Task<> ReceiveLoop(float timeoutSeconds);
    /// The content of the next frame that is whole. Throws when the other side says good-bye or breaks the rules.
    std::optional<std::vector<std::uint8_t>> ReadFrame();

    engine::ByteStream* stream_ = nullptr;
    std::size_t read_ = 0;  ///< of what has come
    bool isReceiving_ = false;
    bool isOfProtocol_ = false;  ///< its first word was
    double keepAlifeTimeStamp_ = 0;
};

/// A program that has come to the game's server.
class NetSocketAdmin : public NetSocketClient {
public:
    using NetSocketClient::NetSocketClient;

    bool WantsRemoteLogging = false;
};

/// Goes to a program that listens.
class NetSocketConnect : public NetSocketClient {
public:
    explicit NetSocketConnect(std::string name) : NetSocketClient(nullptr, std::move(name)) {}

    engine::Delegate<void(NetSocketConnect&, const std::exception&)> OnConnectedError;
    engine::Delegate<void(NetSocketConnect&)> OnConnected;

    /// To a numeric address; the callbacks tell how it went. Once: another connection takes another socket.
    bool Connect(const std::string& address, int port);
    void CleanupDelegates() override;

private:
    engine::Task<> FinishConnecting();

    bool isUsed_ = false;
};

}  // namespace KestrowLib
