/*
 * Walks a graph of states over a list of inputs. Run carries the current state and index along and
 * asks FirstOpen at each step; the states themselves don't change, so one graph serves several
 * runs.
 */
#include "client/base/core/statemachine/data/data_state.h"

#include "client/base/core/extensions/ranges.h"

namespace KestrowLib::States {

// The numbers have to follow the order of StateCompletion in the header.
std::vector<engine::EnumValue> EnumNames(StateCompletion*) {
    return {{"NotAccepted", 0}, {"Accepted", 1}, {"Rejected", 2}, {"NoInputLeft", 3}};
}

DataState::Result DataState::Run(const Atoms& inputs, int index, int steps) const {
    std::shared_ptr<const DataState> state = shared_from_this();
    for (; Extensions::MiscExt::InRange(inputs, index) && !state->transitions_.empty(); --steps) {
        // Looked at only when there is more to do: if the last allowed step reaches a state
        // without transitions, that state's own completion is returned.
        if (steps == 0) return {StateCompletion::NoInputLeft, state, index};
        if (const auto taken = state->FirstOpen(inputs, index); taken.state) {
            state = taken.state;
            index = taken.nextIndex;
        } else if (state->isLoop_) {
            ++index;
        } else {
            break;
        }
    }
    return {state->completion_, state, index};
}

Transition::Result DataState::FirstOpen(const Atoms& inputs, int index) const {
    for (const auto& transition : transitions_)
        if (auto result = transition->Eval(inputs, index); result.state) return result;
    // Gives back the index it got, since a transition that failed may have moved past some inputs.
    return {nullptr, index};
}

}  // namespace KestrowLib::States
