#include "client/features/admin/admin_line.h"

#include <bit>
#include <cstring>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/game_client/game_client.h"
#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;
using Kestrow::SDK::Extensions::HashtableExtensions::Get;
using Kestrow::SDK::Extensions::HashtableExtensions::GetHash;

struct NetworkChoice {
    bool isForNetwork = false;
};

enum class FrameKind : std::int32_t { Disconnect = 1, Frame = 2 };

/// Numbers on this line begin with their lowest byte, as in the memory of all devices that the game runs on.
static_assert(std::endian::native == std::endian::little);

void Append(std::vector<std::uint8_t>& bytes, std::int32_t number) {
    const auto* raw = reinterpret_cast<const std::uint8_t*>(&number);
    bytes.insert(bytes.end(), raw, raw + sizeof(number));
}
std::int32_t NumberAt(const std::vector<std::uint8_t>& bytes, std::size_t place) {
    std::int32_t number;
    std::memcpy(&number, bytes.data() + place, sizeof(number));
    return number;
}

}  // namespace

std::string NetAdminMessage::ToJson() const {
    const engine::Table table{{"type", std::int32_t(Type)}, {"data", Data}, {"id", Id}};
    return engine::WriteJson(table).value_or("");
}

NetAdminMessage NetAdminMessage::FromJson(const std::string& text) {
    NetAdminMessage message;
    const auto parsed = engine::ParseJson(text);
    const auto* table = parsed ? parsed->If<engine::Table>() : nullptr;
    if (!table) {
        CoreLogger::Admin().Warning()("An administrator's program sent what can't be read");
        return message;
    }
    message.Data = GetHash(*table, "data");
    message.Type = AdminServerMessageType(Get(*table, "type", std::int32_t(AdminServerMessageType::UnkownMessage)));
    message.Id = Get(*table, "id", std::int32_t(0));
    return message;
}

// The line

AdminLine::AdminLine(std::unique_ptr<engine::ByteStream> stream)
    : stream_(std::move(stream)), lastSign_(engine::RealSeconds()) {}

std::vector<NetAdminMessage> AdminLine::Update() {
    stream_->Update();
    std::vector<NetAdminMessage> messages;
    std::size_t read = 0;
    while (messages.size() < MostMessagesInFrame) {
        const auto content = Cut(read);
        if (!content) break;
        if (!content->empty()) messages.push_back(NetAdminMessage::FromJson(*content));
    }
    std::vector<std::uint8_t>& bytes = stream_->Received();
    bytes.erase(bytes.begin(), bytes.begin() + std::ptrdiff_t(std::min(read, bytes.size())));
    const double now = engine::RealSeconds();
    if (State() == engine::ByteStream::State::Open && now - lastSign_ > KeepAliveSeconds) {
        lastSign_ = now;
        CoreLogger::Admin().Info()("Keep Alife");
        SendFrame({});
    }
    return messages;
}

std::optional<std::string> AdminLine::Cut(std::size_t& place) {
    constexpr std::size_t Number = sizeof(std::int32_t);
    std::vector<std::uint8_t>& bytes = stream_->Received();
    FrameKind kind{};
    while (kind != FrameKind::Frame) {
        if (bytes.size() < place + Number) return {};
        kind = FrameKind(NumberAt(bytes, place));
        if (kind == FrameKind::Disconnect) {
            CoreLogger::Admin().Info()("Client wants to disconnect.");
            bytes.clear();
            stream_->Close();
            return {};
        }
        if (kind != FrameKind::Frame) place += Number;  // programs may know more kinds: nothing follows them
    }
    if (bytes.size() < place + 2 * Number) return {};
    const std::int32_t length = NumberAt(bytes, place + Number);
    if (length < 0 || std::size_t(length) > LongestMessage) {
        bytes.clear();
        stream_->Fail("A frame of impossible length");
        return {};
    }
    const auto begin = bytes.begin() + std::ptrdiff_t(place + 2 * Number);
    if (bytes.end() - begin < length) return {};
    place += 2 * Number + std::size_t(length);
    return std::string(begin, begin + length);
}

void AdminLine::SendFrame(const std::string& content) {
    std::vector<std::uint8_t> frame;
    Append(frame, std::int32_t(FrameKind::Frame));
    Append(frame, std::int32_t(content.size()));
    frame.insert(frame.end(), content.begin(), content.end());
    stream_->Send(frame);
}

void AdminLine::Send(const NetAdminMessage& message) { SendFrame(message.ToJson()); }

void AdminLine::Close() {
    std::vector<std::uint8_t> frame;
    Append(frame, std::int32_t(FrameKind::Disconnect));
    stream_->Send(frame);
    stream_->Flush();
    stream_->Close();
}

// The server

bool NetAdminServer::IsForNetwork() { return engine::Application::Current().Get<NetworkChoice>().isForNetwork; }
void NetAdminServer::SetForNetwork(bool isForNetwork) {
    engine::Application::Current().Get<NetworkChoice>().isForNetwork = isForNetwork;
}

std::string NetAdminServer::Address() {
    const std::string own = IsForNetwork() ? engine::OwnNetworkAddress() : "0.0.0.0";
    return own == "0.0.0.0" ? "127.0.0.1" : own;
}

void NetAdminServer::Init(const std::string&) {
    if (listener_) return CoreLogger::Admin().Warning()("Can not listen because we are already listening");
    try {
        listener_ = std::make_unique<engine::SocketListener>(port_, address_);
    } catch (const engine::EngineException& error) {
        CoreLogger::Admin().Warning()("Exception when attempting to host ({0}): {1}", port_, error.what());
        return;
    }
    CoreLogger::Admin().Info()("Listening on {0}:{1}", address_, listener_->Port());
    Serve();
}

engine::Task<> NetAdminServer::Serve() {
    for (const int run = ++run_; listener_ && run == run_;) {
        Accept();
        for (const auto& client : std::vector(clients_))
            for (const NetAdminMessage& message : client->Update()) client->Send(HandleMessage(client, message));
        std::erase_if(clients_, [](const auto& client) {
            if (client->State() != engine::ByteStream::State::Closed) return false;
            CoreLogger::Admin().Info()("Client disconnected: {0}", client->Error());
            return true;
        });
        co_await engine::NextFrame();
    }
}

/// Only while the player is an administrator: before that nobody's words are read.
void NetAdminServer::Accept() {
    while (auto stream = listener_->AcceptStream()) {
        auto client = std::make_shared<AdminLine>(std::move(stream));
        if (!IGameClient::Current().IsPlayerAdmin()) {
            client->Close();
            continue;
        }
        CoreLogger::Admin().Info()("Client connected");
        clients_.push_back(std::move(client));
    }
}

NetAdminMessage NetAdminServer::HandleMessage(const std::shared_ptr<AdminLine>& client,
                                              const NetAdminMessage& message) {
    NetAdminMessage answer{.Id = message.Id};
    if (!IGameClient::Current().IsPlayerAdmin()) {
        answer.Type = AdminServerMessageType::Error;
    } else if (message.Type == AdminServerMessageType::RemoteLog) {
        answer = HandleRemoteLogMessage(message);
    } else if (message.Type == AdminServerMessageType::Command_Exec) {
        const auto type = AdminCommandType(Get(message.Data, "type", std::int32_t(AdminCommandType::UnkownCommand)));
        CoreLogger::Admin().Info()("Admin Command received: {0}", type);
        const bool isKnown = type >= AdminCommandType::KillConnection && type <= AdminCommandType::GameCommand10;
        answer.Type = isKnown ? AdminServerMessageType::Pending : AdminServerMessageType::Command_Exec_NoCommand;
        if (isKnown)
            GameClient::Get()->Commands().SendAdminCommand(
                {.Type = type, .Data = GetHash(message.Data, "data"), .Client = client, .Id = message.Id});
    }
    return answer;
}

NetAdminMessage NetAdminServer::HandleRemoteLogMessage(const NetAdminMessage& message) {
    enum { Warning = 2, Log = 3 };
    const std::string text = Get(message.Data, "message", "") + "\n" + Get(message.Data, "trace", "");
    switch (Get(message.Data, "type", std::int32_t(0))) {
        case Warning:
            engine::LogWarning(text);
            break;
        case Log:
            engine::Log(text);
            break;
        default:
            engine::LogError(text);
    }
    return {.Type = AdminServerMessageType::Success, .Id = message.Id};
}

void NetAdminServer::Close() {
    if (!listener_) return;
    CoreLogger::Admin().Info()("Closing Server");
    ++run_;
    for (const auto& client : std::exchange(clients_, {})) client->Close();
    listener_.reset();
    CoreLogger::Admin().Info()("Closing Server - Done");
}

}  // namespace KestrowLib
