#include "sandbox/device/admin_peer.h"

#include <cstring>
#include <iostream>
#include <thread>

#include "engine/data/json.h"
#include "sandbox/backend/json_reading.h"

namespace sandbox {
namespace {

constexpr std::int32_t Frame = 2;
constexpr std::int32_t Log = 4, AskForLog = 5;  // of messages
constexpr std::size_t Head = 2 * sizeof(std::int32_t);
constexpr int GamePort = 5050, OwnPort = 5051;

}  // namespace

AdminPeer AdminPeer::ConnectTo(int port) {
    AdminPeer peer;
    peer.stream_ = engine::ByteStream::Connect("127.0.0.1", port);
    return peer;
}

std::vector<AdminPeer::Message> AdminPeer::Update() {
    if (listener_ && (!stream_ || HasEnded()))
        if (auto stream = listener_->AcceptStream()) {
            stream_ = std::move(stream);
            Send(AskForLog, {}, 0);
        }
    std::vector<Message> messages;
    if (!stream_) return messages;
    stream_->Update();
    std::vector<std::uint8_t>& bytes = stream_->Received();
    std::size_t read = 0;
    for (std::int32_t head[2]; bytes.size() >= read + Head; read += Head + std::size_t(head[1])) {
        std::memcpy(head, bytes.data() + read, Head);
        if (head[0] != Frame || head[1] < 0) {
            stream_->Close();  // the game says good-bye
            break;
        }
        if (bytes.size() < read + Head + std::size_t(head[1])) break;
        const auto begin = bytes.begin() + std::ptrdiff_t(read + Head);
        const auto table = engine::ParseJsonTable(std::string(begin, begin + head[1]));
        if (table)
            messages.push_back({std::int32_t(NumberIn(*table, "type")), std::int32_t(NumberIn(*table, "id")),
                                TableOf((*table)["data"])});
    }
    bytes.erase(bytes.begin(), bytes.begin() + std::ptrdiff_t(std::min(read, bytes.size())));
    return messages;
}

void AdminPeer::Send(std::int32_t type, const engine::Table& data, std::int32_t id) {
    const engine::Table message{{"type", type}, {"data", data}, {"id", id}};
    const std::string json = engine::WriteJson(message).value_or("{}");
    const std::int32_t head[] = {Frame, std::int32_t(json.size())};
    std::vector<std::uint8_t> bytes(Head);
    std::memcpy(bytes.data(), head, Head);
    bytes.insert(bytes.end(), json.begin(), json.end());
    stream_->Send(bytes);
}

std::string TalkToGame(const std::vector<std::string>& words) {
    const auto number = [&](std::size_t place, int usual) {
        return words.size() > place ? std::atoi(words[place].c_str()) : usual;
    };
    const bool isLog = !words.empty() && words[0] == "log";
    if (!isLog && (words.size() < 2 || words[0] != "command")) return "log [PORT], or command NUMBER [PORT]";
    AdminPeer peer = isLog ? AdminPeer(number(1, OwnPort)) : AdminPeer::ConnectTo(number(2, GamePort));
    if (isLog) std::cout << "Let the game connect to 127.0.0.1, port " << peer.Port() << std::endl;
    if (!isLog) peer.SendCommand(number(1, 0), 1);
    while (isLog || !peer.HasEnded()) {
        for (const AdminPeer::Message& message : peer.Update()) {
            const auto* const text = message.data["message"].If<std::string>();
            if (message.type == Log && text) std::cout << *text << std::endl;
            if (isLog) continue;
            std::cout << "The game answers " << message.type << std::endl;
            return {};
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    return "No game listens there: its tools have a switch for it";
}

}  // namespace sandbox
