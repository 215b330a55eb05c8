#include "client/base/core/statemachine/state_machine_async.h"

#include <gtest/gtest.h>

#include "client/base/core/statemachine/exceptions.h"

namespace Kestrow::SDK::StateMachine {
namespace {

class TestState : public StateAsync {
public:
    TestState(char name, std::string& story) : name_(name), story_(story) {}
    void Dispose() override { Tell('x'); }

    std::function<void()> onExecute = [] {}, onFinish = [] {};

private:
    void OnExecute() override {
        Tell('+');
        onExecute();
    }
    void OnExecuteWith(const std::any& data) override { Tell(std::any_cast<char>(data)); }
    void OnFinish() override {
        Tell('-');
        onFinish();
    }
    void Tell(char event) { story_ += {event, name_, ' '}; }

    char name_;
    std::string& story_;
};

class InstantState : public StateAsync {
    void OnExecute() override { ForceInstantCompletion(); }
    void OnFinish() override { ADD_FAILURE(); }
};

class StateMachineAsyncTest : public testing::Test {
protected:
    std::shared_ptr<TestState> Make(char name) { return std::make_shared<TestState>(name, story); }

    std::string story;
    const std::shared_ptr<TestState> a = Make('a'), b = Make('b'), c = Make('c');
    StateMachineAsync machine;
};

TEST_F(StateMachineAsyncTest, FinishesTheRunningStateBeforeTheNextRuns) {
    machine.Add({a, b}).Add(c);
    const auto first = machine.Change(a.get(), false);
    EXPECT_FALSE(a->IsCompleted());
    first.OnDone([&] { story += "done "; });
    const auto second = machine.Change(b.get(), '7', false);
    EXPECT_EQ(story, "+a -a done 7b ");
    EXPECT_EQ(second.Status(), engine::TaskStatus::Pending);
    EXPECT_TRUE(machine.Change(b.get(), false).IsDone());
    machine.Change(b.get(), true);
    EXPECT_EQ(second.Status(), engine::TaskStatus::Succeeded);
    EXPECT_EQ(story, "+a -a done 7b -b +b ");
}

TEST_F(StateMachineAsyncTest, DoesNotFinishACompletedState) {
    const auto instant = std::make_shared<InstantState>();
    machine.Add({instant, a});
    EXPECT_FALSE(instant->IsCompleted());
    EXPECT_TRUE(machine.Change(instant.get(), false).IsDone());
    machine.Change(a.get(), false);
    EXPECT_EQ(machine.CurrentState(), a.get());
}

TEST_F(StateMachineAsyncTest, StopsAndClears) {
    machine.Stop(true);
    machine.Add({a, b});
    machine.Change(a.get(), false);
    machine.Stop(false);
    EXPECT_EQ(machine.CurrentState(), nullptr);
    machine.Change(b.get(), false);
    machine.DisposeCurrent();
    EXPECT_EQ(machine.CurrentState(), nullptr);
    machine.Change(b.get(), false);
    machine.Clear();
    EXPECT_EQ(story, "+a -a +b xb +b -b xb ");
    EXPECT_THROW(machine.Change(a.get(), false), StateNotFoundException);
}

TEST_F(StateMachineAsyncTest, KeepsOrderWhenStatesAskForChanges) {
    machine.Add({a, b, c});
    a->onExecute = [&] { machine.Change(b.get(), false); };
    EXPECT_TRUE(machine.Change(a.get(), false).IsDone());
    EXPECT_EQ(story, "+a -a +b ");
    b->onFinish = [&] { machine.Change(c.get(), false); };
    machine.Change(a.get(), false);
    EXPECT_EQ(story, "+a -a +b -b +c ");
    c->onFinish = [&] { machine.Clear(); };
    EXPECT_TRUE(machine.Change(b.get(), false).IsDone());
    EXPECT_EQ(machine.CurrentState(), nullptr);
}

TEST_F(StateMachineAsyncTest, AStateThatStartsItselfAnewEndsItsFirstRun) {
    machine.Add(a);
    a->onExecute = [&] { machine.Change(a.get(), '2', true); };
    EXPECT_EQ(machine.Change(a.get(), false).Status(), engine::TaskStatus::Succeeded);
    EXPECT_EQ(story, "+a -a 2a ");
    EXPECT_FALSE(a->IsCompleted());
}

TEST_F(StateMachineAsyncTest, StatesOfOneClassShareAnId) {
    EXPECT_EQ(a->Id(), b->Id());
    EXPECT_NE(a->Id(), InstantState().Id());
}

}  // namespace
}  // namespace Kestrow::SDK::StateMachine
