#include "sandbox/lobby/lobby_news.h"

#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerObject;
using NewsAnswer = std::optional<GameServerObject>;

}  // namespace

void AddLobbyNews(GameServer& game) {
    game.Add("tournament.next", [](Account&, const GameServerObject&) -> NewsAnswer { return GameServerObject(); });
    // Heard, and that is all.
    for (const char* const command : {"lobby.action", "lobby.resendValidationMail0", "campaign.showed"})
        game.Add(command, [](Account&, const GameServerObject&) -> NewsAnswer { return std::nullopt; });
}

}  // namespace sandbox
