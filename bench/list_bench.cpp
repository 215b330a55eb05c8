// What a list of 10,000 rows costs in a frame: at rest, and while it is flung from end to end.

#include <benchmark/benchmark.h>

#include "tests/legacy_ui/sample_list.h"
#include "tests/support/allocations.h"

namespace {

void Measure(benchmark::State& state, bool isScrolling) {
    test_support::GameScreen screen;
    auto& list = test_support::NameList::Add(screen, 10'000);
    screen.app.SetDraw([] {});
    screen.Run(1);
    const std::uint64_t before = test_support::AllocationCount();
    float place = 1;
    for (auto _ : state) {
        if (isScrolling) {
            place = place > 0.2f ? place - 0.01f : 0.8f;
            list.SetScrollPosition(place, KestrowLib::UITypes::Axis2D::Y);
        }
        screen.Step();
    }
    state.counters["allocations"] =
        benchmark::Counter(double(test_support::AllocationCount() - before), benchmark::Counter::kAvgIterations);
    state.counters["rows"] = double(list.GetListElementViews().size());
}

BENCHMARK_CAPTURE(Measure, at_rest, false);
BENCHMARK_CAPTURE(Measure, scrolling, true);

}  // namespace
