/*
 * Checks the small gates and locks that hold work back until conditions are met. A Diary listens
 * to a gate and writes down each opening and closing, so one string shows both the order of the
 * changes and that none was told twice. For the mutex, the captured log is compared as well.
 */
#include <gtest/gtest.h>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/jobs/conditional_gate.h"
#include "client/base/core/jobs/hash_lock.h"
#include "client/base/core/jobs/multi_gate.h"
#include "client/base/core/jobs/simple_mutex.h"
#include "tests/support/console_capture.h"

namespace KestrowLib {
namespace {

/// Writes down what it is told.
class Diary : public virtual engine::Tracked {
public:
    void Opened() { text += "open "; }
    void Closed() { text += "close "; }
    void Changed(bool isOpen) { isOpen ? Opened() : Closed(); }
    engine::Delegate<void()> OnOpen() { return engine::Delegate<void()>::Of<&Diary::Opened>(this); }
    engine::Delegate<void()> OnClose() { return engine::Delegate<void()>::Of<&Diary::Closed>(this); }

    std::string text;
};

TEST(ConditionalGate, IsOpenWhileEachActionWasPerformedOftenEnoughAndNotTooOften) {
    ConditionalGate gate;
    Diary diary;
    gate.OnGateStateChanged.AddListener<&Diary::Changed>(&diary);
    // The first check tells the state even though nothing changed: without demands the gate is
    // open.
    gate.CheckGateState();
    // Naming "bundles" twice demands it twice. Three demands still give a single "close ".
    gate.AddRequiredAction("store").AddRequiredAction("bundles").AddRequiredAction("bundles");
    EXPECT_EQ(diary.text, "open close ");
    gate.NotifyActionPerformed("store");
    gate.NotifyActionPerformed("other");
    gate.NotifyActionPerformed("bundles");
    gate.NotifyActionPerformed("bundles");
    EXPECT_EQ(diary.text, "open close open ");
    // One "store" was demanded, so a second one is too many and closes the gate again.
    gate.NotifyActionPerformed("store");
    EXPECT_EQ(diary.text, "open close open close ");
    gate.ClearPerformedActions();
    EXPECT_EQ(diary.text, "open close open close open ");
}

TEST(ConditionalGate, AfterAnErrorOnlyMissingActionsAreWaitedFor) {
    ConditionalGate gate;
    gate.AddRequiredAction("a").AddRequiredAction("b");
    gate.NotifyActionPerformed("a");
    // Also drops the demand for "a", which was met, so "b" alone opens the gate afterwards.
    gate.ClearPerformedActions();
    Diary diary;
    gate.OnGateStateChanged.AddListener<&Diary::Changed>(&diary);
    gate.NotifyActionPerformed("b");
    EXPECT_EQ(diary.text, "open ");
}

TEST(ConditionalGate, SurvivesItsListeners) {
    test_support::ConsoleCapture console;
    ConditionalGate gate;
    gate.OnGateStateChanged.AddListener(
        engine::Delegate<void(bool)>::Free([](bool) { throw std::runtime_error("x"); }));
    // The exception of the listener must not leave this call; it ends up in the log.
    gate.CheckGateState();
    EXPECT_EQ(console.Lines().size(), 2u);
}

TEST(MultiGate, OpensOnceAtTheLastKnock) {
    Diary diary;
    MultiGate gate(2, diary.OnOpen(), diary.OnClose());
    EXPECT_FALSE(gate.Knock());
    EXPECT_TRUE(gate.Knock());
    EXPECT_TRUE(gate.Knock());
    gate.Open();
    EXPECT_EQ(diary.text, "open ");
    gate.Close();
    gate.Close();
    gate.Open();
    // Close tells its listener each time, even when already closed, while Open tells only of a
    // real change.
    EXPECT_EQ(diary.text, "open close close open ");
    EXPECT_TRUE(MultiGate(-3).Knock());
}

TEST(SimpleMutex, IsClosedWhileAnybodyHoldsIt) {
    test_support::ConsoleCapture console;
    const std::string category = KWLog::ToLogHash(CommonLogCategories::CoreTrackMutex);
    // The mutex writes its lines in this category. The setting is shared by the whole program, so
    // it is taken back below.
    KWLog::EnableLogCat(category);
    Diary diary;
    SimpleMutex mutex("ADS");
    mutex.OnOpen.AddListener<&Diary::Opened>(&diary);
    mutex.OnClose.AddListener<&Diary::Closed>(&diary);
    // Releasing a free mutex keeps the count at 0 and tells no listener.
    mutex.Release();
    mutex.Acquire();
    mutex.Acquire();
    mutex.Release();
    EXPECT_FALSE(mutex.IsOpen());
    mutex.Release();
    mutex.Acquire();
    mutex.Acquire();
    mutex.Reset();
    mutex.Reset();
    KWLog::SuppressLogCat(category);
    EXPECT_EQ(diary.text, "close open close open ");
    const auto lines = console.Lines();
    // One line for each of the nine calls, including those that changed nothing. The eighth is the
    // first Reset, which drops both holders at once.
    ASSERT_EQ(lines.size(), 9u);
    EXPECT_NE(lines[0].text.find("[ADS] Mutex [Release]: 0 -> 0 "), std::string::npos);
    EXPECT_NE(lines[7].text.find("[ADS] Mutex [Reset]: 2 -> 0 "), std::string::npos);
}

TEST(HashLock, HoldsEachKeyOnce) {
    HashLock lock;
    EXPECT_TRUE(lock.Lock(7));
    EXPECT_FALSE(lock.Lock(7));
    EXPECT_TRUE(lock.Unlock(7));
    EXPECT_FALSE(lock.Unlock(7));
}

}  // namespace
}  // namespace KestrowLib
