// What a travel between the lobby and a match costs where nothing has to be downloaded: all that the game does from the
// server's word to the scene that the player can use, without the time in which the screen only fades. It has to stay
// under half a second.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "tests/support/match_on_screen.h"

namespace {

using WorkClock = std::chrono::steady_clock;

void Travel(benchmark::State& state) {
    using GameMode = TandrelRudivirod::Domain::GameFramework::GameMode;
    test_support::MatchOnScreen match;
    auto& game = *match.client.app;
    double longestFrame = 0, shown = 0;
    const auto travelTo = [&](const std::string& scene) {
        double work = 0;
        const double start = game.Clock().PreciseTime();
        while (game.Scenes().Active().Name() != scene || KestrowLib::Traveler::IsTraveling()) {
            match.client.server.Update();
            const auto frame = WorkClock::now();
            match.client.app.Step(1, 1.0 / 60);
            const double seconds = std::chrono::duration<double>(WorkClock::now() - frame).count();
            longestFrame = std::max(longestFrame, seconds);
            work += seconds;
        }
        shown = std::max(shown, game.Clock().PreciseTime() - start);
        return work;
    };
    travelTo("LobbyScene");
    longestFrame = shown = 0;
    for (auto _ : state) {
        match.SitDown("TWO", GameMode::Rudivirod);
        const double there = travelTo("GameScene");
        match.Leave();
        const double back = travelTo("LobbyScene");
        state.SetIterationTime(std::max(there, back));
    }
    state.counters["longest frame ms"] = longestFrame * 1000;
    state.counters["seconds with fades"] = shown;
}
BENCHMARK(Travel)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
