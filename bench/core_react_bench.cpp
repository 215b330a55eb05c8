/*
 * Times how one message reaches ten listeners by way of a signal bus and of an event, and counts
 * the allocations meanwhile. Both benchmarks subscribe their listeners first and hand only the
 * sending to Measure.
 */
#include <benchmark/benchmark.h>

#include "client/base/core/react/event.h"
#include "client/base/core/react/signal_bus.h"
#include "tests/support/allocations.h"

namespace Kestrow::SDK::React {
namespace {

struct Rolled : Signal {
    int value = 0;
};

struct Listener : virtual engine::Tracked {
    void OnRolled(const Rolled& signal) { sum += signal.value; }
    void OnValue(int value) { sum += value; }
    long sum = 0;
};

/// Runs the call and counts what it allocates.
template <class Call>
void Measure(benchmark::State& state, Call call) {
    const auto before = test_support::AllocationCount();
    for (auto _ : state) call();
    // This is the total over all iterations, not a mean: one allocation per call shows as 1000
    // after 1,000 calls.
    state.counters["allocations"] = double(test_support::AllocationCount() - before);
}

void PublishToTenSubscribers(benchmark::State& state) {
    SignalBus bus;
    // The vector has its full size before any address is handed out, since growing it would move
    // the listeners.
    std::vector<Listener> listeners(10);
    for (Listener& listener : listeners) bus.Subscribe<&Listener::OnRolled>(&listener);
    Measure(state, [&] { bus.Publish(Rolled{.value = 6}); });
}
BENCHMARK(PublishToTenSubscribers);

void InvokeTenListeners(benchmark::State& state) {
    Event<int> event;
    std::vector<Listener> listeners(10);
    for (Listener& listener : listeners) event.AddListener<&Listener::OnValue>(&listener);
    Measure(state, [&] { event.Invoke(6); });
}
BENCHMARK(InvokeTenListeners);

}  // namespace
}  // namespace Kestrow::SDK::React
