#include "client/servers/net/requests/ask_again.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "client/base/core/neighbours/connection_events.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

class Screen : public virtual engine::Tracked {
public:
    void Ask() { ++questions; }

    int questions = 0;
    AskAgain again{engine::Delegate<void()>::Of<&Screen::Ask>(this)};
};

class AskAgainTest : public testing::Test {
protected:
    int QuestionsIn(int seconds) {
        const int before = screen.questions;
        for (int i = 0; i < seconds * 10; ++i) application.Step(1, 0.1);
        return screen.questions - before;
    }

    test_support::TestApplication application;
    Screen screen;
};

TEST_F(AskAgainTest, AsksLessAndLessOftenUntilTheAnswerIsThere) {
    EXPECT_EQ(QuestionsIn(60), 0) << "nothing is missing";
    for (const int longest : {10, 20, 40, 60, 60}) {
        screen.again.Later();
        screen.again.Later();
        EXPECT_EQ(QuestionsIn(4), 0) << "the answer may be on its way";
        EXPECT_EQ(QuestionsIn(longest - 3), 1) << longest;
        EXPECT_EQ(QuestionsIn(120), 0) << "the next pause begins when this one has failed, too";
    }
    screen.again.Later();
    screen.again.Settle();
    EXPECT_EQ(QuestionsIn(120), 0);
    screen.again.Later();
    EXPECT_EQ(QuestionsIn(11), 1) << "the line was good meanwhile";
}

/// All who come back after an outage ask at once. A backend that has just got up would fall under them again and again.
TEST_F(AskAgainTest, DoesNotAskTogetherWithAllOthersFromThenOn) {
    std::vector<Screen> players(100);
    const auto askInVain = [&](int seconds) {
        int most = 0;
        for (int i = 0; i < seconds; ++i) {
            application.Step(1, 1);
            int now = 0;
            for (Screen& player : players) {
                if (player.questions == 0) continue;
                now += std::exchange(player.questions, 0);
                player.again.Later();
            }
            most = std::max(most, now);
        }
        return most;
    };
    for (Screen& player : players) player.again.Later();
    for (const int outage : {5, 600}) {
        askInVain(outage);
        ConnectionEvents::OnLoginComplete.InvokeSafe();
        EXPECT_EQ(askInVain(1), 100);
        EXPECT_LT(askInVain(120), 50) << outage;
    }
}

TEST_F(AskAgainTest, AsksAtOnceWhenTheLineIsThereAgain) {
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    EXPECT_EQ(screen.questions, 0);
    for (auto* const line : {&ConnectionEvents::OnLoginComplete, &ConnectionEvents::OnReloginComplete,
                             &ConnectionEvents::OnRecoveredConnection}) {
        screen.again.Later();
        const int before = screen.questions;
        line->InvokeSafe();
        EXPECT_EQ(screen.questions, before + 1);
        EXPECT_EQ(QuestionsIn(30), 0) << "the answer is on its way";
        EXPECT_TRUE(screen.again.IsMissing());
    }
}

TEST_F(AskAgainTest, AsksNothingWhileNobodyIsLoggedIn) {
    screen.again.Later();
    ConnectionEvents::OnPlayerGone.InvokeSafe();
    EXPECT_EQ(QuestionsIn(120), 0);
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    EXPECT_EQ(screen.questions, 1);
}

}  // namespace
}  // namespace KestrowLib
