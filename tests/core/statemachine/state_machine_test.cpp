#include "client/base/core/statemachine/state_machine.h"

#include <gtest/gtest.h>

#include "client/base/core/statemachine/exceptions.h"
#include "client/base/core/statemachine/state_data_holder.h"

namespace Kestrow::SDK::StateMachine {
namespace {

struct Story {
    std::string text;
    std::function<void()> onExit = [] {};
    StateMachine machine;
};

struct TestData {
    char name = '?';
    Story* story = nullptr;
};

class TestState : public StateDataHolder<TestData> {
public:
    using StateDataHolder::Complete;
    void Enter() override { Tell('+'); }
    void Exit() override {
        Tell('-');
        Data().story->onExit();
    }

private:
    void Tell(char event) {
        Story& story = *Data().story;
        story.text += {event, Data().name, story.machine.CurrentState() == this ? ' ' : '!'};
    }
};

class StateMachineTest : public testing::Test {
protected:
    std::shared_ptr<TestState> Make(char name) {
        auto state = std::make_shared<TestState>();
        state->Data() = {name, &story};
        return state;
    }

    Story story;
    StateMachine& machine = story.machine;
    const std::shared_ptr<TestState> a = Make('a'), b = Make('b'), c = Make('c');
};

TEST_F(StateMachineTest, LeavesTheOldStateBeforeItEntersTheNew) {
    machine.Add({a, b});
    machine.Start(a.get());
    machine.Change(b.get(), false);
    machine.Change(b.get(), false);
    EXPECT_EQ(story.text, "+a -a +b ");
    machine.Change(b.get(), true);
    EXPECT_EQ(story.text, "+a -a +b -b +b ");
}

TEST_F(StateMachineTest, RefusesMisuseAndStaysAsItWas) {
    EXPECT_THROW(machine.ExecuteNext(), MissingActiveStateException);
    EXPECT_THROW(machine.Add({a, b, a, c}), DuplicatedStateException);
    machine.Start(b.get());
    EXPECT_THROW(machine.Start(nullptr), engine::ArgumentNullException);
    EXPECT_THROW(machine.ExecuteNext(), engine::ArgumentNullException);
    try {
        machine.Change(c.get(), true);
        ADD_FAILURE();
    } catch (const StateNotFoundException& error) {
        EXPECT_STREQ(error.what(), "State state not found. Add the state first with Push method");
    }
    EXPECT_EQ(machine.CurrentState(), b.get());
    EXPECT_EQ(story.text, "+b ");
}

TEST_F(StateMachineTest, GoesOnWhenACurrentStateCompletes) {
    machine.Add({a, b});
    a->SetTransitionState(b.get());
    b->SetTransitionState(a.get());
    machine.Start(a.get());
    b->Complete();
    a->Complete();
    EXPECT_EQ(story.text, "+a -a +b ");
}

TEST_F(StateMachineTest, AChangeAskedForWhileLeavingTakesThePlaceOfTheFirst) {
    machine.Add({a, b, c});
    machine.Start(a.get());
    story.onExit = [&] { machine.Change(c.get(), true); };
    machine.Change(b.get(), true);
    EXPECT_EQ(story.text, "+a -a +c ");
}

TEST_F(StateMachineTest, AFailingExitLeavesItsStateCurrent) {
    machine.Add({a, b});
    machine.Start(a.get());
    story.onExit = [] { throw std::runtime_error("stuck"); };
    EXPECT_THROW(machine.Change(b.get(), true), std::runtime_error);
    EXPECT_EQ(machine.CurrentState(), a.get());
    story.onExit = [] {};
    machine.Change(b.get(), true);
    EXPECT_EQ(story.text, "+a -a -a +b ");
}

}  // namespace
}  // namespace Kestrow::SDK::StateMachine
