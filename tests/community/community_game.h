#pragma once

#include <gtest/gtest.h>

#include "client/features/community/friends/friend_list_manager.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace test_support {

/// The whole game, with a player who has friends.
class CommunityGame : public testing::Test {
protected:
    /// Until the lobby is uncovered, and the friends are known.
    void Enter() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(game.Until([] { return !KestrowLib::Traveler::IsTraveling() && Friends().IsListKnown(); }));
    }
    static KestrowLib::FriendListManager& Friends() { return KestrowLib::FriendListManager::Get(); }
    static std::int64_t Me() { return KestrowLib::IGameClient::Current().GetPlayerKestrowId(); }

    StartedGame game;
};

}  // namespace test_support
