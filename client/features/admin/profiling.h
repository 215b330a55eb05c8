#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/scene/component.h"

// Measuring by hand, on the device.

namespace Kestrow::SDK::Profiling {

/// Something that can be done over and over again.
class IBenchmark {
public:
    virtual ~IBenchmark() = default;
    virtual void Init() {}
    virtual void Run(int runs) = 0;
    virtual void Stop() = 0;
};

/// Base of the work that is measured: one component for each, below a BenchmarkRunner.
class Benchmark : public engine::Component, public IBenchmark {
public:
    static constexpr int NUMBERS = 1000;

    static void Describe(engine::ClassBuilder<Benchmark>& type);

    void Run(int runs) override;
    void Stop() override { isRunning_ = false; }
    /// Seconds of the last Run, for each time.
    double SecondsPerRun() const { return secondsPerRun_; }

    static void GenerateRandomNumbers(std::vector<float>& numbers, float max);

protected:
    virtual void PreSample() {}
    virtual void PostSample() {}
    virtual void RunBenchmark() = 0;
    bool IsRunning() const { return isRunning_; }

private:
    double secondsPerRun_ = 0;
    bool isRunning_ = false;
};

/// Runs all benchmarks on its object and below it, so often in each frame, from Begin to End.
class BenchmarkRunner : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<BenchmarkRunner>& type);

    void Begin();
    void End();
    const std::vector<engine::Ref<Benchmark>>& Benchmarks() const { return benchmarks_; }

protected:
    void Frame() override;

private:
    std::vector<engine::Ref<Benchmark>> benchmarks_;
    int runsPerTick_ = 100;
};

}  // namespace Kestrow::SDK::Profiling
