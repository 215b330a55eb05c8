// What a frame of a running match costs: everything that the game does between two pictures, without drawing them.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "tests/support/allocations.h"
#include "tests/support/match_on_screen.h"

namespace {

void MatchScreen(benchmark::State& state) {
    using GameMode = TandrelRudivirod::Domain::GameFramework::GameMode;
    const auto mode = state.range(0) ? GameMode::Ludo : GameMode::Rudivirod;
    test_support::MatchOnScreen match({.botDelay = {}});
    match.SitDown("FOUR", mode);
    match.client.Until([&] { return match.player.isPlaying; });

    std::vector<double> seconds;
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        match.client.server.Update();
        match.TapEvery(60);
        const std::uint64_t before = test_support::AllocationCount();
        const auto start = std::chrono::steady_clock::now();
        match.client.app.Step(1, 1.0 / 60);
        seconds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        allocations += test_support::AllocationCount() - before;
        state.SetIterationTime(seconds.back());
        if (match.player.isFinished) {
            match.Leave();
            match.SitDown("FOUR", mode);
        }
    }
    std::sort(seconds.begin(), seconds.end());
    state.counters["median µs"] = seconds[seconds.size() / 2] * 1e6;
    state.counters["99 % µs"] = seconds[seconds.size() * 99 / 100] * 1e6;
    state.counters["allocations"] = double(allocations) / double(seconds.size());
}
BENCHMARK(MatchScreen)
    ->ArgName("ludo")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Iterations(20'000)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
