#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <ostream>

#include <sys/wait.h>
#include <unistd.h>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "sandbox/goods/goods.h"
#include "sandbox/minigames/minigames.h"
#include "sandbox/rewards/chests.h"
#include "tests/rewards/rewards_game.h"

namespace {

using namespace KestrowLib;
namespace fs = std::filesystem;

/// A device, and servers that keep what they know in files. Each run of the game has a process of its own.
class Device {
public:
    /// The process is killed as soon as `play` returns, whatever it was about to write. False when `play` says that
    /// something went wrong.
    bool RunAndKill(const std::function<bool(RewardsGame&)>& play) {
        const pid_t process = fork();
        if (process == 0) RunOnce(play);
        int end = 0;
        if (process < 0 || waitpid(process, &end, 0) != process) return false;
        KeepData();
        return WIFSIGNALED(end) && WTERMSIG(end) == SIGKILL;
    }

private:
    [[noreturn]] void RunOnce(const std::function<bool(RewardsGame&)>& play) noexcept {
        setenv("TMPDIR", folder_.Path().c_str(), 1);
        RewardsGame game(true, {.playersFile = folder_ / "players.json"});
        if (fs::exists(Data())) fs::copy(Data(), game.app.folder / "data", fs::copy_options::recursive);
        game.Start();
        if (game.ComesToLobby() && play(game)) std::raise(SIGKILL);
        std::_Exit(1);
    }
    std::string Data() const { return folder_ / "device"; }
    void KeepData() {
        fs::remove_all(Data());
        std::vector<fs::path> left;
        for (const auto& entry : fs::directory_iterator(folder_.Path()))
            if (entry.path().filename().string().starts_with("game-test-")) left.push_back(entry.path());
        for (const fs::path& run : left) {
            fs::rename(run / "data", Data());
            fs::remove_all(run);
        }
    }
    test_support::TemporaryFolder folder_;
};

/// Something that the player gets by a touch.
struct Reward {
    const char* name;
    std::int64_t coins;                       ///< that one of it brings
    std::function<void(RewardsGame&)> give;   ///< one more
    std::function<bool(RewardsGame&)> touch;  ///< so that one is on its way to the player, or several
    std::function<int(RewardsGame&)> left;    ///< how many the player hasn't got yet, as the server knows

    friend std::ostream& operator<<(std::ostream& stream, const Reward& reward) { return stream << reward.name; }
};

const Reward Rewards[] = {
    {.name = "Presents",
     .coins = 500,
     .give = [](RewardsGame& game) { game.backend.Gifts().Give(game.Record()); },
     .touch = [](RewardsGame& game) { return game.Press("Collect", 20); },
     .left = [](RewardsGame& game) { return game.server.Options().waitingGifts(game.Account()); }},
    {.name = "Chests",
     .coins = 150,
     .give = [](RewardsGame& game) { game.backend.Goods().Grant(game.Record(), {sandbox::ChestItem}); },
     .touch =
         [](RewardsGame& game) {
             game.Until([] { return Doors::Current().Badge("chests") > 0; });
             if (!IPopups::Current().IsOpen("PopupPromo")) Doors::Current().Open("chests");
             return game.Press("ButtonOpen", 20);
         },
     .left = [](RewardsGame& game) { return int(game.backend.Goods().Count(game.Record(), sandbox::ChestItem)); }},
    {.name = "SpinsOfTheWheel",
     .coins = 1'000,
     .give = [](RewardsGame& game) { game.backend.Goods().Grant(game.Record(), {62}); },
     .touch =
         [](RewardsGame& game) {
             IPopups::Current().Close("PopupDailyBonusRoulette");  // of the last spin
             game.Wait(1);
             game.backend.Minigames().nextResults = {0};
             ExtraBonus::TryOpenNoCurrencyRoulette(ExtraBonus::RewardTicket);
             const auto turns = [&] {  // it takes a touch only once it is ready
                 game.Tap("SpinButton");
                 const auto wheels = game.app->Scenes().FindAll<PopupDailyBonusRoulette>();
                 return !wheels.empty() && wheels.front()->Minigame().IsPlaying();
             };
             return game.Until(turns, 20);
         },
     .left = [](RewardsGame& game) { return int(game.backend.Goods().Count(game.Record(), 62)); }},
};

class KilledRewardsTest : public testing::TestWithParam<Reward> {};

TEST_P(KilledRewardsTest, AreGivenOnceWheneverTheGameIsKilled) {
    const Reward& reward = GetParam();
    Device device;
    const auto expectAll = [&](RewardsGame& game, int given) {
        const std::int64_t coins = sandbox::Account().coins + reward.coins * (given - reward.left(game));
        EXPECT_EQ(game.Account().coins, coins) << given << " given, " << reward.left(game) << " left";
        return game.Account().coins == coins;
    };
    int given = 0;
    for (const int frames : {0, 1, 2, 3, 5, 8}) {
        ++given;
        EXPECT_TRUE(device.RunAndKill([&](RewardsGame& game) {
            reward.give(game);
            if (!reward.touch(game)) return false;
            game.Wait(0.02 * frames);
            return expectAll(game, given);
        })) << frames;
    }
    EXPECT_TRUE(device.RunAndKill([&](RewardsGame& game) {
        for (int i = 0; i < given && reward.left(game) > 0; ++i) {
            if (!reward.touch(game)) return false;
            game.Wait(3);
        }
        EXPECT_EQ(reward.left(game), 0) << "the player doesn't get at the last ones any more";
        return reward.left(game) == 0 && expectAll(game, given);
    }));
}
INSTANTIATE_TEST_SUITE_P(, KilledRewardsTest, testing::ValuesIn(Rewards),
                         [](const auto& reward) { return std::string(reward.param.name); });

/// What a campaign has promised comes once, whatever happens in between.
TEST(KilledPromisesTest, AreKeptInTheNextRun) {
    constexpr std::int64_t Coins = 500;
    Device device;
    int promised = 0;
    for (const int frames : {0, 1, 2, 4}) {
        const std::string present = "present" + std::to_string(++promised);
        EXPECT_TRUE(device.RunAndKill([&](RewardsGame& game) {
            if (frames == 0) game.backend.Faults().Set("*/promo/*", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
            PromisedPresents::Current().Give(present);
            game.Wait(0.02 * frames);
            return true;
        })) << frames;
    }
    EXPECT_TRUE(device.RunAndKill([&](RewardsGame& game) {
        const std::int64_t all = sandbox::Account().coins + promised * Coins;
        game.Until([&] { return game.Account().coins == all; }, 60);
        game.Wait(20);
        EXPECT_EQ(game.Account().coins, all);
        return game.Account().coins == all;
    }));
}

}  // namespace
