/*
 * Checks byte streams over a real connection within this machine. The listener accepts what the
 * client opens, and Until drives both ends, since nothing arrives without Update. The tests cover
 * data around opening and closing, failed connections and a reader that never reads.
 */
#include "engine/net/byte_stream.h"

#include <gtest/gtest.h>
#include <poll.h>

#include <functional>

#include "engine/net/socket_listener.h"

namespace engine {
namespace {

using State = ByteStream::State;

class ByteStreams : public testing::Test {
protected:
    /// Waits for the network, a millisecond at a time.
    bool Until(const std::function<bool()>& condition) {
        // Gives up after 10,000 rounds of at most about a millisecond of waiting each, so a lost
        // connection fails the test instead of blocking it.
        for (int i = 0; i < 10'000 && !condition(); ++i) {
            pollfd polled[] = {{listener.Handle(), POLLIN, 0}, {client->Handle(), POLLIN, 0}};
            ::poll(polled, std::size(polled), 1);
            client->Update();
            if (!server) server = listener.AcceptStream();
            if (server) server->Update();
        }
        return condition();
    }
    static std::string TextOf(ByteStream& stream) { return {stream.Received().begin(), stream.Received().end()}; }
    static void Say(ByteStream& stream, std::string_view text) {
        stream.Send({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
    }

    // Port 0 lets the system pick a free one. The listener has to be declared before the client,
    // whose initialiser asks for that port.
    SocketListener listener{0, "0.0.0.0"};
    std::unique_ptr<ByteStream> client = ByteStream::Connect("127.0.0.1", listener.Port()), server;
};

TEST_F(ByteStreams, CarryWhatIsSaidAlsoBeforeTheLineIsOpenAndAfterItsEnd) {
    // Nothing has been updated yet, so the stream has to keep both parts until the connection is
    // open.
    Say(*client, "hel");
    Say(*client, "lo");
    ASSERT_TRUE(Until([this] { return server && TextOf(*server) == "hello"; }));
    EXPECT_EQ(client->GetState(), State::Open);
    EXPECT_EQ(server->PeerAddress(), "127.0.0.1");

    // A reader takes bytes by erasing them; four of "hello" go and "o" remains.
    server->Received().erase(server->Received().begin(), server->Received().begin() + 4);
    Say(*server, "bye");
    server->Close();
    EXPECT_EQ(TextOf(*server), "o") << "what nobody has understood yet stays";
    ASSERT_TRUE(Until([this] { return client->GetState() == State::Closed; }));
    EXPECT_EQ(TextOf(*client), "bye");
    EXPECT_EQ(client->Error(), "");
}

TEST_F(ByteStreams, SayWhyThereIsNoLine) {
    // The temporary listener is gone at the end of this statement, which leaves a port where
    // nobody listens.
    const int nobody = SocketListener(0).Port();
    for (const char* address : {"127.0.0.1", "localhost", ""}) {
        client = ByteStream::Connect(address, nobody);
        EXPECT_TRUE(Until([this] { return client->GetState() == State::Closed; })) << address;
        EXPECT_NE(client->Error(), "") << address;
        // Sending on a closed stream must be harmless.
        Say(*client, "nothing happens");
    }
    EXPECT_THROW(SocketListener(0, "192.0.2.1"), EngineException) << "that isn't ours";
}

TEST_F(ByteStreams, LetNothingPileUp) {
    ASSERT_TRUE(Until([this] { return bool(server); }));
    const std::string much(1 << 20, 'x');
    // Up to 64 MiB without a single Update at either end; the client has to close itself with an
    // error before that.
    for (int i = 0; i < 64 && client->GetState() == State::Open; ++i) Say(*client, much);
    EXPECT_EQ(client->GetState(), State::Closed) << "nobody reads";
    EXPECT_NE(client->Error(), "");
    EXPECT_TRUE(Until([&] { return server->Received().size() > much.size(); }));
    // Further updates must not let the unread bytes grow to 3 MiB.
    for (int i = 0; i < 100; ++i) server->Update();
    EXPECT_LT(server->Received().size(), 3 * much.size()) << "nobody understands it";
}

}  // namespace
}  // namespace engine
