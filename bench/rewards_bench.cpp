// What a frame costs while the wheel of fortune turns and while a chest opens, without drawing it.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/chests.h"
#include "tests/support/allocations.h"
#include "tests/support/started_game.h"

namespace {

using Clock = std::chrono::steady_clock;

class TimedGame : public test_support::StartedGame {
public:
    // Waits until the lobby is there and connected. The second wait has a condition that never
    // comes true, so it simply lets the game run for its full limit and settle.
    TimedGame() {
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        Until([] { return false; }, 2);
    }
    // The backend has to hold a record for the account that is playing, so this is for use after
    // the constructor's wait for the connection.
    sandbox::PlayerRecord& Player() {
        return *backend.Players().FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    }
    /// As long as it lasts, with the servers' answers in between.
    void Measure(benchmark::State& state, const std::function<bool()>& isOn) {
        // One call is one iteration, and what it reports as its time is the mean of a frame, not
        // the length of the whole animation: 100 frames that take 0.2 seconds together give 2,000
        // µs. The counters are overwritten by each iteration, so those of the last one remain.
        std::vector<double> frames;
        std::uint64_t allocations = 0;
        // At most 3,600 frames, a minute of game time, in case the condition never turns false.
        while (isOn() && frames.size() < 60 * 60) {
            ServeAll();
            const std::uint64_t before = test_support::AllocationCount();
            const auto start = Clock::now();
            app.Step(1, 1.0 / 60);
            frames.push_back(std::chrono::duration<double>(Clock::now() - start).count());
            const std::uint64_t asked = test_support::AllocationCount() - before;
            // With EACH set in the environment, every frame prints its number from 1 on, its
            // allocations and its microseconds. This comes after both readings, so the printing
            // isn't measured.
            if (getenv("EACH")) fprintf(stderr, "@%zu %lu %.0f\n", frames.size(), asked, frames.back() * 1e6);
            allocations += asked;
        }
        // Without a frame there is neither a mean nor a slowest one, and the division below would
        // be by zero.
        if (frames.empty()) return state.SkipWithError("It didn't begin");
        double sum = 0;
        for (const double frame : frames) sum += frame;
        state.SetIterationTime(sum / double(frames.size()));
        state.counters["frames"] = double(frames.size());
        state.counters["slowest µs"] = *std::max_element(frames.begin(), frames.end()) * 1e6;
        state.counters["allocations"] = double(allocations) / double(frames.size());
    }
};

void TurningWheel(benchmark::State& state) {
    for (auto _ : state) {
        TimedGame game;
        KestrowLib::ExtraBonus::Current().Open();
        // Looks the popup up anew on each call, because it may not be open yet. Until then the
        // result is null, which the wait below checks before it asks whether the wheel is playing.
        const auto wheel = [&]() -> KestrowLib::Minigames::ExtraBonusMinigame* {
            const auto popups = game.app->Scenes().FindAll<KestrowLib::PopupDailyBonusRoulette>();
            return popups.empty() ? nullptr : &popups.front()->Minigame();
        };
        // The tap is tried again on each check until it succeeds and the wheel is playing, so the
        // measurement starts with a wheel in motion.
        game.Until([&] { return game.Tap("SpinButton") && wheel() && wheel()->IsPlaying(); }, 20);
        auto& body = *game.app->Scenes().FindFirst<KestrowLib::DailyBonusRoulette>(true);
        game.Measure(state, [&] { return body.IsPlaying(); });
    }
}
BENCHMARK(TurningWheel)->UseManualTime()->Iterations(3)->Unit(benchmark::kMicrosecond);

void OpeningChest(benchmark::State& state) {
    for (auto _ : state) {
        TimedGame game;
        // The chest is granted on the backend's side, so the popup comes up in the game by the
        // usual way, and the next line waits for it.
        game.backend.Goods().Grant(game.Player(), {sandbox::ChestItem});
        game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupPromo"); });
        game.Until([] { return false; }, 1);
        game.Tap("ButtonOpen");
        // The end is set on the game's clock, not on the Clock that times the frames.
        const double end = game.app->Clock().PreciseTime() + 3;  // until the first thing has come out
        game.Measure(state, [&] { return game.app->Clock().PreciseTime() < end; });
    }
}
BENCHMARK(OpeningChest)->UseManualTime()->Iterations(3)->Unit(benchmark::kMicrosecond);

}  // namespace
