#include "sandbox/progress/achievements.h"

#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

struct Goal {
    const char *title, *description;
    std::int64_t needed;
};
/// Goals for one thing that the players get more and more of.
struct Ladder {
    const char *category, *name, *picture;
    std::int32_t categoryOrder;
    std::int64_t (*reached)(const Account& account);
    Goal goals[3];
};

constexpr Ladder Ladders[] = {
    {"Matches",
     "played",
     "play",
     1,
     [](const Account& account) { return std::int64_t(account.gamesPlayed); },
     {{"First match", "Play a match.", 1},
      {"Regular", "Play 10 matches.", 10},
      {"At home here", "Play 100 matches.", 100}}},
    {"Matches",
     "won",
     "win",
     1,
     [](const Account& account) { return std::int64_t(account.gamesWon); },
     {{"First victory", "Win a match.", 1}, {"Winner", "Win 10 matches.", 10}, {"Champion", "Win 50 matches.", 50}}},
    {"Progress",
     "level",
     "capture",
     2,
     [](const Account& account) { return account.Level(); },
     {{"On the way", "Reach level 2.", 2}, {"Far along", "Reach level 5.", 5}, {"Master", "Reach level 10.", 10}}},
};

}  // namespace

void AddAchievements(GameServer& game) {
    game.Add("lobby.achievedAchievements",
             [&game](Account& account, const GameServerObject& params) -> std::optional<GameServerObject> {
                 const auto* const id = params.Find<std::int64_t>("id");
                 const Account* const asked = id ? game.People().Find(*id) : &account;
                 GameServerArray all;
                 std::int32_t order = 0;
                 for (const Ladder& ladder : Ladders) {
                     ++order;
                     for (const Goal& goal : ladder.goals)
                         all.Add(GameServerObject{
                             {"id", ladder.name + std::to_string(goal.needed)},
                             {"title", goal.title},
                             {"description", goal.description},
                             {"image", std::string("graphicsResources/mobile/crossvane/missions/missions_archetype/") +
                                           ladder.picture},
                             {"points", std::int32_t(10)},
                             {"category", ladder.category},
                             {"c_ord", ladder.categoryOrder},
                             {"subcategory", ladder.name},
                             {"ord", order},
                             {"achieved", asked && ladder.reached(*asked) >= goal.needed}});
                 }
                 return GameServerObject{{"achievements", all}};
             });
}

}  // namespace sandbox
