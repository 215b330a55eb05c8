#include "tests/lost_answers/holdings.h"

#include "engine/data/value.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/community/friends.h"

namespace lost_answers {
namespace {

using engine::Table;
using engine::Value;

void AddGoods(const sandbox::PlayerRecord& player, Holdings& held) {
    for (const Value& entry : sandbox::ListIn(player.more, "goods")) {
        const Table& thing = sandbox::TableOf(entry);
        const std::string item = std::to_string(thing["item"].ToInt64());
        held["item " + item] += std::max<std::int64_t>(1, thing["uses"].ToInt64());
        if (thing["beingUsed"] == Value(true)) ++held["wears " + item];
    }
}

void AddSeason(const sandbox::PlayerRecord& player, Holdings& held) {
    const Table way = sandbox::TableOf(player.more["battle_pass"]);
    held["season"] = way["milestone"].ToInt64();
    for (const char* const side : {"free", "premium"})
        held["season " + std::string(side)] = std::int64_t(sandbox::ListIn(way, side).size());
}

void AddPets(const sandbox::PlayerRecord& player, Holdings& held) {
    const Table pets = sandbox::TableOf(player.more["pets"]), levels = sandbox::TableOf(pets["levels"]);
    for (const auto& [pet, level] : levels) held["level of " + pet] = level.ToInt64();
    if (const auto* const active = pets["active"].If<std::string>()) held["takes along " + *active] = 1;
}

void AddMissions(const sandbox::PlayerRecord& player, Holdings& held) {
    const Table missions = sandbox::TableOf(sandbox::TableOf(player.more["missions"])["DAILY"]);
    held["missions changed"] = missions["canceled"].ToInt64();
    for (const Value& mission : sandbox::ListIn(missions, "list"))
        ++held["missions " + sandbox::TextIn(sandbox::TableOf(mission), "status")];
}

}  // namespace

Holdings HoldingsOf(test_support::StartedGame& game, std::int64_t id) {
    const sandbox::PlayerRecord& player = *game.backend.Players().FindByAccount(id);
    const sandbox::Account& account = *game.server.People().Find(id);
    Holdings held{{"coins", account.coins + account.stake},  // it comes back without a match
                  {"stake", account.stake},
                  {"credits", account.credits},
                  {"pet experience", account.petExperience},
                  {"stars", account.stars},
                  {"experience", account.experience},
                  {"names", account.PossibleNameChanges()},
                  {"options", std::int64_t(account.options.size())},
                  {"cup fee", account.cupFee},
                  {"friends", std::int64_t(game.backend.Friends().Ties().FriendsOf(id).size())},
                  {"is called " + account.nickname, 1},
                  {"presents waiting", game.server.Options().waitingGifts(account)}};
    AddGoods(player, held);
    AddSeason(player, held);
    AddPets(player, held);
    AddMissions(player, held);
    const Table gifts = sandbox::TableOf(player.more["dailyGifts"]);
    held["gifts sent"] = std::int64_t(sandbox::ListIn(gifts, "sentToUsers").size());
    return held;
}

Holdings Difference(const Holdings& before, const Holdings& after) {
    Holdings changes = after;
    for (const auto& [name, amount] : before) changes[name] -= amount;
    std::erase_if(changes, [](const auto& change) { return change.second == 0; });
    return changes;
}

std::string TextOf(const Holdings& difference) {
    std::string text;
    for (const auto& [name, change] : difference)
        text += (text.empty() ? "" : ", ") + name + (change > 0 ? " +" : " ") + std::to_string(change);
    return text.empty() ? "nothing" : text;
}

}  // namespace lost_answers
