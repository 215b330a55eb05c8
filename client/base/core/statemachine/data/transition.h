#pragma once

#include "client/base/core/statemachine/data/atom.h"

namespace KestrowLib::States {

class DataState;

/// The way from one data state to another, open for certain inputs.
class Transition : public virtual engine::Tracked {
public:
    struct Result {
        std::shared_ptr<const DataState> state;  ///< none: this way is closed
        int nextIndex;
    };

    Transition(std::string name, std::shared_ptr<const DataState> target, Atoms atoms)
        : name_(std::move(name)), target_(std::move(target)), atoms_(std::move(atoms)) {}

    const std::string& TransitionName() const { return name_; }
    const std::shared_ptr<const DataState>& Target() const { return target_; }
    const Atoms& ListedAtoms() const { return atoms_; }
    /// Tries the inputs from this position on.
    virtual Result Eval(const Atoms& inputs, int index) const = 0;

private:
    std::string name_;
    std::shared_ptr<const DataState> target_;
    Atoms atoms_;
};

using Transitions = std::vector<std::shared_ptr<const Transition>>;

/// Takes one input that is among its atoms, or one that isn't.
class SimpleTransition : public Transition {
public:
    SimpleTransition(std::string name, std::shared_ptr<const DataState> target, bool isNegative, Atoms acceptable)
        : Transition(std::move(name), std::move(target), std::move(acceptable)), isNegative_(isNegative) {}

    Result Eval(const Atoms& inputs, int index) const override;

private:
    bool isNegative_;
};

/// Takes all of its atoms in their order, with others in between when it ignores unknown ones.
class MatchAllTransition : public Transition {
public:
    MatchAllTransition(std::string name, std::shared_ptr<const DataState> target, bool ignoreUnknown, Atoms toMatch)
        : Transition(std::move(name), std::move(target), std::move(toMatch)), ignoreUnknown_(ignoreUnknown) {}

    Result Eval(const Atoms& inputs, int index) const override;

private:
    bool ignoreUnknown_;
};

}  // namespace KestrowLib::States
