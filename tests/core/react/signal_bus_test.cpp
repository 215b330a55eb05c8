/*
 * Pins down the order, timing and lifetime rules of the signal bus. The listeners write their name
 * and the signal's value into one shared journal, so a string such as "a6 c6 " shows who was
 * called, in what order and with what. The fixture's Publish starts a fresh journal, while a
 * direct bus.Publish adds to the old one. A listener's then runs in the middle of a publish, where
 * it can change the bus, throw or destroy another listener.
 */
#include "client/base/core/react/signal_bus.h"

#include <gtest/gtest.h>

#include "tests/support/allocations.h"
#include "tests/support/console_capture.h"

namespace Kestrow::SDK::React {
namespace {

struct Rolled : Signal {
    int value = 0;
};
struct RolledTwice : Rolled {};

struct Listener : virtual engine::Tracked {
    Listener(std::string& journal, std::string name) : journal(journal), name(std::move(name)) {}
    void OnRolled(const Rolled& signal) {
        journal += name + std::to_string(signal.value) + " ";
        if (const auto call = then) call();  // it may replace itself
    }
    void OnTwice(const RolledTwice&) { journal += name + "! "; }

    std::string& journal;
    std::string name;
    std::function<void()> then;
};

class SignalBusTest : public testing::Test {
protected:
    SignalToken Subscribe(Listener& listener) { return bus.Subscribe<&Listener::OnRolled>(&listener); }
    std::string Publish(int value = 1) {
        // Cleared before the publish and not after it, so that a test can still read what was
        // written up to an exception.
        journal.clear();
        bus.Publish(Rolled{.value = value});
        return journal;
    }

    // The bus and the journal are declared ahead of the listeners and therefore outlive them; the
    // listeners hold a reference to the journal.
    SignalBus bus;
    std::string journal;
    Listener a{journal, "a"}, b{journal, "b"}, c{journal, "c"};
};

TEST_F(SignalBusTest, ReachesTheSubscribersOfExactlyTheNamedClassOldestFirst) {
    EXPECT_FALSE(bus.Publish(Rolled()));
    Subscribe(a);
    bus.Subscribe<&Listener::OnTwice>(&a);
    const SignalToken token = bus.Subscribe<Rolled>({b, [&](const Rolled&) { journal += "closure "; }});
    Subscribe(c);
    EXPECT_EQ(Publish(6), "a6 closure c6 ");
    // The class named in the call decides, not that of the object: a RolledTwice reaches the
    // subscribers of Rolled, here with value 0.
    bus.Publish<Rolled>(RolledTwice());
    EXPECT_EQ(journal, "a6 closure c6 a0 closure c0 ");
    bus.Publish(RolledTwice());
    EXPECT_EQ(journal, "a6 closure c6 a0 closure c0 a! ");

    EXPECT_TRUE(bus.Unsubscribe(token));
    // A token that has already been used up still gives true, while an empty one gives false.
    EXPECT_TRUE(bus.Unsubscribe(token));
    EXPECT_FALSE(bus.Unsubscribe({}));
    EXPECT_EQ(Publish(), "a1 c1 ");
    EXPECT_THROW(bus.Subscribe<Rolled>(nullptr), engine::ArgumentNullException);
}

TEST_F(SignalBusTest, TakesACallbackOnceAndSaysSo) {
    const test_support::ConsoleCapture console;
    const SignalToken first = Subscribe(a);
    Subscribe(b);
    EXPECT_TRUE(console.Lines().empty());
    EXPECT_EQ(Subscribe(a).Token, first.Token);
    ASSERT_FALSE(console.Lines().empty());
    EXPECT_NE(console.Lines()[0].text.find("Trying to add a duplicated signal of type Kestrow.SDK.React.Rolled is not "
                                           "allowed"),
              std::string::npos);
    EXPECT_EQ(Publish(), "a1 b1 ");
}

TEST_F(SignalBusTest, ChangesDuringAPublishCountFromTheNextOn) {
    const SignalToken tokenOfA = Subscribe(a);
    const SignalToken tokenOfB = Subscribe(b);
    a.then = [&] {
        // Destroys the stored closure while it is running. The copy made in OnRolled keeps the
        // captures alive for the statements below.
        a.then = nullptr;
        bus.Unsubscribe(tokenOfA);
        bus.Unsubscribe(tokenOfB);
        Subscribe(c);
        bus.Publish(Rolled{.value = 2});
    };
    // The outer publish still calls b, although b has just been unsubscribed, and passes over c,
    // which hears only the nested 2.
    EXPECT_EQ(Publish(), "a1 c2 b1 ");
    EXPECT_EQ(Publish(), "c1 ");
}

TEST_F(SignalBusTest, AnExceptionEndsThePublishAndReachesThePublisher) {
    for (Listener* listener : {&a, &b, &c}) Subscribe(*listener);
    b.then = [] { throw std::runtime_error("b"); };
    EXPECT_THROW(Publish(), std::runtime_error);
    EXPECT_EQ(journal, "a1 b1 ");
    b.then = nullptr;
    EXPECT_EQ(Publish(), "a1 b1 c1 ");
}

TEST_F(SignalBusTest, TheDeadAreNotCalled) {
    auto dying = std::make_unique<Listener>(journal, "d");
    Subscribe(a);
    Subscribe(*dying);
    // Unlike an unsubscription, a death counts at once: d is next in line in this same publish and
    // is skipped.
    a.then = [&] { dying.reset(); };
    EXPECT_EQ(Publish(), "a1 ");
}

TEST_F(SignalBusTest, PublishingAllocatesNothing) {
    int sum = 0;
    for (int i = 0; i < 10; ++i) bus.Subscribe<Rolled>({a, [&](const Rolled& signal) { sum += signal.value; }});
    // Counted after subscribing, so only the publishes are measured. Ten closures hear ten signals
    // of value 1, which makes 100.
    const auto before = test_support::AllocationCount();
    for (int i = 0; i < 10; ++i) bus.Publish(Rolled{.value = 1});
    EXPECT_EQ(test_support::AllocationCount(), before);
    EXPECT_EQ(sum, 100);
}

}  // namespace
}  // namespace Kestrow::SDK::React
