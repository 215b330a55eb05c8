/*
 * Times three uses of the service container: a call through a service already resolved, a lookup,
 * and the filling of three injected fields. Each benchmark first builds its own Containers, which
 * pushes onto the state that ActiveContainer shares across the program. Its destructor empties
 * that state again, so that one benchmark doesn't run on what another has left.
 */
#include <benchmark/benchmark.h>

#include "client/base/core/ioc/active_container.h"

namespace KestrowLib::IOC {
namespace {

struct ICounter : IService {
    virtual int Next() = 0;
};
struct Counter : ICounter {
    int Next() override { return ++last; }
    int last = 0;
};
struct User : virtual engine::Tracked {
    static void Describe(engine::ClassBuilder<User>& type) { type.Inject(&User::a).Inject(&User::b).Inject(&User::c); }
    ServiceBridge<ICounter> a, b, c;
};

struct Containers {
    Containers() {
        ActiveContainer::Push(std::make_shared<DependencyContainer>(BucketBuilder().Add<ICounter, Counter>().Create()));
        // An empty container is pushed last, so the binding of ICounter isn't in the newest one.
        ActiveContainer::Push(std::make_shared<DependencyContainer>(Bucket()));
    }
    ~Containers() { ActiveContainer::RemoveAll(); }
};

void CallThroughABoundBridge(benchmark::State& state) {
    const Containers containers;
    const auto counter = ActiveContainer::Resolve<ICounter>({}, false);
    for (auto _ : state) benchmark::DoNotOptimize(counter->Next());
}
BENCHMARK(CallThroughABoundBridge);

void ResolveAServiceThatExists(benchmark::State& state) {
    const Containers containers;
    // One lookup ahead of the loop keeps any work of the first time out of the timing.
    ActiveContainer::Resolve<ICounter>({}, false);
    for (auto _ : state) benchmark::DoNotOptimize(ActiveContainer::Resolve<ICounter>());
}
BENCHMARK(ResolveAServiceThatExists);

void FillThreeInjectionPoints(benchmark::State& state) {
    const Containers containers;
    for (auto _ : state) {
        // A new User for each pass, so that its bridges start out unfilled. Its construction and
        // destruction are timed too.
        User user;
        benchmark::DoNotOptimize(ActiveContainer::ResolveInjectionPoints(user));
    }
}
BENCHMARK(FillThreeInjectionPoints);

}  // namespace
}  // namespace KestrowLib::IOC
