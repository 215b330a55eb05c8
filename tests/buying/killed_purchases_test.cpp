#include <random>

#include "client/features/buying/market/market_iap.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "tests/buying/store_run.h"

namespace {

using test_support::StoreRun;
using test_support::StoreWorld;

/// What the app store knows to be paid, and by whom, when the program is gone.
std::map<std::string, std::int64_t> PaidPurchases(const std::string& device) {
    std::map<std::string, std::int64_t> payers;
    const auto json = engine::ParseJson(engine::ReadTextFile(device + "/app_store.json").value_or("[]"));
    for (const engine::Value& value : *json->If<engine::ValueList>()) {
        const engine::Table& purchase = *value.If<engine::Table>();
        payers[*purchase["transaction"].If<std::string>()] =
            KestrowLib::MarketIAPPayload::Read(*purchase["payload"].If<std::string>());
    }
    return payers;
}

TEST(KilledPurchasesTest, CreditWhatWasPaidOnceAndToWhoPaid) {
    constexpr int Kills = 200;
    StoreWorld world;
    const std::vector<sandbox::Account*> players{&world.Player("one"), &world.Player("another")};
    std::mt19937 random(7);
    std::map<std::string, std::int64_t> paid;
    for (int kill = 0; kill < Kills; ++kill) {
        StoreRun run(world, players[random() % players.size()]->id);
        ASSERT_TRUE(run.StartsStore());
        run.Buy();
        run.Step(int(random() % 8));
        run.Kill();
        paid.merge(PaidPurchases(world.device));
    }
    EXPECT_GT(paid.size(), Kills / 10) << "too few were cut off between the payment and the goods";
    for (int quiet = 0; quiet < 4; ++quiet) {
        StoreRun run(world, players[quiet % 2]->id);
        ASSERT_TRUE(run.StartsStore());
        run.Step(60 + int(paid.size()));
        run.Kill();
    }
    EXPECT_TRUE(PaidPurchases(world.device).empty()) << "the store still waits for somebody to confirm them";

    const engine::Table credited = world.backend.Store().Credited();
    for (const auto& [transaction, payer] : paid) EXPECT_EQ(credited[transaction].ToInt64(), payer) << transaction;
    for (const sandbox::Account* player : players) {
        const auto isTheirs = [&](const auto& entry) { return entry.second.ToInt64() == player->id; };
        const auto purchases = std::count_if(credited.begin(), credited.end(), isTheirs);
        EXPECT_EQ(player->coins, sandbox::Account().coins + purchases * StoreRun::CoinsAmount);
    }
}

}  // namespace
