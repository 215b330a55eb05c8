#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "engine/data/value.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

class BackendServices;

/// Push messages, as the cloud would bring them: the order "push" with what is in it, or "open", when the player has
/// tapped its notification. Each waits until its player is on the game server, which carries it over. Also what the
/// game says about them.
class PushMessages {
public:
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
    int lastId_ = 0;
};

}  // namespace sandbox
