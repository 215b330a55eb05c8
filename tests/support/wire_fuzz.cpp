/*
 * Feeds damaged network messages to code that has to cope with any bytes. The fuzzer starts from
 * well-formed messages, and each step damages a copy of one and hands it to a reader, which
 * answers whether it took the bytes. One reader decodes, encodes and decodes again; the other two
 * build a new client or server for each call, bring it into a room over a channel in memory and
 * only then deliver the bytes. What a reader accepts goes back into the pool, so damage adds up
 * over many steps.
 */
#include "tests/support/wire_fuzz.h"

#include <algorithm>
#include <stdexcept>

#include "engine/net/memory_channel.h"
#include "engine/net/multiplayer_client.h"
#include "engine/net/multiplayer_server.h"
#include "engine/net/server_message.h"

namespace test_support {

using namespace engine;

namespace {

GameServerObject User(std::int32_t id) {
    return {{"id", id}, {"name", "Ada"}, {"admin", false}, {"player", 1}, {"vars", GameServerObject{{"uc", id}}}};
}

/// What a server says to a client, in an order that makes sense, and what a client says to a server.
std::vector<WireBytes> SoundMessages() {
    const GameServerObject room{{"id", 5},
                                {"name", "match"},
                                {"group", "games"},
                                {"game", true},
                                {"max", 2},
                                {"count", 2},
                                {"locked", false},
                                {"users", GameServerArray::Of(User(1), User(2))},
                                {"vars", SampleObject()}};
    // The first three lead a client from the greeting through the login into a room.
    // ReceiveAsClient sends just these ahead of the bytes under test, so they have to stay in
    // front and in this order.
    const ServerMessage messages[] = {
        {ServerAction::Welcome, {{"nonce", Frame(32)}}},
        {ServerAction::LoggedIn, {{"user", User(1)}, {"data", GameServerObject{{"t", std::int64_t(1)}}}}},
        {ServerAction::RoomJoined, {{"room", room}}},
        {ServerAction::RoomVariables, {{"room", 5}, {"vars", SampleObject()}}},
        {ServerAction::UserVariables, {{"user", 1}, {"vars", SampleObject()}}},
        {ServerAction::UserEntered, {{"room", 5}, {"user", User(3)}}},
        {ServerAction::Response, {{"cmd", "lobby.pong"}, {"params", SampleObject()}, {"room", 5}}},
        {ServerAction::GroupSubscribed, {{"group", "games"}, {"rooms", GameServerArray::Of(room)}}},
        {ServerAction::GroupRoom, {{"room", room}}},
        {ServerAction::GroupRoomGone, {{"room", 5}}},
        {ServerAction::UserLeft, {{"room", 5}, {"user", 1}}},
        {ServerAction::Request, {{"cmd", "room.play"}, {"params", SampleObject()}, {"room", 5}}},
        {ServerAction::SubscribeGroup, {{"group", "games"}}},
        {ServerAction::Ping, {{"t", std::int64_t(1)}}},
    };
    std::vector<WireBytes> bytes;
    for (const auto& message : messages) bytes.push_back(message.Encode());
    return bytes;
}

// Adds no behaviour of its own, so that ReceiveAsServer exercises the server's. The default answer
// to a login has to let the user in, since that user is looked up right afterwards.
class SilentGame : public IServerExtension {
public:
    LoginAnswer OnLogin(const LoginAttempt&) override { return {}; }
    void OnUserLoggedIn(const GameServerUserPtr&) override {}
    void OnUserGone(const GameServerUserPtr&) override {}
    void OnRequest(const GameServerUserPtr&, const std::string&, const GameServerObject&,
                   const GameServerRoomPtr&) override {}
};

}  // namespace

GameServerObject SampleObject() {
    // Several numbers need the width they are given: -300 doesn't fit into one byte, 70'000 not
    // into two and 1 << 40 not into four. Empty lists, texts and objects are here as well.
    return {{"null", nullptr},
            {"bool", true},
            {"byte", std::uint8_t(200)},
            {"short", std::int16_t(-300)},
            {"int", -70'000},
            {"long", std::int64_t(1) << 40},
            {"float", 0.5f},
            {"double", -1e300},
            {"text", "Zo\xC3\xAB"},
            {"bools", std::vector<bool>{true, false}},
            {"bytes", std::vector<std::uint8_t>{1, 2}},
            {"shorts", std::vector<std::int16_t>{-1}},
            {"ints", std::vector<std::int32_t>{1, -1, 70'000}},
            {"longs", std::vector<std::int64_t>{}},
            {"floats", std::vector<float>{1.5f}},
            {"doubles", std::vector<double>{0.1, 0.2}},
            {"texts", std::vector<std::string>{"", "two"}},
            {"array", GameServerArray::Of(1, "x", GameServerArray(), GameServerObject{{"deep", 1}})},
            {"object", GameServerObject{{"a", GameServerObject()}}}};
}

bool DecodeMessage(const WireBytes& bytes) {
    const auto message = ServerMessage::Decode(bytes);
    if (!message) return false;
    // Whatever was accepted has to come through a second trip with the same content.
    const auto again = ServerMessage::Decode(message->Encode());
    // By text: a number that is none doesn't equal itself.
    if (!again || again->content.Dump() != message->content.Dump())
        throw std::logic_error("Read otherwise than written");
    // The result is dropped: the conversion only has to get through content that came from damaged
    // bytes.
    message->content.ToJson();
    return true;
}

bool ReceiveAsClient(const WireBytes& bytes) {
    // Encoded once, at the first call, since a fuzzer calls this in every step.
    static const auto sound = SoundMessages();
    auto [clientEnd, serverEnd] = MemoryChannel::Connect();
    // A lambda that held the unique_ptr itself couldn't be copied; the shared one around it can.
    // The end of the channel is given away by the first call, and a further call would return
    // null.
    auto open = [end = std::make_shared<std::unique_ptr<MemoryChannel>>(std::move(clientEnd))](const auto&, int) {
        return std::move(*end);
    };
    const auto client = MultiplayerClientFactory({.open = open}).Create();
    std::size_t told = 0;
    for (const auto type : multiplayer_events::All) {
        client->AddListener(type, IMultiplayerClient::Listener::Free([&](const MultiplayerEventPtr& event) {
                                // Adding up the sizes makes each listener go through the
                                // parameters, and shows below that events came at all.
                                told += event->parameters.Dump().size();
                                if (event->room) told += event->room->variables.Size();
                            }));
    }
    client->Connect("memory", 1);
    for (std::size_t i = 0; i < 3; ++i) serverEnd->Send(sound[i]);
    serverEnd->Send(bytes);
    client->ProcessEvents();
    if (told == 0) throw std::logic_error("Nothing was told");
    // Accepted means that the connection is still there, so a message that is merely ignored
    // counts too.
    return client->IsConnected();
}

bool ReceiveAsServer(const WireBytes& bytes) {
    SilentGame game;
    MultiplayerServer server(game, {.listens = false});
    const auto connection = server.MemoryConnector()("memory", 1);
    connection->Send(ServerMessage{ServerAction::Login,
                                   {{"user", "Ada"}, {"zone", "z"}, {"proof", Frame()}, {"params", GameServerObject()}}}
                         .Encode());
    // The login has to be worked off first, because the next line needs the user to exist.
    server.Pump();
    server.JoinRoom(*server.FindUser("Ada"), *server.CreateRoom("match", "games", true, 2));
    connection->Send(bytes);
    server.Pump();
    return connection->GetState() == IFrameChannel::State::Open;
}

WireFuzzer::WireFuzzer(WireReader reader, std::uint32_t seed)
    : reader_(reader), random_(seed), messages_(SoundMessages()) {}

void WireFuzzer::Step() {
    constexpr std::size_t mostMessages = 500;
    auto bytes = messages_[Below(messages_.size())];
    for (auto damages = 1 + Below(4); damages > 0; --damages) Damage(bytes);
    // When the reader throws, the exception leaves Step before either counter has moved.
    if (!reader_(bytes)) {
        ++refused_;
        return;
    }
    ++accepted_;
    // What still passes is the best start for further damage.
    if (messages_.size() < mostMessages) {
        messages_.push_back(std::move(bytes));
    } else {
        // Once full, the pool keeps its size, and any entry may give way, even one of the sound
        // messages from the start.
        messages_[Below(messages_.size())] = std::move(bytes);
    }
}

void WireFuzzer::Damage(WireBytes& bytes) {
    constexpr std::size_t longest = 4'000;
    constexpr std::uint8_t telling[] = {0, 1, 0x7F, 0x80, 0xFF, 17, 18};
    const auto at = bytes.begin() + std::ptrdiff_t(Below(bytes.size()));
    const auto other = messages_[Below(messages_.size())];
    const auto from = other.begin() + std::ptrdiff_t(Below(other.size()));
    // From 1 to 40 bytes, but no more than the other message still has: from position 90 of 100,
    // at most 10.
    const auto piece = std::min<std::ptrdiff_t>(other.end() - from, 1 + std::ptrdiff_t(Below(40)));
    // An earlier cut at the first byte may have left nothing. Then there is no byte to change, and
    // only inserting makes sense.
    switch (bytes.empty() ? 4 : Below(6)) {
        case 0:
            *at ^= std::uint8_t(1 << Below(8));
            break;
        case 1:
            *at = telling[Below(std::size(telling))];
            break;
        case 2:
            bytes.erase(at, at + std::min<std::ptrdiff_t>(bytes.end() - at, 1 + std::ptrdiff_t(Below(8))));
            break;
        case 3:
            bytes.erase(at, bytes.end());
            break;
        case 4:
            bytes.insert(at, from, from + piece);
            break;
        default:
            // Overwrites in place, so the length stays: at position 95 of 100, a piece of 40
            // writes 5 bytes.
            std::copy_n(from, std::min(piece, bytes.end() - at), at);
    }
    // Four insertions can add 160 bytes in one step, and accepted messages come back for more, so
    // without this limit they could grow on and on.
    if (bytes.size() > longest) bytes.resize(longest);
}

}  // namespace test_support
