#include "client/servers/net/transport/server_command_queue.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Texts = std::vector<std::string>;

constexpr std::int32_t Room = 3;

class Listener : public virtual engine::Tracked {
public:
    explicit Listener(Texts& heard) : heard_(heard) {}
    void Hear(const ServerCommand& command) { heard_.push_back(command.Name()); }
    ServerCommandHandler Handler() { return ServerCommandHandler::Of<&Listener::Hear>(this); }

private:
    Texts& heard_;
};

class ServerCommandQueueTest : public testing::Test, public virtual engine::Tracked {
protected:
    void Arrive(const std::string& name, std::int32_t room = ServerCommandQueue::NoRoom) {
        auto event = std::make_shared<engine::MultiplayerEvent>();
        if (room != ServerCommandQueue::NoRoom) {
            event->room = std::make_shared<engine::GameServerRoom>(engine::GameServerRoom{.id = room});
        }
        commands.Add(ServerCommand(name, event));
    }
    void Dispatch() { commands.Dispatch(Room); }
    /// Notes "ok" or the error.
    bool Ask(const std::string& name, std::int32_t room = ServerCommandQueue::NoRoom) {
        const auto note = [this](const AsyncExtensionRequestResult& result) {
            answers.push_back(result.Success() ? "ok" : result.Error);
        };
        return commands.AddRequest(name, room, {*this, note}) != 0;
    }

    test_support::TestApplication app;
    ServerCommandQueue commands;
    Texts heard;
    Texts answers;
    Listener listener{heard};
};

TEST_F(ServerCommandQueueTest, GivesAnAnswerToTheRequestAndAllElseToListeners) {
    commands.AddListener(listener, "profile", listener.Handler());
    EXPECT_TRUE(Ask("profile"));
    Arrive("profile");
    Arrive("profile");
    Dispatch();
    EXPECT_THAT(answers, ElementsAre("ok"));
    EXPECT_THAT(heard, ElementsAre("profile"));
}

TEST_F(ServerCommandQueueTest, AnswersARoomRequestOnlyFromTheJoinedRoom) {
    Ask("move", Room);
    Arrive("move");
    Arrive("move", Room + 1);
    Dispatch();
    EXPECT_THAT(answers, IsEmpty());
    Arrive("move", Room);
    Dispatch();
    EXPECT_THAT(answers, ElementsAre("ok"));
}

TEST_F(ServerCommandQueueTest, RefusesARequestThatWaitsAlready) {
    EXPECT_TRUE(Ask("move"));
    EXPECT_FALSE(Ask("move"));
    EXPECT_TRUE(Ask("move", Room));
    EXPECT_THAT(answers, ElementsAre("Repeated"));
    Arrive("move");
    Dispatch();
    EXPECT_TRUE(Ask("move"));
}

/// After a pause a match is put together anew. What its predecessor had asked must not hold up the player's next move.
TEST_F(ServerCommandQueueTest, WaitsForNobodyWhoHasGone) {
    auto match = std::make_unique<Listener>(heard);
    EXPECT_TRUE(commands.AddRequest("move", Room, {*match, [](const auto&) {}}));
    EXPECT_FALSE(Ask("move", Room));
    match.reset();
    EXPECT_TRUE(Ask("move", Room));
    Arrive("move", Room);
    Dispatch();
    EXPECT_THAT(answers, ElementsAre("Repeated", "ok"));
}

// One slow answer must not shift all that follow.
TEST_F(ServerCommandQueueTest, NeverTakesALateAnswerForThatOfTheNextRequest) {
    Ask("move");
    app.Step(1, 4.9);
    Dispatch();
    EXPECT_THAT(answers, IsEmpty());
    app.Step(1, 0.2);
    Dispatch();
    EXPECT_THAT(answers, ElementsAre("TimeOut"));

    Arrive("move");
    Ask("move");
    Dispatch();
    EXPECT_THAT(answers, ElementsAre("TimeOut"));
    commands.AddListener(listener, "move", listener.Handler());
    Arrive("move");
    Dispatch();
    EXPECT_THAT(answers, ElementsAre("TimeOut", "ok"));
    EXPECT_THAT(heard, ElementsAre("move")) << "the late one";
}

TEST_F(ServerCommandQueueTest, FreesTheNameOfARequestWhoseCallbackFails) {
    commands.AddRequest("move", Room, {*this, [](const auto&) { throw engine::EngineException("oh"); }});
    Arrive("move", Room);
    Dispatch();
    EXPECT_EQ(app.errors.size(), 1u);
    EXPECT_TRUE(Ask("move", Room));
}

TEST_F(ServerCommandQueueTest, KeepsCommandsForThoseWhoListenLater) {
    Arrive("seats");
    Arrive("ready");
    Arrive("seats");
    Dispatch();
    Dispatch();
    commands.AddListener(listener, "seats", listener.Handler());
    Dispatch();
    EXPECT_THAT(heard, ElementsAre("seats", "seats"));

    for (std::size_t i = 0; i < ServerCommandQueue::MostUnheard; ++i) Arrive("noise");
    Dispatch();
    commands.AddListener(listener, "ready", listener.Handler());
    Dispatch();
    EXPECT_EQ(heard.size(), 2u) << "but not for ever";
}

// The answer to a question about one match, whose popup was closed too soon, means nothing in the next one.
TEST_F(ServerCommandQueueTest, KeepsNothingForAnotherRoom) {
    Arrive("offer", Room);
    Dispatch();
    commands.Dispatch(Room + 1);
    Arrive("offer", Room + 1);
    commands.Dispatch(Room + 1);
    commands.AddListener(listener, "offer", listener.Handler());
    commands.Dispatch(Room + 1);
    EXPECT_THAT(heard, ElementsAre("offer"));
}

/// A scene that renews its listeners may remove the former ones before or after it adds the new ones.
TEST_F(ServerCommandQueueTest, RemovesOnlyListenersThatAreInForce) {
    const auto hears = [this](std::size_t count) {
        heard.clear();
        Arrive("lobby.pong");
        Dispatch();
        return heard.size() == count;
    };
    commands.AddListener(listener, "lobby.pong", listener.Handler());
    commands.RemoveListener(listener);
    EXPECT_TRUE(hears(1));
    commands.RemoveListener(listener);
    commands.AddListener(listener, "lobby.pong", listener.Handler());
    EXPECT_TRUE(hears(1));
    commands.AddListener(listener, "lobby.pong", listener.Handler());
    commands.RemoveListener(listener, "LOBBY.PONG");
    EXPECT_TRUE(hears(1));
    commands.RemoveListener(listener);
    EXPECT_TRUE(hears(0));
}

TEST_F(ServerCommandQueueTest, LetsHandlersChangeTheListeners) {
    const auto removeAll = [&](const ServerCommand&) {
        heard.push_back("first");
        commands.RemoveListener(listener, "winners");
        commands.AddListener(listener, "winners", listener.Handler());
        throw engine::EngineException("oh");
    };
    Listener other(heard);
    commands.AddListener(listener, "winners", {listener, removeAll});
    commands.AddListener(listener, "winners", listener.Handler());
    commands.AddListener(other, "winners", other.Handler());
    Arrive("winners");
    Dispatch();
    EXPECT_THAT(heard, ElementsAre("first", "winners", "winners")) << "all who listened when it came";
    Arrive("winners");
    Dispatch();
    EXPECT_EQ(heard.size(), 5u);
}

}  // namespace
}  // namespace KestrowLib
