/*
 * Checks events, observable properties and the reading of JSON into properties. Listeners write
 * their letter and the value they heard to a shared journal, which shows who was called and in
 * what order. Many tests change the list, throw or destroy the event from within a call, because a
 * running Invoke has to cope with that. Properties pass on changes of their value in the same
 * order, newest observer first, and the JSON reader sets them through the same path.
 */
#include "client/base/core/react/event.h"

#include <gtest/gtest.h>

#include "client/base/core/react/json_to_rx_converter.h"
#include "engine/data/json.h"
#include "tests/support/allocations.h"
#include "tests/support/console_capture.h"

namespace Kestrow::SDK::React {
namespace {

struct Listener : virtual engine::Tracked {
    Listener(std::string& journal, char name) : journal(journal), name(name) {}
    void Hear(int value) {
        journal += name + std::to_string(value) + " ";
        if (const auto call = then) call();  // it may replace itself
    }
    // Properties pass their value by reference, so they need a method of this form; it writes the
    // same entry as Hear.
    void See(const int& value) { Hear(value); }

    std::string& journal;
    char name;
    std::function<void()> then;
};

class EventTest : public testing::Test {
protected:
    void AddAll() {
        for (Listener* listener : {&a, &b, &c, &d}) event.AddListener<&Listener::Hear>(listener);
    }
    void Remove(Listener& listener) { event.RemoveListener<&Listener::Hear>(&listener); }
    // Empties the journal first and returns a copy. If a listener throws, the entries made so far
    // stay in the journal.
    std::string Invoke(int value = 1) {
        journal.clear();
        event.Invoke(value);
        return journal;
    }

    Event<int> event;
    std::string journal;
    Listener a{journal, 'a'}, b{journal, 'b'}, c{journal, 'c'}, d{journal, 'd'};
};

TEST_F(EventTest, CallsEachListenerOnceNewestFirst) {
    AddAll();
    // Adding the same four again changes nothing, and neither does the empty listener, so the
    // count stays 4.
    AddAll();
    event.AddListener(nullptr);
    EXPECT_EQ(event.Count(), 4u);
    EXPECT_EQ(Invoke(7), "d7 c7 b7 a7 ");
    EXPECT_TRUE(event.RemoveListener<&Listener::Hear>(&b));
    EXPECT_FALSE(event.RemoveListener<&Listener::Hear>(&b));
    EXPECT_EQ(Invoke(), "d1 c1 a1 ");
    event.Clear();
    EXPECT_EQ(Invoke(), "");
}

TEST_F(EventTest, OnceListenersLeaveAfterTheirCall) {
    AddAll();
    event.AddListenerOnce<&Listener::Hear>(&b);  // there already: becomes once
    Listener e{journal, 'e'};
    event.AddListenerOnce<&Listener::Hear>(&e);
    event.AddListener<&Listener::Hear>(&e);  // there already: stays once
    EXPECT_EQ(Invoke(), "e1 d1 c1 b1 a1 ");
    EXPECT_EQ(Invoke(), "d1 c1 a1 ");
}

TEST_F(EventTest, ListenersMayChangeTheListDuringTheirCall) {
    AddAll();
    event.AddListenerOnce<&Listener::Hear>(&c);
    // The call to "c" removes "a", which has not had its turn, and then "c" leaves as a once
    // listener. Both removals must not make the pass skip "b".
    c.then = [&] { Remove(a); };  // one older than itself, which is about to leave too
    EXPECT_EQ(Invoke(), "d1 c1 b1 ");
    EXPECT_EQ(Invoke(), "d1 b1 ");

    event.Clear();
    AddAll();
    c.then = nullptr;
    // The inner call reaches only the new "c" and "a", which gives "c2 a2 ". The outer call then
    // goes on without the removed listeners and without the new "c", so only "a1 " follows.
    d.then = [&] {
        d.then = nullptr;
        for (Listener* listener : {&d, &c, &b}) Remove(*listener);
        event.AddListener<&Listener::Hear>(&c);  // new now: waits for the next call
        event.Invoke(2);
    };
    EXPECT_EQ(Invoke(), "d1 c2 a2 a1 ");
}

TEST_F(EventTest, TheOwnerMayDieDuringTheCall) {
    auto owner = std::make_unique<Event<int>>();
    for (Listener* listener : {&a, &b}) owner->AddListener<&Listener::Hear>(listener);
    // Destroys the event while its own Invoke is running. The call has to end there without
    // touching the list again, so "a" hears nothing.
    b.then = [&] { owner.reset(); };
    owner->Invoke(1);
    EXPECT_EQ(journal, "b1 ");
}

TEST_F(EventTest, WhatAListenerHoldsMayChangeTheListWhenItEnds) {
    AddAll();
    // A shared pointer runs its deleter even when it holds null. The once listener is called first
    // and dropped right after, which removes "c" in the middle of the pass.
    event.AddListenerOnce({d, [held = std::shared_ptr<void>(nullptr, [&](void*) { Remove(c); })](int) {}});
    EXPECT_EQ(Invoke(), "d1 b1 a1 ");
}

TEST_F(EventTest, ExceptionsLeaveInvokeAndAreLoggedByInvokeSafe) {
    const test_support::ConsoleCapture console;
    AddAll();
    event.AddListenerOnce<&Listener::Hear>(&c);
    c.then = [] { throw std::runtime_error("c failed"); };
    // The exception ends the pass after "c", so "b" and "a" hear nothing. Although it was to be
    // called once, "c" stays in the list, as the next call shows.
    EXPECT_THROW(Invoke(), std::runtime_error);
    EXPECT_EQ(journal, "d1 c1 ");
    // Goes on past the failing listener, and this time "c" leaves. The journal is not emptied
    // here, so the new entries follow the old ones.
    event.InvokeSafe(2);
    EXPECT_EQ(journal, "d1 c1 d2 c2 b2 a2 ");
    EXPECT_EQ(Invoke(), "d1 b1 a1 ");
    ASSERT_EQ(console.Lines().size(), 2u);
    const std::string line = console.Lines()[1].text;
    EXPECT_NE(line.find("Failed to invoke event. Check exception for more info."), std::string::npos) << line;
    EXPECT_NE(line.find("c failed"), std::string::npos) << line;
}

TEST_F(EventTest, TheDeadLeaveByThemselvesAndInvokingAllocatesNothing) {
    int sum = 0;
    for (int i = 0; i < 1000; ++i) {
        const Listener shortLived{journal, 'x'};
        // The owner dies at the end of each round and its listener must go with it, or the list
        // would grow to 1000.
        event.AddListener({shortLived, [&](int value) { sum += value; }});
    }
    EXPECT_EQ(event.Count(), 0u);
    event.AddListener({a, [&](int value) { sum += value; }});
    // Read after the listener was added, because only the calls themselves have to do without
    // allocations.
    const auto before = test_support::AllocationCount();
    for (int i = 0; i < 10; ++i) event.Invoke(i);
    event.InvokeSafe(5);
    EXPECT_EQ(test_support::AllocationCount(), before);
    // The values 0 to 9 add up to 45, and InvokeSafe adds 5.
    EXPECT_EQ(sum, 50);
}

TEST_F(EventTest, PropertiesTellTheirObserversOfChanges) {
    RxProperty<int> energy(5);
    const RxPropertyToken token = energy.Subscribe<&Listener::See>(&a);
    energy.Subscribe<&Listener::See>(&b);
    EXPECT_EQ(journal, "");
    // Setting the value it already has tells nobody.
    energy.SetValue(5);
    EXPECT_EQ(journal, "");
    // The newest observer changes the value during its call. That change is told in full before
    // the older one goes on, so "a" hears 8 first and 7 last.
    b.then = [&] {
        b.then = nullptr;
        EXPECT_EQ(energy.Value(), 7);
        energy.SetValue(8);
    };
    energy.SetValue(7);
    EXPECT_EQ(journal, "b7 b8 a8 a7 ");  // each change carries its own value

    try {
        energy.Subscribe<&Listener::See>(&a);
        FAIL();
    } catch (const DuplicatedSubscriptionException& error) {
        EXPECT_STREQ(error.what(), "Adding a duplicated subscription is not allowed");
    }
    EXPECT_THROW(energy.Subscribe(nullptr), engine::ArgumentNullException);
    EXPECT_FALSE(energy.Unsubscribe({}));
    EXPECT_TRUE(energy.Unsubscribe(token));
    // A token that was used before still gives true, whereas an empty one gives false.
    EXPECT_TRUE(energy.Unsubscribe(token));

    // Replaces the comparison that decides what counts as a change: 11 and 19 have the same tens,
    // so 19 is not even stored, while 20 is.
    struct SameTens {
        bool operator()(int x, int y) const { return x / 10 == y / 10; }
    };
    RxProperty<int, SameTens> rough(11);
    rough.SetValue(19);
    EXPECT_EQ(rough.Value(), 11);
    rough.SetValue(20);
    EXPECT_EQ(rough.Value(), 20);
    journal.clear();
    energy.SetValue(9);
    EXPECT_EQ(journal, "b9 ");
}

TEST_F(EventTest, PropertiesTakeWhatJsonSays) {
    RxProperty<std::int64_t> level(2);
    level.Subscribe({a, [&](const std::int64_t& value) { journal += std::to_string(value) + " "; }});
    RxProperty<double> boost;
    RxProperty<std::string> name;
    RxProperty<bool> locked;
    // The large number is 2 to the power of 53 plus 1, which a double cannot hold, so it arrives
    // intact only if whole numbers stay whole.
    const engine::Value json =
        *engine::ParseJson(R"({"level": 9007199254740993, "boost": 1, "name": "7", "on": true})");
    const engine::Table& fields = *json.If<engine::Table>();
    EXPECT_TRUE(JsonToRxConverter::Read(fields["level"], level));
    EXPECT_TRUE(JsonToRxConverter::Read(fields["boost"], boost));
    EXPECT_TRUE(JsonToRxConverter::Read(fields["name"], name));
    EXPECT_TRUE(JsonToRxConverter::Read(fields["on"], locked));
    EXPECT_EQ(journal, "9007199254740993 ");
    EXPECT_EQ(boost.Value(), 1.0);
    EXPECT_EQ(name.Value(), "7");
    EXPECT_TRUE(locked.Value());

    EXPECT_FALSE(JsonToRxConverter::Read(fields["missing"], level));
    // A table where a number is wanted is passed over with false, like a missing field, while the
    // wrong simple values below throw.
    EXPECT_FALSE(JsonToRxConverter::Read(json, level));
    // Text is not turned into a number, even when it reads like one.
    EXPECT_THROW(JsonToRxConverter::Read(fields["name"], level), engine::InvalidCastException);
    EXPECT_THROW(JsonToRxConverter::Read(fields["boost"], locked), engine::InvalidCastException);
    EXPECT_THROW(JsonToRxConverter::Read(5.5, level), engine::InvalidCastException);
    // None of the failed reads changed the level or told its observer.
    EXPECT_EQ(journal, "9007199254740993 ");
}

}  // namespace
}  // namespace Kestrow::SDK::React
