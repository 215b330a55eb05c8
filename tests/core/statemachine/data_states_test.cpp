/*
 * Tests transitions by themselves, then runs over a small graph of states, then the builders that
 * such a graph is made with. The first two are tables of cases in which inputs are written as
 * short strings and turned into atoms by Read. The results are judged by the state reached and by
 * the index of the next input, since a run can go on from there. The builder tests deal with
 * sharing by name and with graphs that lead back to themselves.
 */
#include <gtest/gtest.h>

#include "client/base/core/statemachine/data/builders.h"

namespace KestrowLib::States {
namespace {

/// "a b c3": plain atoms, and one with a count.
Atoms Read(const std::string& text) {
    Atoms atoms;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::string name(1, text[i]);
        if (name == " ") continue;
        // Takes a single digit as the count and steps over it, so "c3" is one atom c with count 3,
        // while "x10" would be read as x with count 1 and an atom named 0.
        if (i + 1 < text.size() && std::isdigit(text[i + 1]))
            atoms.push_back(std::make_shared<AtomCounter>(name, text[++i] - '0'));
        else
            atoms.push_back(std::make_shared<Atom>(name));
    }
    return atoms;
}

// The cases only ask whether a state came back, so one target serves them all.
const auto End = std::make_shared<DataState>("end", StateCompletion::Accepted, false, Transitions());

TEST(Transitions, OpenForTheirInputs) {
    const struct {
        char kind;  // simple, or match all
        // For a simple transition the flag opens it whatever the input, even at index 5 of a
        // single input. For the other kind it skips inputs that do not match.
        bool flag;
        const char *atoms, *inputs;
        int index;
        bool opens;
        int next;
    } cases[] = {
        {'s', false, "a b", "c b", 1, true, 2},    {'s', false, "a b", "c b", 0, false, 1},
        {'s', false, "", "a", 0, false, 1},        {'s', true, "", "a", 0, true, 1},
        {'s', true, "a", "a", 5, true, 6},         {'s', false, "x3", "x", 0, true, 1},
        {'s', false, "x", "x3", 0, false, 1},      {'s', false, "x x3", "x3", 0, true, 1},
        {'m', false, "a b", "a c", 0, false, 1},   {'m', false, "a b", "c a b", 1, true, 3},
        {'m', false, "", "a", 1, true, 1},         {'m', false, "a b", "a b", 1, false, 1},
        {'m', true, "a b", "b a c b", 0, true, 4}, {'m', true, "a b", "b a c", 1, false, 3},
    };
    // A simple transition opens if one of its atoms fits and moves on by one input either way.
    // Matching all needs the atoms in order: "a b" on "b a c b" skips b, takes a, skips c and
    // takes b, so next is 4. Without the flag it stops at the first input that does not fit, as on
    // "a c" at index 1.
    for (const auto& c : cases) {
        std::unique_ptr<Transition> transition;
        if (c.kind == 's')
            transition = std::make_unique<SimpleTransition>("t", End, c.flag, Read(c.atoms));
        else
            transition = std::make_unique<MatchAllTransition>("t", End, c.flag, Read(c.atoms));
        const auto [state, next] = transition->Eval(Read(c.inputs), c.index);
        EXPECT_EQ(state != nullptr, c.opens) << c.atoms << " on " << c.inputs;
        EXPECT_EQ(next, c.next) << c.atoms << " on " << c.inputs;
    }
}

/// From "start" by a to "middle", from there by b to "won".
std::shared_ptr<StateBuilder> MakeGraph(bool isLoop) {
    // Built from the end to the start, because a transition is given the builder of its target.
    const auto won = std::make_shared<StateBuilder>("won", StateCompletion::Accepted);
    const auto middle = std::make_shared<StateBuilder>("middle", StateCompletion::Rejected);
    const auto start = std::make_shared<StateBuilder>("start");
    start->AddTransition(std::make_shared<SimpleTransitionBuilder>("begin", middle))
        ->AddAtom(std::make_shared<AtomBuilder>("a"));
    // AddTransition returns the transition, so the atom that follows belongs to it and not to the
    // state.
    middle->SetIsLoop(isLoop)
        ->AddTransition(std::make_shared<SimpleTransitionBuilder>("finish", won))
        ->AddAtom(std::make_shared<AtomBuilder>("b"));
    return start;
}

TEST(DataStates, RunUntilInputsStepsOrWaysEnd) {
    const struct {
        bool isLoop;
        const char* inputs;
        int index, steps;
        StateCompletion completion;
        const char* state;
        int last;
    } cases[] = {
        {false, "a b c", 0, -1, StateCompletion::Accepted, "won", 2},
        {false, "a c b", 0, -1, StateCompletion::Rejected, "middle", 1},
        {true, "a c c b", 0, -1, StateCompletion::Accepted, "won", 4},
        {true, "a c c c c", 0, 3, StateCompletion::NoInputLeft, "middle", 3},
        {true, "a c", 0, 9, StateCompletion::Rejected, "middle", 2},
        {false, "a", 1, 9, StateCompletion::NotAccepted, "start", 1},
        {false, "a", -1, 9, StateCompletion::NotAccepted, "start", -1},
    };
    // With the loop, "a c c b" waits in middle through both c and reaches won at 4; without it the
    // first c ends the run at 1. If the inputs run out, the state's own completion is reported,
    // but a step limit of 3 gives NoInputLeft even with inputs remaining. An index outside the
    // inputs comes back unchanged.
    for (const auto& c : cases) {
        const auto result = MakeGraph(c.isLoop)->Build()->Run(Read(c.inputs), c.index, c.steps);
        EXPECT_EQ(result.completion, c.completion) << c.inputs;
        EXPECT_EQ(result.state->StateName(), c.state) << c.inputs;
        EXPECT_EQ(result.lastIndex, c.last) << c.inputs;
    }
}

TEST(Builders, ShareElementsByNameWithinAScope) {
    AtomBuilder a("a"), again("a"), apart("a");
    AtomCounterBuilder two("n", 2), three("n", 3), clash("a", 1);
    {
        // While the scope lives, builders with the same name give the same atom, even if their
        // counts differ. A name already taken by a plain atom can not become a counter.
        const StateBuilderContext scope;
        EXPECT_EQ(a.Build(), again.Build());
        EXPECT_EQ(two.Build(), three.Build());
        EXPECT_THROW(clash.Build(), engine::EngineException);
    }
    EXPECT_EQ(StateBuilderContext::Current(), nullptr);
    // With the scope gone, equal names give separate atoms, and building leaves no scope behind.
    EXPECT_NE(a.Build(), apart.Build());
    EXPECT_EQ(StateBuilderContext::Current(), nullptr);
}

TEST(Builders, RefuseAGraphThatLeadsBack) {
    const auto state = std::make_shared<StateBuilder>("again");
    // Points at the state without owning it. An owning pointer would close a ring of state,
    // transition and state that is never freed.
    const auto weak = std::shared_ptr<StateBuilder>(state.get(), [](StateBuilder*) {});
    state->AddTransition(std::make_shared<MatchAllTransitionBuilder>("back", weak));
    EXPECT_THROW(state->Build(), engine::EngineException);
    // The failed build must also clear its scope, or later builds would share elements with it.
    EXPECT_EQ(StateBuilderContext::Current(), nullptr);
}

}  // namespace
}  // namespace KestrowLib::States
