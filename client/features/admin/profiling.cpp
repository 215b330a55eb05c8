/*
 * Measures how long repeated work takes. Begin of the runner collects the benchmarks in its object
 * tree, each frame then runs them, and End stops them and forgets them.
 */
#include "client/features/admin/profiling.h"

#include "engine/app/application.h"
#include "engine/scene/scene_object.h"

namespace Kestrow::SDK::Profiling {

void Benchmark::Describe(engine::ClassBuilder<Benchmark>& type) { type.Base<Component>(); }

void Benchmark::Run(int runs) {
    using Clock = std::chrono::steady_clock;
    isRunning_ = true;
    Clock::duration spent{};
    for (int i = 0; i < runs; ++i) {
        PreSample();
        // The clock covers RunBenchmark alone, so preparing data in PreSample costs no measured
        // time.
        const auto start = Clock::now();
        RunBenchmark();
        spent += Clock::now() - start;
        PostSample();
    }
    // Without runs the last result stays and nothing is divided by zero. 100 runs in 0.002 seconds
    // give 0.00002.
    if (runs > 0) secondsPerRun_ = std::chrono::duration<double>(spent).count() / runs;
}

void Benchmark::GenerateRandomNumbers(std::vector<float>& numbers, float max) {
    engine::Random& random = engine::Application::Current().Random();
    for (int i = 0; i < NUMBERS; ++i) numbers.push_back(random.Between(0.f, max));
}

void BenchmarkRunner::Describe(engine::ClassBuilder<BenchmarkRunner>& type) {
    type.Base<Component>().Field("runsPerTick", &BenchmarkRunner::runsPerTick_);
}

void BenchmarkRunner::Begin() {
    if (!benchmarks_.empty()) return;
    for (Benchmark* const benchmark : Object().GetAllInTree<Benchmark>()) {
        benchmark->Init();
        benchmarks_.emplace_back(benchmark);
    }
}

void BenchmarkRunner::End() {
    // The list is empty before the first Stop, so a second End does nothing.
    for (const auto& benchmark : std::exchange(benchmarks_, {}))
        if (benchmark) benchmark->Stop();
}

void BenchmarkRunner::Frame() {
    for (const auto& benchmark : benchmarks_)
        if (benchmark) benchmark->Run(runsPerTick_);
}

}  // namespace Kestrow::SDK::Profiling
