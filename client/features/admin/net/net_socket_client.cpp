/*
 * Carries frames over a byte stream, and opens such a stream to another program. A connecting
 * socket waits frame by frame until the attempt is decided; once BeginReceive is called, a loop
 * reads and sends signs of life each frame until stream_ is gone. ReadFrame moves read_ through
 * the received bytes, and Receive removes what was read. Failures close the streams first and are
 * then told through OnSendError or OnReveiceError.
 */
#include "client/features/admin/net/net_socket_client.h"

#include <bit>
#include <cstring>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr std::size_t Number = sizeof(std::int32_t);

/// Numbers on this line begin with their lowest byte, as in the memory of all devices that the game runs on.
static_assert(std::endian::native == std::endian::little);

void Append(std::vector<std::uint8_t>& bytes, std::int32_t number) {
    const auto* raw = reinterpret_cast<const std::uint8_t*>(&number);
    bytes.insert(bytes.end(), raw, raw + Number);
}
// Copied, since a number may begin at any byte. The caller must make sure that four bytes are
// there.
std::int32_t NumberAt(const std::vector<std::uint8_t>& bytes, std::size_t place) {
    std::int32_t number;
    std::memcpy(&number, bytes.data() + place, Number);
    return number;
}

}  // namespace

NetSocketClient::NetSocketClient(std::unique_ptr<engine::ByteStream> client, std::string name)
    : NetSocket(std::move(name)), client_(std::move(client)) {}

void NetSocketClient::Send(const std::vector<std::uint8_t>& bytes, NetMessageType type) {
    if (!stream_) return;
    std::vector<std::uint8_t> frame;
    Append(frame, std::int32_t(type));
    // Only a Frame has a length and content: five bytes go as 4 + 4 + 5 = 13, and OnSendData hears
    // 13. A Disconnect is just its four bytes.
    if (type == NetMessageType::Frame) {
        Append(frame, std::int32_t(bytes.size()));
        frame.insert(frame.end(), bytes.begin(), bytes.end());
    }
    stream_->Send(frame);
    if (stream_->GetState() == engine::ByteStream::State::Open) return OnSendData(*this, int(frame.size()));
    // Whoever went away in order may have left messages, which are read before that is told.
    if (stream_->Error().empty()) return;
    // Takes the text before the stream is closed. Closing comes before telling, so a goodbye that
    // the listener sends ends at the first test of stream_.
    const engine::EngineException error(stream_->Error());
    CloseStreams();
    OnSendError(*this, error);
}

void NetSocketClient::BeginReceive(float timeoutSeconds) {
    // A second loop would read from the same bytes, so a repeated call changes nothing, not even
    // the timeout.
    if (isReceiving_) return;
    isReceiving_ = true;
    keepAlifeTimeStamp_ = engine::RealSeconds();
    ReceiveLoop(timeoutSeconds);
}

engine::Task<> NetSocketClient::ReceiveLoop(float timeoutSeconds) {
    for (;;) {
        co_await engine::NextFrame();
        const auto self = shared_from_this();  // whoever hears something may drop this socket
        Receive();
        KeepAlife(timeoutSeconds);
        if (stream_) continue;
        isReceiving_ = false;
        co_return;
    }
}

void NetSocketClient::Receive() {
    if (!stream_) return;
    stream_->Update();
    try {
        // The limit keeps a busy sender from holding up the game; further frames wait in the
        // stream for the next poll. stream_ is tested each time because a listener may close the
        // socket.
        for (int i = 0; i < MostFramesInPoll && stream_; ++i) {
            const auto content = ReadFrame();
            if (!content) break;
            // An empty frame is a sign of life, and nobody is told.
            if (!content->empty()) OnReceiveData(*this, *content);
        }
    } catch (const std::exception& error) {
        OnReveiceError(*this, error);
    }
    if (!stream_) return;
    std::vector<std::uint8_t>& bytes = stream_->Received();
    // Removes all that was read at once, instead of moving the rest after each frame. The start of
    // an unfinished frame stays.
    bytes.erase(bytes.begin(), bytes.begin() + std::ptrdiff_t(std::exchange(read_, 0)));
}

// Nothing returned means that no whole frame is there yet, while an empty vector is a frame
// without content. With 9 bytes of a frame of 8 + 3, read_ stays at its type, and the next poll
// reads it from there again.
std::optional<std::vector<std::uint8_t>> NetSocketClient::ReadFrame() {
    const std::vector<std::uint8_t>& bytes = stream_->Received();
    while (bytes.size() >= read_ + Number) {
        const auto type = NetMessageType(NumberAt(bytes, read_));
        if (type == NetMessageType::Frame) {
            isOfProtocol_ = true;
            if (bytes.size() < read_ + 2 * Number) break;
            const std::int32_t length = NumberAt(bytes, read_ + Number);
            // Checked before waiting for the content, since a huge length would let the received
            // bytes grow without end.
            if (length < 0 || length > LongestFrame) {
                CloseStreams();
                throw engine::EngineException("A frame of impossible length");
            }
            const auto begin = bytes.begin() + std::ptrdiff_t(read_ + 2 * Number);
            if (bytes.end() - begin < length) break;
            read_ += 2 * Number + std::size_t(length);
            return std::vector(begin, begin + length);
        }
        // Any page of the web can send a request here, with a frame somewhere in it.
        if (!isOfProtocol_ && type != NetMessageType::Disconnect) {
            CloseStreams();
            throw engine::EngineException("The other side speaks another language");
        }
        read_ += Number;  // programs may know more types: nothing follows them
        if (type == NetMessageType::Disconnect) throw engine::EngineException("Client wants to disconnect.");
    }
    // Looked at only when no whole frame is left, so what the other side sent before it went is
    // still delivered.
    if (stream_->GetState() != engine::ByteStream::State::Closed) return {};
    const std::string reason = stream_->Error().empty() ? "The other side has gone" : stream_->Error();
    CloseStreams();
    throw engine::EngineException(reason);
}

void NetSocketClient::KeepAlife(float timeoutSeconds) {
    const double now = engine::RealSeconds();
    // Other traffic doesn't move the time stamp: with 30 seconds, an empty frame goes out once
    // more than 30 have passed, however much was sent between. On a lost line, that is how the
    // loss can show.
    if (!stream_ || now - keepAlifeTimeStamp_ <= timeoutSeconds) return;
    Log("Keep Alife");
    keepAlifeTimeStamp_ = now;
    Send(std::vector<std::uint8_t>());
}

void NetSocketClient::CloseSafe() {
    CloseStreams();
    // FinishConnecting takes the missing client_ as the sign to give up.
    client_.reset();
}

bool NetSocketConnect::Connect(const std::string& address, int port) {
    // A socket serves one attempt. Further calls return false and tell nothing.
    if (std::exchange(isUsed_, true)) return false;
    client_ = engine::ByteStream::Connect(address, port);
    if (!engine::IsNetworkAddress(address)) {
        // Told before Connect returns, so callers must have their state ready. The stream is
        // created first because the error text comes from it. True means only that the attempt has
        // begun.
        OnConnectedError(*this, engine::EngineException(client_->Error()));
        return false;
    }
    FinishConnecting();
    return true;
}

engine::Task<> NetSocketConnect::FinishConnecting() {
    do {
        co_await engine::NextFrame();
        if (!client_) co_return;  // closed meanwhile
        client_->Update();
    } while (client_->GetState() == engine::ByteStream::State::Connecting);
    const auto self = shared_from_this();  // whoever hears how it went may drop this socket
    Log("Finishing connection attempt");
    if (client_->Error().empty()) {
        // Must come before OnConnected, whose listener starts the reading: the loop ends as soon
        // as it finds no stream_.
        OpenStreams();
        OnConnected(*this);
    } else {
        const engine::EngineException error(client_->Error());
        OnConnectedError(*this, error);
    }
}

// Disconnect calls this too, so an attempt that is broken off tells neither success nor failure.
void NetSocketConnect::CleanupDelegates() {
    NetSocketClient::CleanupDelegates();
    OnConnected = {};
    OnConnectedError = {};
}

}  // namespace KestrowLib
