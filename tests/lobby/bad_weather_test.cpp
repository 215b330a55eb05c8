#include <gmock/gmock.h>

#include <map>

#include "client/base/core/neighbours/connection_events.h"
#include "tests/support/started_game.h"

namespace {

using sandbox::CallMishap;
using testing::_;
using testing::Each;
using testing::Le;
using testing::Pair;

/// Servers that have trouble aren't helped by a crowd of questions.
class BadWeather : public testing::Test {
protected:
    /// All calls with this in their path, and counts them.
    void Refuse(const std::string& part) {
        game.backend.Options().mishap = [this, part](const sandbox::BackendCall& call) {
            if (call.path.find(part) == call.path.npos) return CallMishap();
            const auto* const uid = call.query["uid"].If<std::string>();
            ++calls[call.path + (uid ? " " + *uid : "")];
            return CallMishap{.kind = CallMishap::Kind::Refused, .status = 503};
        };
    }

    test_support::StartedGame game;
    std::map<std::string, int> calls;
};

TEST_F(BadWeather, EachThingIsAskedForOnceAMinute) {
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    Refuse("/");
    KestrowLib::ConnectionEvents::OnLoginComplete.InvokeSafe();
    game.Run(120);
    calls.clear();
    game.Run(600);
    EXPECT_GE(calls.size(), 12u) << "tables, buttons, badges, portrait, season, friends";
    EXPECT_THAT(calls, Each(Pair(_, Le(11))));
}

TEST_F(BadWeather, WhatIsMissingIsAskedForOnceAtALogin) {
    Refuse("/minigame/");
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(120);
    calls.clear();
    KestrowLib::ConnectionEvents::OnLoginComplete.InvokeSafe();
    game.Run(3);
    EXPECT_EQ(calls.size(), 4u) << "quiz, wheel, and the presents of the hour";
    EXPECT_THAT(calls, Each(Pair(_, 1)));
}

}  // namespace
