#pragma once

#include <gtest/gtest.h>

#include "tests/support/started_game.h"

namespace test_support {

/// The whole game, and what the sandbox knows of how far its player has come.
class ProgressGame : public testing::Test {
protected:
    void Enter() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        Wait(1);
    }
    void Wait(double seconds) { game.Run(seconds); }
    sandbox::Account& Own() {
        return game.backend.Players().AccountOf(game.backend.Players().Find("guest of the test"));
    }

    StartedGame game;
};

}  // namespace test_support
