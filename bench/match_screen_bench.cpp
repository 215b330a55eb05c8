// What a frame of a running match costs: everything that the game does between two pictures, without drawing them, and
// whether an hour of play needs more memory than the first matches did.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <map>

#include "tests/support/allocations.h"
#include "tests/support/match_on_screen.h"

namespace {

using Clock = std::chrono::steady_clock;

// 60 minutes of 60 seconds with 60 frames each, which makes 216,000 frames.
constexpr int FramesOfAnHour = 60 * 60 * 60;

/// Median time and mean number of allocations of each pass.
class PassTimes {
public:
    // Room for the samples is reserved up front because End() pushes its sample before it reads
    // the allocation count: a vector that had to grow would be charged to the pass being measured.
    // It also keeps this memory out of the growth that MatchScreen reports, as it is taken before
    // the first match ends.
    PassTimes() {
        for (const char* pass :
             {"touch", "fixed steps", "motions", "frame pass", "tasks", "late pass", "drawing", "end of frame"})
            passes_[pass].microseconds.reserve(FramesOfAnHour);
    }
    void Begin() { Remember(); }
    // Closes one pass and opens the next: the time and allocations since the last Remember() go to
    // the named pass, then both marks are set anew. Begin() therefore has to come before the first
    // pass of each frame, or that pass would include what happened between the frames.
    void End(const char* pass) {
        Pass& ended = passes_[pass];
        ended.microseconds.push_back(std::chrono::duration<float, std::micro>(Clock::now() - start_).count());
        ended.allocations += test_support::AllocationCount() - allocations_;
        Remember();
    }
    void Report(benchmark::State& state) {
        for (auto& [name, pass] : passes_) {
            // The sample at half the size is the median: of 5 samples the one with index 2.
            // nth_element puts it in its place without sorting the rest, but it shuffles the
            // samples, so their order in time is gone afterwards. Each pass needs at least one
            // sample.
            const auto middle = pass.microseconds.begin() + std::ptrdiff_t(pass.microseconds.size() / 2);
            std::nth_element(pass.microseconds.begin(), middle, pass.microseconds.end());
            state.counters[name + " µs"] = *middle;
            state.counters[name + " allocations"] = double(pass.allocations) / double(pass.microseconds.size());
        }
    }

private:
    struct Pass {
        std::vector<float> microseconds;
        std::uint64_t allocations = 0;
    };

    void Remember() {
        allocations_ = test_support::AllocationCount();
        // The clock is read last, so that reading the allocation count isn't part of the next
        // pass.
        start_ = Clock::now();
    }

    std::map<std::string, Pass> passes_;
    Clock::time_point start_;
    std::uint64_t allocations_ = 0;
};

void MatchScreen(benchmark::State& state) {
    using GameMode = TandrelRudivirod::Domain::GameFramework::GameMode;
    const auto mode = state.range(0) ? GameMode::Ludo : GameMode::Rudivirod;
    test_support::MatchOnScreen match({.botDelay = {}});
    match.SitDown("FOUR", mode);
    match.client.Until([&] { return match.player.isPlaying; });

    PassTimes passes;
    // The callback holds a reference to passes, which is destroyed before match. That is why the
    // watch is taken off again after the loop.
    match.client.app->WatchPasses([&](const char* pass) { passes.End(pass); });
    std::vector<double> kilobytes;  // in use between two matches
    for (auto _ : state) {
        match.client.server.Update();
        match.TapEvery(20);
        passes.Begin();
        // Only the step of the client is timed. The server's update and the taps come before it,
        // and leaving and sitting down again come after it.
        const auto start = Clock::now();
        match.client.app.Step(1, 1.0 / 60);
        state.SetIterationTime(std::chrono::duration<double>(Clock::now() - start).count());
        if (match.player.isFinished) {
            match.Leave();
            kilobytes.push_back(double(mallinfo2().uordblks) / 1024);
            match.SitDown("FOUR", mode);
        }
    }
    match.client.app->WatchPasses({});
    passes.Report(state);

    state.counters["matches"] = double(kilobytes.size());
    // Compares with the reading after the second match, so that what the first two leave behind
    // for good doesn't count as growth. With three matches this is the third reading minus the
    // second; with fewer there is nothing to compare.
    if (kilobytes.size() > 2) state.counters["growth KB"] = kilobytes.back() - kilobytes[1];
}
BENCHMARK(MatchScreen)
    ->ArgName("ludo")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Iterations(FramesOfAnHour)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
