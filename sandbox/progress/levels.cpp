#include "sandbox/progress/levels.h"

#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/pets/pets.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

constexpr std::int64_t CoinsOfLevel = 100;  ///< for each that the player has reached

GameServerObject Amount(const char* what, std::int64_t amount) {
    return {{"t", 2}, {"de", what}, {"int", std::int32_t(amount)}, {"amount", 1}};
}

/// The coins of the levels, as a ladder of prizes.
void AddLadder(BackendServices& services, GameServer& game) {
    constexpr std::int64_t LastLevel = 50;
    services.AddForPlayer("GET", "/web/levelup/[^/]+/[^/]+", [](PlayerRecord&, const httplib::Request&) {
        engine::ValueList steps;
        for (std::int64_t level = 2; level <= LastLevel; ++level) {
            const engine::Table coins{
                {"description", "lobby.coins"}, {"type", "INTEGER"}, {"value", CoinsOfLevel * level}, {"amount", 1}};
            steps.push_back(engine::Table{{"id", level},
                                          {"minPoints", (level - 1) * Account::kExperiencePerLevel},
                                          {"benefits", engine::ValueList{engine::Table{{"benefit", coins}}}}});
        }
        return BackendReply{.body = steps};
    });
    services.AddForPlayer("GET", "/web/levelup/[^/]+/[^/]+/user", [&game](PlayerRecord& player, const auto&) {
        const Account& account = *game.People().Find(player.account);
        return BackendReply{.body = engine::Table{{"id", account.Level()}, {"currentPoints", account.experience}}};
    });
}

}  // namespace

void AddLevels(BackendServices& services, GameServer& game, const Pets& pets,
               std::function<void(const Account& account)> reached) {
    game.Options().levelReached = [&game, &pets, reached](Account& account) {
        const std::int64_t level = ++account.celebratedLevel;
        const std::int64_t coins = CoinsOfLevel * level;
        account.coins += coins;
        GameServerArray benefits = GameServerArray::Of(Amount("lobby.coins", coins));
        if (const std::string pet = pets.PetOfLevel(level); !pet.empty())
            benefits.Add(GameServerObject{{"t", 3}, {"de", "mc-pets.pet"}, {"str", pet}, {"amount", 1}});
        benefits.Add(Amount("mc-pets.energy.max", 1));
        game.Tell(account, "lobby.levelUp", {{"l", std::int32_t(level)}, {"ben", benefits}});
        reached(account);
    };
    AddLadder(services, game);
    services.AddOrder("levelup", [](Account& account, const engine::Table&) -> std::string {
        account.experience = account.Level() * Account::kExperiencePerLevel;
        return {};
    });
    services.AddOrder("achievement", [&game](Account& account, const engine::Table& order) -> std::string {
        const engine::Value given = order["title"];
        const auto* const title = given.If<std::string>();
        if (!title || title->empty()) return "An achievement needs a title.";
        game.Tell(account, "lobby.achievement", {{"id", *title}, {"title", *title}, {"points", 10}});
        return {};
    });
}

}  // namespace sandbox
