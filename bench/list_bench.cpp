// What a list of 10,000 rows costs in a frame: at rest, and while it is flung from end to end.

#include "bench/frames_of_list.h"
#include "tests/legacy_ui/sample_list.h"

namespace {

void Measure(benchmark::State& state, bool isScrolling) {
    test_support::GameScreen screen;
    auto& list = test_support::NameList::Add(screen, 10'000);
    MeasureFrames(state, screen, list, isScrolling);
}

BENCHMARK_CAPTURE(Measure, at_rest, false);
BENCHMARK_CAPTURE(Measure, scrolling, true);

}  // namespace
