#pragma once

#include "client/base/core/statemachine/data/transition.h"
#include "engine/types/type.h"

namespace KestrowLib::States {

enum class StateCompletion : int { NotAccepted, Accepted, Rejected, NoInputLeft };
std::vector<engine::EnumValue> EnumNames(StateCompletion*);

/// Recognises a series of atoms: from state to state along the first open transition each time, until the inputs, the
/// steps or the ways end. StateBuilder makes the graph, which has no way back to an earlier state.
class DataState : public virtual engine::Tracked, public std::enable_shared_from_this<DataState> {
public:
    struct Result {
        StateCompletion completion;
        std::shared_ptr<const DataState> state;  ///< in which the run ended
        int lastIndex;
    };

    /// A looping state skips the inputs that no transition takes.
    DataState(std::string name, StateCompletion completion, bool isLoop, States::Transitions transitions)
        : name_(std::move(name)), completion_(completion), isLoop_(isLoop), transitions_(std::move(transitions)) {}

    const std::string& StateName() const { return name_; }
    StateCompletion Completion() const { return completion_; }
    bool IsLoop() const { return isLoop_; }
    const States::Transitions& Transitions() const { return transitions_; }
    /// Each transition taken and each input skipped is a step; a negative number sets no limit.
    Result Run(const Atoms& inputs, int index, int steps) const;

private:
    Transition::Result FirstOpen(const Atoms& inputs, int index) const;

    std::string name_;
    StateCompletion completion_;
    bool isLoop_;
    States::Transitions transitions_;
};

}  // namespace KestrowLib::States
