// How long the player waits from the first frame of the program to the first screen that they can use, with servers
// that answer at once. A frame counts as long as it takes, but not less than the screen shows it.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "client/shell/waiting/splash_screen.h"
#include "tests/support/started_game.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr double Frame = 1.0 / 60;

double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

enum Player { New, Known, PlayedHereBefore };

/// The login for a new guest, the lobby for a known one. A device on which they have played before remembers more than
/// their login.
void FirstScreen(benchmark::State& state) {
    const bool isKnown = state.range(0) != New;
    double work = 0;
    int frames = 0;
    for (auto _ : state) {
        test_support::StartedGame game(isKnown);
        if (state.range(0) == PlayedHereBefore) {
            game.Start();
            game.ComesToLobby();
            game.Run(1);
            game.Kill();
        }
        const auto begin = Clock::now();
        game.Start();
        double waited = Since(begin);
        work += waited;
        while (!game.IsIn(isKnown ? "LobbyScene" : "LoginScene") || KestrowLib::SplashScreen::IsSplashVisible()) {
            game.ServeAll();
            const auto start = Clock::now();
            game.app.Step(1, Frame);
            const double took = Since(start);
            work += took;
            waited += std::max(took, Frame);
            ++frames;
        }
        state.SetIterationTime(waited);
    }
    state.counters["frames"] = benchmark::Counter(frames, benchmark::Counter::kAvgIterations);
    state.counters["work ms"] = benchmark::Counter(work * 1000, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FirstScreen)
    ->ArgName("player")
    ->Arg(New)
    ->Arg(Known)
    ->Arg(PlayedHereBefore)
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

}  // namespace
