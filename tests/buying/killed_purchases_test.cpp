#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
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

using Payers = std::map<std::string, std::int64_t>;

/// The game starts some more times, and nobody kills it.
void FinishInPeace(StoreWorld& world, const std::vector<sandbox::Account*>& players, std::size_t purchases) {
    for (int run = 0; run < 4; ++run) {
        StoreRun quiet(world, players[std::size_t(run) % players.size()]->id);
        ASSERT_TRUE(quiet.StartsStore());
        quiet.Step(60 + int(purchases));
        quiet.Kill();
    }
    EXPECT_TRUE(PaidPurchases(world.device).empty()) << "the store still waits for somebody to confirm them";
}

void ExpectEachCreditedOnce(StoreWorld& world, const std::vector<sandbox::Account*>& players, const Payers& paid) {
    const engine::Table credited = world.backend.Store().Credited();
    for (const auto& [transaction, payer] : paid) EXPECT_EQ(credited[transaction].ToInt64(), payer) << transaction;
    for (const sandbox::Account* player : players) {
        const auto isTheirs = [&](const auto& entry) { return entry.second.ToInt64() == player->id; };
        const auto purchases = std::count_if(credited.begin(), credited.end(), isTheirs);
        EXPECT_EQ(player->coins, sandbox::Account().coins + purchases * StoreRun::CoinsAmount);
    }
}

TEST(KilledPurchasesTest, CreditWhatWasPaidOnceAndToWhoPaid) {
    constexpr int Kills = 200;
    StoreWorld world;
    const std::vector<sandbox::Account*> players{&world.Player("one"), &world.Player("another")};
    std::mt19937 random(7);
    Payers paid;
    for (int kill = 0; kill < Kills; ++kill) {
        StoreRun run(world, players[random() % players.size()]->id);
        ASSERT_TRUE(run.StartsStore());
        run.Buy();
        run.Step(int(random() % 8));
        run.Kill();
        paid.merge(PaidPurchases(world.device));
    }
    EXPECT_GT(paid.size(), Kills / 10) << "too few were cut off between the payment and the goods";
    FinishInPeace(world, players, paid.size());
    ExpectEachCreditedOnce(world, players, paid);
}

/// Tells where its files are, and buys one pack after the other.
[[noreturn]] void BuyForEver(StoreWorld& world, std::int64_t player, int pipe) {
    StoreRun run(world, player);
    run.serves = false;
    const std::string folder = run.app.folder.Path().string() + "\n";
    if (::write(pipe, folder.data(), folder.size()) != ssize_t(folder.size())) ::_exit(1);
    if (!run.Until([] { return StoreRun::Shop().IsReady(); }, 100'000)) ::_exit(1);
    for (std::size_t purchases = 1;; ++purchases) {
        run.Buy();
        if (!run.Until([&] { return run.results.size() >= purchases; }, 100'000)) ::_exit(1);
    }
}

/// Whatever the program is doing: while it writes, while the backend hasn't answered yet, or while nobody has heard the
/// answer.
TEST(KilledPurchasesTest, CreditOnceWhenTheProcessIsKilledAtItsWork) {
    constexpr int Kills = 40;
    StoreWorld world;
    const std::vector<sandbox::Account*> players{&world.Player("one")};
    std::mt19937 random(7);
    Payers paid;
    int calls = 0;
    world.backend.Options().log = [&](const std::string&) { ++calls; };
    for (int kill = 0; kill < Kills; ++kill) {
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        const pid_t child = ::fork();
        if (child == 0) BuyForEver(world, players[0]->id, pipe[1]);
        ::close(pipe[1]);
        std::string folder;
        for (char letter; ::read(pipe[0], &letter, 1) == 1 && letter != '\n';) folder += letter;
        ::close(pipe[0]);

        const int last = calls + 2 + int(random() % 6);
        bool isRunning = true;
        for (; isRunning && calls < last; isRunning = ::waitpid(child, nullptr, WNOHANG) == 0) world.backend.Update();
        ASSERT_TRUE(isRunning);
        for (volatile unsigned wait = random() % 4'000'000; wait > 0;) wait = wait - 1;
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        std::filesystem::remove_all(world.device);
        std::filesystem::copy(folder + "/data", world.device, std::filesystem::copy_options::recursive);
        std::filesystem::remove_all(folder);
        paid.merge(PaidPurchases(world.device));
    }
    EXPECT_GT(paid.size(), 3u) << "too few were cut off between the payment and the goods";
    FinishInPeace(world, players, paid.size());
    ExpectEachCreditedOnce(world, players, paid);
}

}  // namespace
