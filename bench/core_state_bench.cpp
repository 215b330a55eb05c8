/*
 * Times a change of state in the plain state machine and in the asynchronous one. Both benchmarks
 * fill a machine with the same number of states and then walk through them in a ring, so that each
 * change leads to another state than the one before.
 */
#include <benchmark/benchmark.h>

#include "client/base/core/statemachine/state_data_holder.h"
#include "client/base/core/statemachine/state_machine.h"
#include "client/base/core/statemachine/state_machine_async.h"

namespace {

using namespace Kestrow::SDK::StateMachine;

constexpr int StateCount = 11;  // as many as a pawn and the turn flow have

void ChangeState(benchmark::State& run) {
    struct PawnState : StateDataHolder<int> {};
    StateMachine machine;
    States states;
    for (int i = 0; i < StateCount; ++i) states.push_back(std::make_shared<PawnState>());
    machine.Add(states);
    machine.Start(states[0].get());
    std::size_t next = 0;
    // The index is raised before use: the first change goes from state 0 to 1, the tenth to 10,
    // and the eleventh back to 0, as 11 % 11 is 0.
    for (auto _ : run) machine.Change(states[++next % StateCount].get(), true);
}
BENCHMARK(ChangeState);

void ChangeStateAsync(benchmark::State& run) {
    struct TurnState : StateAsync {};
    StateMachineAsync machine;
    StatesAsync states;
    for (int i = 0; i < StateCount; ++i) states.push_back(std::make_shared<TurnState>());
    machine.Add(states);
    std::size_t next = 0;
    for (auto _ : run) machine.Change(states[++next % StateCount].get(), true);
}
BENCHMARK(ChangeStateAsync);

}  // namespace
