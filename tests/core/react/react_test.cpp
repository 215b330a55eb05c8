/*
 * Follows one signal from container to component: a bus is registered as a service, a panel has it
 * injected, subscribes its own method and adds up the values that are published.
 */
#include <gtest/gtest.h>

#include "client/core/ioc/active_container.h"
#include "client/core/react/event.h"
#include "client/core/react/rx_property.h"
#include "client/core/react/signal_bus.h"

namespace Kestrow::SDK::React {
namespace {

struct Rolled : Signal {
    int value = 0;
};

class Panel : public virtual engine::Tracked {
public:
    static void Describe(engine::ClassBuilder<Panel>& type) { type.Inject(&Panel::signals_); }
    void Listen() { signals_->Subscribe<&Panel::OnRolled>(this); }
    int sum = 0;

private:
    void OnRolled(const Rolled& signal) { sum += signal.value; }
    KestrowLib::IOC::ServiceBridge<ISignalBus> signals_;
};

TEST(SignalBus, ReachesAnInjectedPanel) {
    using namespace KestrowLib::IOC;
    BucketBuilder builder;
    builder.Add<ISignalBus, SignalBus>();
    const auto root = std::make_shared<DependencyContainer>(builder.Create());
    ActiveContainer::Push(root);
    Panel panel;
    // Injection has to come before Listen, which calls through signals_. The panel and the
    // publishing line resolve ISignalBus from the same root, so the 6 ends up in sum.
    ActiveContainer::ResolveInjectionPoints(panel).Listen();
    ActiveContainer::Resolve<ISignalBus>()->Publish(Rolled{.value = 6});
    EXPECT_EQ(panel.sum, 6);
    ActiveContainer::Remove(*root);
}

}  // namespace
}  // namespace Kestrow::SDK::React
