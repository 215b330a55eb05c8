#pragma once

#include <string>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace test_support {

/// Plays the game server at an older table: what it says of the room, the players and the match.
class OlderTableScript {
public:
    explicit OlderTableScript(StartedGame& game) : game_(game) {}

    /// From the start of the program to a table for so many.
    bool SitDown(const std::string& table) {
        const auto isAt = [this](const char* scene) {
            return game_.Until([this, scene] {
                return game_.IsIn(scene) && game_.IsConnected() && !KestrowLib::Traveler::IsTraveling();
            });
        };
        game_.ChooseOlderLobby();
        game_.ChooseOlderTable();
        game_.Start();
        if (!isAt("OlderLobbyScene")) return false;
        game_.SitDown(table);
        return isAt("OlderGameScene");
    }

    engine::MultiplayerServer& Network() { return game_.server.Network(); }
    engine::GameServerUserPtr Me() { return Network().FindUser(KestrowLib::IGameClient::Current().MySelf()->name); }
    engine::GameServerRoomPtr Room() {
        return Network().FindRoom(game_.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom()->name);
    }
    void Tell(const std::string& command, const engine::GameServerObject& params) {
        Network().SendToRoom(Room(), command, params);
        Run(0.3);
    }
    void SetRoom(const engine::GameServerObject& changes) {
        Network().SetRoomVariables(*Room(), changes);
        Run(0.3);
    }
    /// What is played; the rest stays as it is.
    void ChangeGame(const engine::GameServerObject& changes) {
        engine::GameServerObject room = Room()->variables.GetObject("r");
        for (const auto& [name, value] : changes) room.Put(name, value);
        SetRoom({{"r", room}});
    }
    void Run(double seconds) { game_.Run(seconds); }

private:
    StartedGame& game_;
};

}  // namespace test_support
