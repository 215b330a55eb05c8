#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/features/admin/net/net_actor.h"
#include "client/servers/net/http/net_utils.h"
#include "engine/base/errors.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = NetSocketClient::NetMessageType;
using Bytes = std::vector<std::uint8_t>;
using Told = std::vector<std::string>;

class NetSocketTest : public testing::Test {
protected:
    /// As long as the network takes, and with hardly any time for signs of life.
    bool Until(const std::function<bool()>& condition) {
        for (int i = 0; i < 1'000'000 && !condition(); ++i) app.Step(1, 1e-5);
        return condition();
    }
    /// Writes down what happens to a socket.
    void Follow(NetSocket& socket, Told& told) {
        socket.OnDisconnect = {app_, [&told](NetSocket&) { told.push_back("gone"); }};
        socket.OnReceiveData = {
            app_, [&told](NetSocket&, const Bytes& bytes) { told.emplace_back(bytes.begin(), bytes.end()); }};
        socket.OnSendData = {app_, [&told](NetSocket&, int count) { told.push_back(std::to_string(count)); }};
        socket.OnSendError = socket.OnReveiceError = {
            app_, [&told](NetSocket&, const std::exception& error) { told.emplace_back(error.what()); }};
    }
    static Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

    test_support::TestApplication app;
    engine::Tracked app_;
};

class ConnectedSockets : public NetSocketTest {
protected:
    void SetUp() override {
        listener->OnClientConnected = {app_, [this](NetSocketListen&, const std::shared_ptr<NetSocketClient>& client) {
                                           clients.push_back(client);
                                       }};
        ASSERT_TRUE(listener->Listen<NetSocketAdmin>(10));
        ASSERT_TRUE(here->Connect("127.0.0.1", listener->Port()));
        ASSERT_TRUE(Until([this] { return !clients.empty() && here->AreStreamsOpen(); }));
        Follow(*here, toldHere);
        Follow(*clients[0], toldThere);
    }

    std::shared_ptr<NetSocketListen> listener = std::make_shared<NetSocketListen>("127.0.0.1", 0, "listener");
    std::shared_ptr<NetSocketConnect> here = std::make_shared<NetSocketConnect>("here");
    std::vector<std::shared_ptr<NetSocketClient>> clients;
    Told toldHere, toldThere;
};

TEST_F(ConnectedSockets, CarryFramesAndSayGoodbye) {
    clients[0]->BeginReceive(30);
    clients[0]->BeginReceive(30);
    here->Send(BytesOf("ten bytes."));
    here->Send(Bytes());       // a sign of life
    here->Send({}, Type(77));  // of a newer program
    here->Send(BytesOf("more"));
    here->Send(BytesOf("none of it goes"), Type::Disconnect);
    EXPECT_THAT(toldHere, ElementsAre("18", "8", "4", "12", "4"));
    ASSERT_TRUE(Until([this] { return toldThere.size() >= 3; }));
    EXPECT_THAT(toldThere, ElementsAre("ten bytes.", "more", "Client wants to disconnect."));
}

/// Numbers as a browser would send them: a request, in whose body a frame waits.
TEST_F(ConnectedSockets, HearNobodyWhoBeginsInAnotherLanguage) {
    clients[0]->BeginReceive(30);
    here->Send({}, Type(0x54534f50));  // "POST"
    here->Send(BytesOf("a command"));
    ASSERT_TRUE(Until([this] { return !toldThere.empty(); }));
    EXPECT_THAT(toldThere, ElementsAre("The other side speaks another language"));
    EXPECT_FALSE(clients[0]->AreStreamsOpen());
}

TEST_F(ConnectedSockets, AreNumberedAndOfTheChosenClass) {
    const auto connect = [this] {
        const auto other = std::make_shared<NetSocketConnect>("other");
        const std::size_t before = clients.size();
        other->Connect("127.0.0.1", listener->Port());
        EXPECT_TRUE(Until([&] { return clients.size() > before; }));
        return clients.back()->Name;
    };
    EXPECT_EQ(clients[0]->Name, "Client_1");
    EXPECT_TRUE(dynamic_cast<NetSocketAdmin*>(clients[0].get()));
    EXPECT_EQ(connect(), "Client_2");
    EXPECT_TRUE(listener->Listen(10));
    EXPECT_EQ(connect(), "Client_1") << "it counts anew";
    listener->Disconnect();
    EXPECT_FALSE(listener->Listen(10));
}

TEST_F(ConnectedSockets, TellTheirEndOnce) {
    here->BeginReceive(30);
    here->Send(BytesOf("do this"));
    here->Send(BytesOf("and that"));
    here->Disconnect();
    here->Disconnect();
    here->Send(BytesOf("late"));
    EXPECT_THAT(toldHere, ElementsAre("15", "16", "gone"));

    clients[0]->OnReceiveData = {app_, [this](NetSocket&, const Bytes& bytes) {
                                     toldThere.emplace_back(bytes.begin(), bytes.end());
                                     clients[0]->Send(BytesOf("an answer that nobody waits for"));
                                 }};
    clients[0]->BeginReceive(30);
    ASSERT_TRUE(Until([this] { return toldThere.size() >= 3; }));
    app.Step(10, 100);
    EXPECT_THAT(toldThere, ElementsAre("do this", "and that", "The other side has gone"));
}

TEST_F(ConnectedSockets, GiveSignsOfLifeWhateverElseIsSaid) {
    here->BeginReceive(30);
    app.Step(1, 20);
    here->Send(BytesOf("talk"));
    app.Step(1, 9);
    EXPECT_THAT(toldHere, ElementsAre("12"));
    app.Step(1, 2);
    app.Step(1, 29);
    EXPECT_THAT(toldHere, ElementsAre("12", "8"));
    app.Step(1, 2);
    EXPECT_THAT(toldHere, ElementsAre("12", "8", "8"));
}

TEST_F(ConnectedSockets, EndureThatWhoHearsSomethingDropsThem) {
    here->OnReceiveData = {app_, [this](NetSocket& socket, const Bytes&) {
                               socket.Disconnect();
                               here.reset();
                           }};
    here->BeginReceive(30);
    clients[0]->Send(BytesOf("one"));
    clients[0]->Send(BytesOf("two"));
    EXPECT_TRUE(Until([this] { return !here; }));
    app.Step(3);
    EXPECT_THAT(toldHere, ElementsAre("gone"));
}

TEST_F(NetSocketTest, SayWhyThereIsNoConnection) {
    const int nobody = engine::SocketListener(0).Port();
    for (const char* const address : {"127.0.0.1", "localhost"}) {
        const bool isAddress = NetUtils::ToIp(address, "none") != "none";
        const auto socket = std::make_shared<NetSocketConnect>("lonely");
        std::string error;
        socket->OnConnectedError = {app_, [&](NetSocketConnect&, const std::exception& what) { error = what.what(); }};
        EXPECT_EQ(socket->Connect(address, nobody), isAddress);
        EXPECT_TRUE(Until([&] { return !error.empty(); })) << address;
    }
    EXPECT_EQ(NetUtils::ToIp("::1"), "::1");
}

/// A message of the tests' own.
struct Word : INetMessage {
    Word() = default;
    explicit Word(std::string what) : text(std::move(what)) {}
    Bytes Serialize() const override { return {text.begin(), text.end()}; }
    void Deserialize(const Bytes& bytes) override { text.assign(bytes.begin(), bytes.end()); }
    std::string text;
};

class NetActorTest : public NetSocketTest {
protected:
    bool Listen(NetActorServer& actor, int port = 0) {
        return actor.Listen<NetSocketClient, Word>(port, "127.0.0.1", 10, 30);
    }
    void Join(NetActorClient& client) {
        const int before = server.ConnectedClients();
        EXPECT_TRUE(client.Connect<Word>("127.0.0.1", server.Port(), 30));
        EXPECT_TRUE(Until([&] { return server.ConnectedClients() > before && client.IsOpen(); }));
    }
    template <class... Args>
    void Count(Kestrow::SDK::React::Event<Args...>& event, int& count) {
        event.AddListener({app_, [&count](Args...) { ++count; }});
    }

    NetActorServer server{"server"};
};

TEST_F(NetActorTest, BringMessagesBothWaysAndTellAllOfTheEnd) {
    ASSERT_TRUE(Listen(server));
    EXPECT_FALSE(Listen(server)) << "it does already";
    std::vector<std::unique_ptr<NetActorClient>> clients;
    Told heard;
    int closed = 0, closedHere = 0, lost = 0, gone = 0;
    server.OnClientReceiveData.AddListener({app_, [&](NetSocketClient& from, const INetMessage& message) {
                                                server.Send(from,
                                                            Word("re: " + dynamic_cast<const Word&>(message).text));
                                            }});
    Count(server.OnClosed, closedHere);
    Count(server.OnClientDisconnected, gone);
    for (int i = 0; i < 4; ++i) {
        auto& client = *clients.emplace_back(std::make_unique<NetActorClient>("client"));
        client.OnReceiveData.AddListener(
            {app_, [&](const INetMessage& message) { heard.push_back(dynamic_cast<const Word&>(message).text); }});
        Count(client.OnClosed, closed);
        Count(client.OnConnectionError, lost);
        Join(client);
    }
    EXPECT_FALSE(clients[0]->Connect<Word>("127.0.0.1", server.Port(), 30)) << "it is connected";
    clients[1]->Send(Word("hello"));
    EXPECT_TRUE(Until([&] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("re: hello"));

    clients[3]->Close();
    clients[3]->Close();
    EXPECT_TRUE(Until([&] { return server.ConnectedClients() == 3; }));
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(gone, 1);
    EXPECT_EQ(lost, 0) << "it wanted to go";

    for (int i = 0; i < 3; ++i) clients[i]->Send(Word("nobody reads this"));
    server.Close();
    server.Close();
    EXPECT_EQ(server.ConnectedClients(), 0);
    EXPECT_EQ(closedHere, 1);
    EXPECT_TRUE(Until([&] { return lost == 3; }));
    EXPECT_EQ(closed, 4);
    EXPECT_FALSE(clients[0]->IsConnected());
}

TEST_F(NetActorTest, TryAgainAfterAFailure) {
    ASSERT_TRUE(Listen(server));
    NetActorServer second("second");
    int failures = 0;
    Count(second.OnListenError, failures);
    const int port = server.Port();
    EXPECT_FALSE(Listen(second, port)) << "the port is taken";
    EXPECT_EQ(failures, 1);
    server.Close();

    NetActorClient client("client");
    Count(client.OnConnectionError, failures);
    EXPECT_TRUE(client.Connect<Word>("127.0.0.1", port, 30));
    EXPECT_TRUE(Until([&] { return failures == 2; }));
    EXPECT_FALSE(client.IsConnected());
    EXPECT_TRUE(Listen(second, port));
    EXPECT_TRUE(client.Connect<Word>("127.0.0.1", port, 30));
    EXPECT_TRUE(Until([&] { return client.IsOpen(); }));
}

}  // namespace
}  // namespace KestrowLib
