#pragma once

#include <benchmark/benchmark.h>

#include "client/screens/legacy_ui/lists/data_provider.h"
#include "tests/support/allocations.h"
#include "tests/support/game_screen.h"

/// What a long list costs in a frame: at rest, or while it is flung from end to end.
template <class List>
void MeasureFrames(benchmark::State& state, test_support::GameScreen& screen, List& list, bool isScrolling) {
    screen.app.SetDraw([] {});
    screen.Run(1);
    if (list.GetListElementViews().empty()) return state.SkipWithError("the list is empty");
    const std::uint64_t before = test_support::AllocationCount();
    float place = 0;
    for (auto _ : state) {
        if (isScrolling) {
            place = place < 0.8f ? place + 0.01f : 0.2f;
            list.SetScrollPosition(place, KestrowLib::UITypes::Axis2D::Y);
        }
        screen.Step();
    }
    state.counters["allocations"] =
        benchmark::Counter(double(test_support::AllocationCount() - before), benchmark::Counter::kAvgIterations);
    state.counters["rows"] = double(list.GetListElementViews().size());
}
