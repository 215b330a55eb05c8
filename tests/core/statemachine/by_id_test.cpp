/*
 * Follows a state machine whose states are addressed by id. The states and the machine's two
 * events write into one story: "+a" and "-a" come from the state itself, "entering a" and "left a"
 * from the machine, so a comparison shows the exact order of the steps. The fixture registers a, b
 * and c but enters none of them.
 */
#include <gtest/gtest.h>

#include "client/base/core/statemachine/by_id/exceptions.h"
#include "client/base/core/statemachine/by_id/state_machine.h"

namespace KestrowLib::States {
namespace {

class TestState : public BaseState {
public:
    // The story may be left out only for a state that is never entered or left, since both hooks
    // write through the pointer.
    explicit TestState(std::string* story = nullptr) : story_(story) {}
    using BaseState::GoTo;
    bool CanTransition(const BaseState& next) const override { return agrees && BaseState::CanTransition(next); }

    bool agrees = true;
    // Starts as a closure that does nothing, because calling an empty std::function would throw.
    std::function<void()> onExit = [] {};

private:
    void OnEnter() override { *story_ += "+" + Id() + " "; }
    void OnExit() override {
        *story_ += "-" + Id() + " ";
        onExit();
    }
    std::string* story_;
};

class StateMachineByIdTest : public testing::Test, public virtual engine::Tracked {
protected:
    void SetUp() override {
        machine.OnStateEnterEvent.AddListener<&StateMachineByIdTest::Entered>(this);
        machine.OnStateExitEvent.AddListener<&StateMachineByIdTest::Left>(this);
        machine.AddState("a", a);
        machine.AddState("b", b);
        machine.AddState("c", std::make_shared<TestState>(&story));
    }
    void Entered(const std::string& id) { story += "entering " + id + " "; }
    void Left(const std::string& id) { story += "left " + id + " "; }

    std::string story;
    StateMachine machine;
    const std::shared_ptr<TestState> a = std::make_shared<TestState>(&story), b = std::make_shared<TestState>(&story);
};

TEST_F(StateMachineByIdTest, AnnouncesEachStateItLeavesAndEnters) {
    EXPECT_TRUE(machine.GoTo("a"));
    // Going to the current state is refused and leaves no trace in the story.
    EXPECT_FALSE(machine.GoTo("a"));
    a->GoTo("b");
    // The machine's events enclose the states' hooks: entering is announced before OnEnter runs,
    // leaving after OnExit has run.
    EXPECT_EQ(story, "entering a +a -a left a entering b +b ");
}

TEST_F(StateMachineByIdTest, AStateMayRefuseToBeLeft) {
    machine.GoTo("a");
    a->agrees = false;
    EXPECT_FALSE(machine.GoTo("b"));
    EXPECT_EQ(machine.GetCurrentState(), a.get());
    EXPECT_EQ(story, "entering a +a ");
}

TEST_F(StateMachineByIdTest, TheLastRequestCountsWhileAStateIsLeft) {
    machine.GoTo("a");
    // Asks for c while the machine is on its way from a to b. State b is never entered, and a is
    // left only once.
    a->onExit = [&] { machine.GoTo("c"); };
    machine.GoTo("b");
    EXPECT_EQ(story, "entering a +a -a left a entering c +c ");
}

TEST_F(StateMachineByIdTest, RefusesMisuse) {
    // An id and a state may each be registered once: first the id is taken, then the state. The
    // failed attempts leave no "d" behind.
    EXPECT_THROW(machine.AddState("a", std::make_shared<TestState>()), DuplicatedStateIdException);
    EXPECT_THROW(machine.AddState("d", a), DuplicatedStateException);
    EXPECT_THROW(machine.AddState("d", nullptr), engine::ArgumentNullException);
    EXPECT_FALSE(machine.HasState("d"));
    // This state was never added to a machine that it could pass the request to.
    EXPECT_THROW(TestState().GoTo("a"), InvalidStateMachine);
    try {
        machine.GoTo("d");
        ADD_FAILURE();
    } catch (const StateNotFoundException& error) {
        EXPECT_STREQ(error.what(), "d");
    }
}

}  // namespace
}  // namespace KestrowLib::States
