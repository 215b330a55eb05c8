/*
 * Connects a client channel to a server channel over the loopback address and checks that frames
 * arrive whole, that a peer which never reads is given up, and that a frame over the limit closes
 * the client. The fixture makes the connection, then each test sends on one side and reads on the
 * other. The tests drive the server's end themselves: they wait for its socket and call Flush or
 * Receive.
 */
#include "engine/net/tcp_client_channel.h"

#include <gtest/gtest.h>
#include <poll.h>

#include <functional>

#include "engine/net/socket_listener.h"

namespace engine {
namespace {

using State = IFrameChannel::State;

class TcpClientChannelTest : public testing::Test {
protected:
    TcpClientChannelTest() {
        // Accept gives nothing until the connection has come in, so it is asked again after each
        // wait of at most a millisecond.
        while (!server) {
            WaitFor(listener.Handle());
            server = listener.Accept(TcpClientChannel::MaxFrameBytes);
        }
    }

    static void WaitFor(int handle, short what = POLLIN) {
        pollfd polled{handle, what, 0};
        ::poll(&polled, 1, 1);
    }
    /// Without a limit: how often this comes round while the client's thread waits for its turn says nothing.
    void PumpUntil(const std::function<bool()>& condition) {
        while (!condition()) WaitFor(server->Handle());
    }

    // Port 0 lets the system pick a free port, which the client then needs, so the listener is
    // declared before it.
    SocketListener listener{0};
    TcpClientChannel client{"127.0.0.1", listener.Port()};
    std::unique_ptr<SocketChannel> server;
};

TEST_F(TcpClientChannelTest, KeepsFramesWholeWhenTheReaderIsSlow) {
    // More than the client's thread takes in before somebody reads, and the rest less than the server may keep unsent.
    constexpr std::size_t TakenAtOnce = 7 << 20;
    std::vector<Frame> sent;
    std::size_t bytes = 0;
    for (std::size_t i = 0; bytes < 14u << 20; ++i) {
        // Sizes run from 0 (i = 0) to 299100 (i = 300) and back to 97 (i = 301), so empty, short
        // and long frames mix.
        sent.emplace_back(i * 997 % 300'000, std::uint8_t(i));
        bytes += sent.back().size();
        server->Send(sent.back());
        while (server->WantsToWrite() && bytes < TakenAtOnce) {
            WaitFor(server->Handle(), POLLOUT);
            server->Flush();
        }
    }
    std::vector<Frame> received;
    PumpUntil([&] {
        server->Flush();
        for (auto& frame : client.Receive()) received.push_back(std::move(frame));
        return received.size() == sent.size();
    });
    EXPECT_EQ(received, sent);

    client.Send({1, 2, 3});
    client.Send({});
    std::vector<Frame> answers;
    PumpUntil([&] {
        for (auto& frame : server->Receive()) answers.push_back(std::move(frame));
        return answers.size() == 2;
    });
    EXPECT_EQ(answers, (std::vector<Frame>{{1, 2, 3}, {}}));
}

TEST_F(TcpClientChannelTest, GivesUpOnAPeerThatNeverReads) {
    for (int i = 0; i < 1'000 && server->GetState() == State::Open; ++i) server->Send(Frame(1 << 20));
    EXPECT_EQ(server->GetState(), State::Closed);
    EXPECT_FALSE(server->Error().empty());
}

TEST_F(TcpClientChannelTest, RefusesALongFrameButGivesWhatCameBefore) {
    server->Send({7});
    server->Send(Frame(TcpClientChannel::MaxFrameBytes + 1));
    PumpUntil([&] {
        server->Flush();
        return client.GetState() == State::Closed;
    });
    EXPECT_EQ(client.Receive(), std::vector<Frame>{{7}});
    EXPECT_FALSE(client.Error().empty());
}

}  // namespace
}  // namespace engine
