/*
 * Checks the two ways of holding on to an object without owning it: a Delegate, which calls a
 * method or closure, and a Ref, which acts as a pointer. Both notice the end of a target derived
 * from Tracked; a dead delegate ignores the call, while using a dead Ref throws.
 */
#include "engine/base/delegate.h"

#include <gtest/gtest.h>

#include "engine/base/ref.h"

namespace engine {
namespace {

struct Counter : virtual Tracked {
    void Add(int n) { sum += n; }
    void Sub(int n) { sum -= n; }
    int sum = 0;
};

using Callback = Delegate<void(int)>;

TEST(Delegate, CallsItsMethodOnlyWhileTheTargetLives) {
    auto target = std::make_unique<Counter>();
    const auto add = Callback::Of<&Counter::Add>(target.get());
    add(3);
    EXPECT_EQ(target->sum, 3);
    target.reset();
    EXPECT_FALSE(add.IsAlive());
    add(3);
}

TEST(Delegate, EqualityIsMethodAndTarget) {
    Counter a, b;
    EXPECT_EQ(Callback::Of<&Counter::Add>(&a), Callback::Of<&Counter::Add>(&a));
    EXPECT_NE(Callback::Of<&Counter::Add>(&a), Callback::Of<&Counter::Sub>(&a));
    EXPECT_NE(Callback::Of<&Counter::Add>(&a), Callback::Of<&Counter::Add>(&b));
    const Callback closure(a, [](int) {});
    // Closures can't be compared by what they do: a copy equals its source, but the same code
    // written twice makes two different callbacks.
    const Callback copy = closure, other(a, [](int) {});
    EXPECT_EQ(closure, copy);
    EXPECT_NE(closure, other);
}

TEST(Delegate, SurvivesBeingDroppedByItsOwnCall) {
    Callback callback;
    int sum = 0;
    callback = Callback::Free([&, text = std::string(64, 'x')](int n) {
        // Drops the closure while it is still running. The next line reads the captured text, so
        // the call has to keep the closure alive until it returns: 1 + 64 = 65.
        callback = nullptr;
        sum += n + int(text.size());
    });
    callback(1);
    EXPECT_EQ(sum, 65);
}

TEST(Ref, TellsLiveDestroyedAndNeverSetApart) {
    auto target = std::make_unique<Counter>();
    const Ref<Counter> ref(target.get()), never;
    EXPECT_EQ(ref.Get(), target.get());
    target.reset();
    EXPECT_FALSE(ref);
    // A destroyed target and one that was never given both test as false; WasSet tells them apart.
    EXPECT_TRUE(ref.WasSet());
    EXPECT_FALSE(never.WasSet());
    EXPECT_THROW(ref->Add(1), MissingReferenceException);
}

}  // namespace
}  // namespace engine
