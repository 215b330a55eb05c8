#include "sandbox/game_server/account_records.h"

#include <cstdint>
#include <vector>

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;

namespace {

constexpr std::int16_t kLives = 500;  // in hundredths
constexpr std::int32_t kEnergy = 9, kPetExperience = 10, kStars = 11;

/// Of one of the game's own currencies.
GameServerObject Balance(std::int32_t currency, std::int64_t amount) {
    return {{"currencyType", currency}, {"finalAmount", amount}, {"category", "GAME"}};
}

}  // namespace

GameServerObject PublicVariables(std::int64_t accountId, const std::string& avatar, const GameServerArray& benefits) {
    const std::int64_t platform = 0;
    const std::uint8_t environment = 0;
    return {{"uc", GameServerArray::Of(platform, avatar, environment, accountId, "guest", "sandbox")},
            {"ben", benefits}};
}

GameServerObject Profile(const Account& account, const WeekOfPlayer& week, std::int32_t userId, const std::string& zone,
                         std::int64_t version) {
    const std::int64_t levelStart = (account.Level() - 1) * Account::kExperiencePerLevel;
    const std::int64_t percent = (account.experience - levelStart) * 100 / Account::kExperiencePerLevel;
    return {{"id", account.id},
            {"version", version},
            {"i", userId},
            {"z", zone},
            {"n", account.nickname},
            {"realName", account.nickname},
            {"co", account.country},
            {"dt", std::uint8_t(0)},
            {"p", std::vector<std::int64_t>{account.experience, account.Level(), percent, week.experience}},
            {"cr", account.credits},
            {"cl", account.coins},
            {"maxCoins", std::int64_t(0)},
            {"lpm", levelStart + Account::kExperiencePerLevel},
            {"minLevelPoints", levelStart},
            {"a", std::vector<std::int32_t>{0, 0}},
            {"g", std::vector<std::int32_t>{account.gamesPlayed, account.gamesWon}},
            {"wg", std::vector<std::int32_t>{week.gamesPlayed, week.gamesWon, week.trophies}},
            {"status", std::vector<std::int32_t>{0, 1, 0}},
            {"loyalty", std::vector<std::int32_t>{0, 1, 0}},
            {"lives", kLives},
            {"maxLives", kLives},
            {"trophies", week.trophies},
            {"trophiesLeague", std::int16_t(0)},
            {"elt", ""},
            {"currencyUpdates", GameServerArray()},
            {"currencyUpdatesDate", std::int64_t(0)}};
}

GameServerArray Balances(const Account& account) {
    return GameServerArray::Of(Balance(kEnergy, account.energy), Balance(kPetExperience, account.petExperience),
                               Balance(kStars, account.stars));
}

}  // namespace sandbox
