#include "sandbox/progress/administration.h"

#include "sandbox/game_server/game_server.h"

namespace sandbox {

void AddAdministration(GameServer& game) {
    const auto handle = [&game](Account& account,
                                const engine::GameServerObject& params) -> std::optional<engine::GameServerObject> {
        if (!account.isAdmin) return {};
        const auto* wish = params.Find<std::string>("value");
        if (wish && *wish == "reset") {
            const Account fresh;
            account.coins = fresh.coins;
            account.credits = fresh.credits;
            account.experience = fresh.experience;
            account.gamesPlayed = account.gamesWon = account.trophies = 0;
        }
        if (const auto user = game.Network().FindUser(account.nickname)) game.Network().RemoveUser(*user);
        return {};
    };
    game.Add("lobby.admin", handle);
}

}  // namespace sandbox
