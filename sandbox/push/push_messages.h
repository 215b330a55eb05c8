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

/// Push messages, as the cloud would bring them: POST /sandbox/push with {"account", "data", "opened"}. Each waits
/// until its player is on the game server, which carries it over. Also what the game says about them, and the gifts
/// that they name, each opened once by a player.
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

/// Sends one to the running backend, as if the player had tapped its notification or not. Answers what went wrong, or
/// nothing.
std::string SendPush(int backendPort, const std::string& account, const std::string& data, bool isOpened);

}  // namespace sandbox
