#include "sandbox/progress/achievements.h"

#include <functional>

#include "sandbox/backend/json_reading.h"
#include "sandbox/backend/player_records.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Value;
using Object = engine::Table;

constexpr char Played[] = "played", Won[] = "won", Level[] = "level";

std::int64_t CountOf(const Account& account, const std::string& what) {
    return what == Played ? account.gamesPlayed : what == Won ? account.gamesWon : account.Level();
}

/// In the words of one language, and in the order of the file.
class Goals {
public:
    using Visitor = std::function<void(const std::string& counts, std::int64_t needed, GameServerObject achievement)>;

    Goals(const std::string& file, std::string language) : all_(ReadJsonTable(file)), language_(std::move(language)) {}

    void ForEach(const Visitor& visit) const {
        std::int32_t categories = 0, ladders = 0;
        for (const Value& category : ListIn(all_, "categories")) {
            ++categories;
            for (const Value& ladder : ListIn(TableOf(category), "ladders")) {
                const std::string counts = TextIn(TableOf(ladder), "counts");
                const std::string picture = TextIn(TableOf(ladder), "picture");
                ++ladders;
                for (const Value& goal : ListIn(TableOf(ladder), "goals")) {
                    const std::int64_t needed = NumberIn(TableOf(goal), "needed");
                    visit(counts, needed,
                          GameServerObject{{"id", counts + std::to_string(needed)},
                                           {"title", Translate(TableOf(goal)["title"])},
                                           {"description", Translate(TableOf(goal)["description"])},
                                           {"image", Pictures + picture},
                                           {"points", std::int32_t(10)},
                                           {"category", Translate(TableOf(category)["name"])},
                                           {"c_ord", categories},
                                           {"subcategory", counts},
                                           {"ord", ladders}});
                }
            }
        }
    }

private:
    static constexpr const char* Pictures = "graphicsResources/mobile/crossvane/missions/missions_archetype/";

    std::string Translate(const Value& texts) const { return InLanguage(TableOf(texts), language_); }

    Object all_;
    std::string language_;
};

}  // namespace

void AddAchievements(GameServer& game, PlayerRecords& players, std::string file) {
    const auto goalsFor = [&players, file](const Account& account) {
        const PlayerRecord* const player = players.FindByAccount(account.id);
        return Goals(file, player ? TextIn(player->more, "language") : "en");
    };
    game.Add("lobby.achievedAchievements",
             [&game, goalsFor](Account& account, const GameServerObject& params) -> std::optional<GameServerObject> {
                 const auto* const id = params.Find<std::int64_t>("id");
                 const Account* const asked = id ? game.People().Find(*id) : &account;
                 GameServerArray all;
                 goalsFor(account).ForEach([&](const auto& counts, std::int64_t needed, GameServerObject achievement) {
                     achievement.Put("achieved", asked && CountOf(*asked, counts) >= needed);
                     all.Add(achievement);
                 });
                 GameServerObject answer{{"achievements", all}};
                 if (id) answer.Put("id", *id);
                 return answer;
             });

    // What counts goes up by one at a time.
    const auto tellReached = [&game, goalsFor](const Account& account, const std::string& what, std::int64_t count) {
        goalsFor(account).ForEach([&](const auto& counts, std::int64_t needed, const GameServerObject& achievement) {
            if (counts == what && needed == count) game.Tell(account, "lobby.achievement", achievement);
        });
    };
    game.Options().matchEnded.push_back([tellReached](const Account& account, bool hasWon) {
        tellReached(account, Played, account.gamesPlayed);
        if (hasWon) tellReached(account, Won, account.gamesWon);
    });
    game.Options().levelReached = [tellReached, celebrate = game.Options().levelReached](Account& account) {
        if (celebrate) celebrate(account);
        tellReached(account, Level, account.celebratedLevel);
    };
}

}  // namespace sandbox
