#include "sandbox/pets/pets.h"

#include <algorithm>

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using httplib::Request;

namespace {

constexpr const char* FirstPet = "hedgehog";
constexpr std::int64_t kHour = 3'600'000;

/// What is kept of the player's pets: their levels, and which one comes along.
engine::Table& KeptOf(PlayerRecord& player) {
    Value& kept = player.more["pets"];
    if (!kept.IsTable()) kept = engine::Table{{"active", FirstPet}, {"levels", engine::Table()}};
    return *kept.If<engine::Table>();
}

}  // namespace

Pets::Pets(BackendServices& services, GameServer& game, PlayerRecords& players, std::string catalogueFile)
    : game_(game), players_(players), file_(std::move(catalogueFile)) {
    AddTo(services);
    game.Options().matchStarted = [this](Account& account) { OnMatchStarted(account); };
    game.Options().raisedReward = [this](const Account& account, const std::string& currency, std::int64_t reward) {
        return Raise(account, currency, reward);
    };
}

// Whose they are

bool Pets::Owns(const Account& account, const Object& pet) {
    return !pet.IsEmpty() && account.Level() >= NumberIn(pet, "level");
}
std::int64_t Pets::LevelOf(PlayerRecord& player, const std::string& uid) {
    return std::max<std::int64_t>(1, NumberIn(TableOf(KeptOf(player)["levels"]), uid));
}
std::string Pets::ActiveOf(PlayerRecord& player) { return TextIn(KeptOf(player), "active"); }

std::string Pets::PetOfLevel(std::int64_t level) const {
    const PetCatalogue catalogue = Catalogue();
    for (const Value& pet : catalogue.Pets())
        if (level > 1 && NumberIn(TableOf(pet), "level") == level) return TextIn(TableOf(pet), "uid");
    return {};
}

Pets::Object Pets::Describe(const PetCatalogue& catalogue, PlayerRecord& player, const Object& pet) {
    const std::string uid = TextIn(pet, "uid");
    const std::int64_t level = LevelOf(player, uid);
    return {{"idUser", player.account},
            {"pet", catalogue.Describe(pet, level)},
            {"level", catalogue.DescribeLevel(level)},
            {"active", uid == ActiveOf(player)}};
}

/// Bots and residents always have the same one.
Pets::Object Pets::DescribeActive(const PetCatalogue& catalogue, std::int64_t account) {
    if (PlayerRecord* const player = players_.FindByAccount(account))
        return Describe(catalogue, *player, catalogue.Find(ActiveOf(*player)));
    constexpr std::size_t Levels = 5;
    const std::size_t kinds = catalogue.Pets().size(), number = std::size_t(account);  // whatever a client asks for
    if (kinds == 0) return {};
    const auto level = std::int64_t(1 + number / kinds % Levels);
    return {{"idUser", account},
            {"pet", catalogue.Describe(TableOf(catalogue.Pets()[number % kinds]), level)},
            {"level", catalogue.DescribeLevel(level)},
            {"active", true}};
}

bool Pets::LevelUp(const PetCatalogue& catalogue, PlayerRecord& player, const Object& pet) {
    const std::string uid = TextIn(pet, "uid");
    const std::int64_t level = LevelOf(player, uid);
    const PetCatalogue::Price price = catalogue.PriceAfter(level);
    Account& account = players_.AccountOf(player);
    if (account.coins < price.coins || account.petExperience < price.experience) return false;
    account.coins -= price.coins;
    account.petExperience -= price.experience;
    Value& levels = KeptOf(player)["levels"];
    levels.If<Object>()->Set(uid, level + 1);
    players_.Save();
    return true;
}

// What clients ask over HTTP

void Pets::AddTo(BackendServices& services) {
    services.AddForPlayer("GET", "/mc-pets/pets/inventory", [this](PlayerRecord& player, const Request& request) {
        const PetCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        const Account& account = players_.AccountOf(player);
        ValueList pets;
        for (const Value& pet : catalogue.Pets())
            pets.push_back(Object{{"userSummary", Describe(catalogue, player, TableOf(pet))},
                                  {"available", Owns(account, TableOf(pet))}});
        return BackendReply{.body = pets};
    });
    services.AddForPlayer("GET", "/mc-pets/pets/users", [this](auto&, const Request& request) {
        const PetCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        ValueList pets;
        for (std::size_t i = 0; i < request.get_param_value_count("idUsers"); ++i)
            pets.push_back(DescribeActive(catalogue, std::atoll(request.get_param_value("idUsers", i).c_str())));
        return BackendReply{.body = pets};
    });
    services.AddForPlayer("GET", "/mc-pets/energy/status", [this](PlayerRecord& player, const auto&) {
        return BackendReply{.body = DescribeEnergy(players_.AccountOf(player))};
    });

    /// For one of the player's own pets.
    const auto add = [&](const char* path, auto service) {
        services.AddForPlayer("POST", path, [this, service](PlayerRecord& player, const Request& request) {
            const PetCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
            const Object& pet = catalogue.Find(request.matches[1]);
            if (!Owns(players_.AccountOf(player), pet)) return BackendReply{.status = 404};
            return service(catalogue, player, pet);
        });
    };
    add("/mc-pets/energy/pets/([^/]+)/use", [this](const auto&, PlayerRecord& player, const Object& pet) {
        Account& account = players_.AccountOf(player);
        const bool isSpent = Spend(account, NumberIn(pet, "energy"));
        return isSpent ? BackendReply{.body = DescribeEnergy(account)} : BackendReply{.status = 402};
    });
    add("/mc-pets/pets/([^/]+)/active", [this](const auto& catalogue, PlayerRecord& player, const Object& pet) {
        KeptOf(player).Set("active", TextIn(pet, "uid"));
        players_.Save();
        return BackendReply{.body = catalogue.Describe(pet, LevelOf(player, TextIn(pet, "uid")))};
    });
    add("/mc-pets/pets/([^/]+)/level-up", [this](const auto& catalogue, PlayerRecord& player, const Object& pet) {
        if (LevelOf(player, TextIn(pet, "uid")) >= NumberIn(pet, "maxLevel")) return BackendReply{.status = 409};
        const bool isPaid = LevelUp(catalogue, player, pet);
        return isPaid ? BackendReply{.body = Describe(catalogue, player, pet)} : BackendReply{.status = 402};
    });

    services.AddForPlayer("GET", "/web/user/genericCurrency/\\d+", [this](PlayerRecord& player, const auto&) {
        Account& account = players_.AccountOf(player);
        Refill(account);
        const auto balance = [this](std::int64_t amount) {
            return Object{{"amount", amount}, {"lastUpdate", game_.Options().UnixTime()}, {"amountInt", amount}};
        };
        return BackendReply{.body = Object{{"GENERIC_1", balance(account.energy)},
                                           {"GENERIC_2", balance(account.petExperience)},
                                           {"GENERIC_3", balance(account.stars)}}};
    });
}

// Energy

std::int64_t Pets::MaxEnergy(const Account& account) const {
    const PetCatalogue catalogue = Catalogue();
    return NumberIn(catalogue.Energy(), "max") + (account.Level() - 1) * NumberIn(catalogue.Energy(), "maxPerLevel");
}

void Pets::Refill(Account& account) const {
    const std::int64_t now = game_.Options().UnixTime(), max = MaxEnergy(account);
    const std::int64_t period = std::max<std::int64_t>(1, NumberIn(Catalogue().Energy(), "rechargeTime"));
    if (account.infiniteEnergyUntil > now || account.energyTime == 0) account.energy = max;
    const std::int64_t refills = account.energy < max ? (now - account.energyTime) / period : 0;
    account.energy = std::max(account.energy, std::min(max, account.energy + refills));
    account.energyTime = account.energy < max ? account.energyTime + refills * period : now;
}

bool Pets::Spend(Account& account, std::int64_t energy) const {
    Refill(account);
    if (account.infiniteEnergyUntil > game_.Options().UnixTime()) return true;
    if (account.energy < energy) return false;
    account.energy -= energy;
    return true;
}

Pets::Object Pets::DescribeEnergy(Account& account) const {
    Refill(account);
    return {{"petUserEnergy", Object{{"idUser", account.id},
                                     {"maxEnergy", MaxEnergy(account)},
                                     {"infiniteEnergy", account.infiniteEnergyUntil > game_.Options().UnixTime()},
                                     {"rechargeTime", NumberIn(Catalogue().Energy(), "rechargeTime")},
                                     {"infiniteUntil", account.infiniteEnergyUntil},
                                     {"lastRecharge", account.energyTime}}},
            {"currentEnergy", account.energy}};
}

bool Pets::Give(Account& account, std::string_view benefit, std::int64_t amount) {
    Refill(account);
    if (benefit == "lobby.generic.generic_2") {
        account.petExperience += amount;
    } else if (benefit == "lobby.generic.generic_1") {
        account.energy += amount;
    } else if (benefit == "mc-pets.energy.refill" || benefit == "mc-pets.energy.max.refill") {
        account.energy = std::max(account.energy, MaxEnergy(account));
    } else if (benefit == "mc-pets.energy.infinite") {
        account.infiniteEnergyUntil =
            std::max(account.infiniteEnergyUntil, game_.Options().UnixTime()) + amount * kHour;
    } else {
        return false;
    }
    return true;
}

// Matches

/// A pet that is too tired comes along, but doesn't help.
void Pets::OnMatchStarted(Account& account) {
    PlayerRecord* const player = players_.FindByAccount(account.id);
    if (!player) return;
    const PetCatalogue catalogue = Catalogue();
    const bool isFit = Spend(account, NumberIn(catalogue.Find(ActiveOf(*player)), "energy"));
    KeptOf(*player).Set("isTired", !isFit);
}

std::int64_t Pets::Raise(const Account& account, const std::string& currency, std::int64_t reward) {
    PlayerRecord* const player = players_.FindByAccount(account.id);
    if (!player || FlagIn(KeptOf(*player), "isTired")) return reward;
    const PetCatalogue catalogue = Catalogue();
    const std::string uid = ActiveOf(*player);
    return catalogue.Raise(catalogue.Find(uid), LevelOf(*player, uid), currency, reward);
}

}  // namespace sandbox
