#include "sandbox/progress/levels.h"

#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

constexpr std::int64_t CoinsOfLevel = 100;  ///< for each that the player has reached

}  // namespace

void AddLevels(BackendServices& services, GameServer& game, std::function<void(const Account& account)> reached) {
    services.AddOrder("levelup", [&game, reached](Account& account, const engine::Table&) -> std::string {
        const std::int64_t coins = CoinsOfLevel * (account.Level() + 1);
        const GameServerObject benefit{{"t", 2}, {"de", "lobby.coins"}, {"int", std::int32_t(coins)}, {"amount", 1}};
        // Clients hear of the level before they see its points.
        game.Tell(account, "lobby.levelUp", {{"ben", GameServerArray::Of(benefit)}});
        account.experience = account.Level() * Account::kExperiencePerLevel;
        account.coins += coins;
        reached(account);
        return {};
    });
}

}  // namespace sandbox
