#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "client/features/buying/market/market_iap.h"
#include "client/features/goods/inventory/inventory_loader.h"
#include "client/features/goods/wallet/user_wallet_service.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "sandbox/backend/json_reading.h"
#include "tests/support/started_game.h"

namespace test_support {

/// What the game that runs believes that its player has, beside what the servers know: money, goods, pets, missions.
class Possessions {
public:
    explicit Possessions(StartedGame& game) : game_(game) {}

    /// A line for each thing in which they don't agree.
    std::vector<std::string> FindDisagreements() {
        found_ = FindMisjudgedPrices();
        const auto* const record = FindPlayer();
        if (!record) return found_;
        CompareGoods(ListOf(record->more["goods"]));
        CompareMissions(TableOf(record->more["missions"]));
        return found_;
    }
    /// The same for the balances, and for the pets' levels, on which prices hang: without asking anybody.
    std::vector<std::string> FindMisjudgedPrices() {
        const auto* const record = FindPlayer();
        if (!record) return {"the backend doesn't know who plays"};
        found_.clear();
        CompareMoney(*game_.server.People().Find(record->account));
        ComparePets(TableOf(record->more["pets"]));
        return found_;
    }

    /// What this player, or nobody that is known, has paid for, and the app store still waits to hear that it arrived.
    /// Receipts come at each start.
    std::vector<std::string> FindUndelivered() {
        const std::int64_t me = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        const std::string file = game_.app->Settings().data + "/app_store.json";
        const auto purchases = engine::ParseJson(engine::ReadTextFile(file).value_or("[]"));
        std::vector<std::string> found;
        for (const Value& purchase : ListOf(purchases ? *purchases : Value())) {
            const Table entry = TableOf(purchase);
            const std::int64_t payer = KestrowLib::MarketIAPPayload::Read(TextOf(entry["payload"]));
            if (!TextOf(entry["receipt"]).empty() && (payer == me || payer == 0))
                found.push_back("paid and never delivered: " + TextOf(entry["id"]));
        }
        return found;
    }

private:
    using Table = engine::Table;
    using Value = engine::Value;
    using ValueList = engine::ValueList;

    static Table TableOf(const Value& value) { return value.IsTable() ? *value.If<Table>() : Table(); }
    static ValueList ListOf(const Value& value) { return value.IsList() ? *value.If<ValueList>() : ValueList(); }
    static std::string TextOf(const Value& value) {
        return value.If<std::string>() ? *value.If<std::string>() : std::string();
    }

    const sandbox::PlayerRecord* FindPlayer() {
        return game_.backend.Players().FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    }
    void Compare(const std::string& what, std::int64_t believed, std::int64_t known) {
        if (believed != known) Add(what, std::to_string(believed), std::to_string(known));
    }
    void Compare(const std::string& what, const std::set<std::string>& believed, const std::set<std::string>& known) {
        const auto list = [](const std::set<std::string>& texts) {
            std::string all;
            for (const std::string& text : texts) all += " [" + text + "]";
            return all;
        };
        if (believed != known) Add(what, list(believed), list(known));
    }
    void Add(const std::string& what, const std::string& believed, const std::string& known) {
        found_.push_back(what + ": the game believes " + believed + ", the servers know " + known);
    }

    void CompareMoney(const sandbox::Account& account) {
        using KestrowLib::CurrencyType;
        const auto& wallet = StartedGame::Get<Kestrow::SDK::Services::Feature::Wallet::IUserWalletService>();
        Compare("coins", wallet.CurrencyAmount(CurrencyType::Coins), account.coins);
        Compare("credits", wallet.CurrencyAmount(CurrencyType::Credits), account.credits);
        Compare("pet experience", wallet.CurrencyAmount(CurrencyType::Generic2), account.petExperience);
        Compare("stars", wallet.CurrencyAmount(CurrencyType::Generic3), account.stars);
    }
    void ComparePets(const Table& known) {
        if (known.IsEmpty()) return;
        const Table levels = TableOf(known["levels"]);
        for (const auto& status : StartedGame::Get<TandrelRudivirod::Domain::Pets::IPetsRxDataBase>().Pets()) {
            const auto& pet = status->UserSummary;
            const std::string& uid = pet.Pet.Uid;
            Compare("level of the " + uid, pet.Level.Level.Value(), std::max<std::int64_t>(1, levels[uid].ToInt64()));
            Compare("the " + uid + " comes along", pet.Active.Value(), TextOf(known["active"]) == uid);
        }
    }
    void CompareGoods(const ValueList& known) {
        std::map<std::int64_t, int> owned, used;
        for (const Value& entry : known) {
            const std::int64_t item = TableOf(entry)["item"].ToInt64();
            ++owned[item];
            used[item] += TableOf(entry)["beingUsed"] == Value(true);
        }
        using Kestrow::SDK::Services::Feature::Items::Inventory::IInventoryLoader;
        const auto loaded = StartedGame::Get<IInventoryLoader>().Execute();
        game_.Until([&] { return loaded.IsDone(); });
        if (loaded.Status() != engine::TaskStatus::Succeeded) return found_.push_back("the inventory doesn't come");
        for (const auto& [sort, models] : *loaded.Result())
            for (const auto& model : models) {
                const std::string name = "item " + std::to_string(model->Id);
                Compare(name + " owned", !model->IsLocked, owned[model->Id] > 0);
                Compare(name + " in use", model->IsEquipped, used[model->Id] > 0);
                if (model->IsLocked && model->IdItemPart)
                    Compare("parts of " + name, model->OwnedParts, owned[*model->IdItemPart]);
            }
    }
    void CompareMissions(const Table& known) {
        using KestrowLib::Quests::DecisionPoint;
        using Type = KestrowLib::MissionsManager::DecisionPointType;
        for (const auto type : {Type::DEFAULT, Type::DAILY}) {
            const std::string family = DecisionPoint::NameOf(type);
            std::set<std::string> believed, ids;
            const auto& missions = KestrowLib::MissionsManager::Get().Missions();
            if (!missions.FindGroup(type)) continue;  // nobody has asked yet
            // Those of a new time are asked for when the next box comes.
            const auto left = KestrowLib::MissionsManager::Get().GetRemainingTimeForNextPeriodInSeconds(type);
            if (type == Type::DEFAULT && left == 0) continue;
            for (const auto& mission : missions.GetListUserMissions(type))
                if (mission) believed.insert(std::to_string(mission->Id) + " " + mission->StatusName);
            for (const Value& mission : ListOf(TableOf(known[family])["list"])) {
                const std::string status = TextOf(TableOf(mission)["status"]);
                if (status != "COLLECTED") ids.insert(std::to_string(TableOf(mission)["id"].ToInt64()) + " " + status);
            }
            Compare("missions " + family, believed, ids);
        }
    }

    StartedGame& game_;
    std::vector<std::string> found_;
};

}  // namespace test_support
