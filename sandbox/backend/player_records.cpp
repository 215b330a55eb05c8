#include "sandbox/backend/player_records.h"

#include <algorithm>
#include <random>
#include <stdexcept>

#include "engine/data/json.h"
#include "engine/files/files.h"
#include "sandbox/backend/json_reading.h"

namespace sandbox {

using engine::Value;

namespace {

std::string MakeSecret() {
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device random;
    std::string secret;
    for (int i = 0; i < 32; ++i) secret += Digits[random() % 16];
    return secret;
}

engine::Table ToTable(const Account& account) {
    return {{"id", account.id},
            {"user", account.user},
            {"password", account.password},
            {"nickname", account.nickname},
            {"coins", account.coins},
            {"credits", account.credits},
            {"experience", account.experience},
            {"gamesPlayed", account.gamesPlayed},
            {"gamesWon", account.gamesWon},
            {"trophies", account.trophies},
            {"petExperience", account.petExperience},
            {"energy", account.energy},
            {"energyTime", account.energyTime},
            {"stars", account.stars},
            {"infiniteEnergyUntil", account.infiniteEnergyUntil},
            {"cupFee", account.cupFee},
            {"stake", account.stake},
            {"celebratedLevel", account.celebratedLevel},
            {"nameChanges", account.nameChanges},
            {"lastPayment", account.lastPayment},
            {"options", engine::ValueList(account.options.begin(), account.options.end())}};
}

Account ToAccount(const engine::Table& table) {
    Account account;
    account.id = table["id"].ToInt64();
    account.user = TextIn(table, "user");
    account.password = TextIn(table, "password");
    account.nickname = TextIn(table, "nickname");
    account.coins = table["coins"].ToInt64();
    account.credits = std::int32_t(table["credits"].ToInt64());
    account.experience = table["experience"].ToInt64();
    account.gamesPlayed = std::int32_t(table["gamesPlayed"].ToInt64());
    account.gamesWon = std::int32_t(table["gamesWon"].ToInt64());
    if (table.Contains("trophies")) account.trophies = std::int32_t(table["trophies"].ToInt64());
    if (table.Contains("petExperience")) account.petExperience = table["petExperience"].ToInt64();
    account.energy = table["energy"].ToInt64();
    account.energyTime = table["energyTime"].ToInt64();
    account.stars = table["stars"].ToInt64();
    account.infiniteEnergyUntil = table["infiniteEnergyUntil"].ToInt64();
    account.cupFee = table["cupFee"].ToInt64();
    account.stake = table["stake"].ToInt64();
    account.celebratedLevel = table.Contains("celebratedLevel") ? table["celebratedLevel"].ToInt64() : account.Level();
    account.nameChanges = std::int32_t(table["nameChanges"].ToInt64());
    account.lastPayment = table["lastPayment"].ToInt64();
    if (const auto* const options = table["options"].If<engine::ValueList>())
        for (const Value& option : *options) account.options.insert(std::int32_t(option.ToInt64()));
    return account;
}

}  // namespace

PlayerRecords::PlayerRecords(Accounts& accounts, std::string file) : accounts_(accounts), file_(std::move(file)) {
    if (!file_.empty()) Load();
}

PlayerRecord& PlayerRecords::Find(const std::string& secret) {
    PlayerRecord& player = players_[secret];
    if (player.account == 0) {
        Account& account = accounts_.Add("guest-" + MakeSecret().substr(0, 8), MakeSecret());
        account.nickname = account.FirstName();
        player = {.account = account.id, .secret = secret, .token = MakeSecret()};
        Save();
    }
    return player;
}

void PlayerRecords::Rename(const std::string& secret, const std::string& to, bool keepsFormerToken) {
    auto player = players_.extract(secret);
    player.key() = player.mapped().secret = to;
    player.mapped().formerToken = keepsFormerToken ? player.mapped().token : std::string();
    player.mapped().token = MakeSecret();
    players_.insert(std::move(player));
    Save();
}

PlayerRecord* PlayerRecords::FindByToken(std::string_view token) {
    if (token.empty()) return nullptr;
    for (auto& [secret, player] : players_)
        if (player.token == token || player.formerToken == token) return &player;
    return nullptr;
}

PlayerRecord* PlayerRecords::FindByAccount(std::int64_t account) {
    for (auto& [secret, player] : players_)
        if (player.account == account) return &player;
    return nullptr;
}

std::int64_t PlayerRecords::DeviceId(const std::string& device) {
    if (!devices_.Contains(device)) {
        devices_.Set(device, std::int64_t(devices_.Size()) + 1);
        Save();
    }
    return devices_[device].ToInt64();
}

void PlayerRecords::Load() {
    const auto text = engine::ReadTextFile(file_, &problem);
    if (!text && !problem) return;
    const auto json = text ? engine::ParseJson(*text) : std::nullopt;
    const auto* state = json ? json->If<engine::Table>() : nullptr;
    if (!state) throw std::runtime_error("The players can't be read: " + problem.value_or(file_));
    devices_ = TableOf((*state)["devices"]);
    more = TableOf((*state)["more"]);
    for (const auto& [secret, value] : TableOf((*state)["players"])) {
        const engine::Table& player = TableOf(value);
        players_[secret] = {.account = accounts_.Add(ToAccount(TableOf(player["account"]))).id,
                            .secret = secret,
                            .token = TextIn(player, "token"),
                            .formerToken = TextIn(player, "formerToken"),
                            .settings = TableOf(player["settings"]),
                            .actions = TableOf(player["actions"]),
                            .more = TableOf(player["more"])};
    }
}

void PlayerRecords::SaveAccounts() {
    const auto isSaved = [this](const auto& entry) {
        const auto known = saved_.find(entry.second.account);
        return known != saved_.end() && known->second == AccountOf(entry.second);
    };
    if (!file_.empty() && (isChanged_ || !std::ranges::all_of(players_, isSaved))) Save();
}

void PlayerRecords::Save() {
    if (file_.empty()) return;
    engine::Table players;
    for (const auto& [secret, player] : players_) saved_[player.account] = AccountOf(player);
    for (const auto& [secret, player] : players_)
        players.Set(secret, engine::Table{{"account", ToTable(AccountOf(player))},
                                          {"token", player.token},
                                          {"formerToken", player.formerToken},
                                          {"settings", player.settings},
                                          {"actions", player.actions},
                                          {"more", player.more}});
    const auto text =
        engine::WriteJson(engine::Table{{"players", players}, {"devices", devices_}, {"more", more}}, true);
    problem = engine::ReplaceFile(file_, text.value());
    isChanged_ = problem.has_value();
}

}  // namespace sandbox
