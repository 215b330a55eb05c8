#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>

#include "engine/data/value.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

class BackendServices;

/// Push messages, as the cloud would bring them: the order "push" with what is in it, or "open", when the player has
/// tapped its notification. Each waits until its player is on the game server, which carries it over. Also what the
/// game says about them, and the gifts that they name, each opened once by a player.
class PushMessages {
public:
    static constexpr std::int64_t GiftCoins = 500;

    PushMessages(BackendServices& services, GameServer& game);
    void Update();

private:
    struct Message {
        std::int64_t account;
        std::string id, data;
        bool isOpened;
    };

    GameServer& game_;
    std::deque<Message> waiting_;
    std::set<std::pair<std::int64_t, std::string>> openedGifts_;
    int lastId_ = 0;
};

}  // namespace sandbox
