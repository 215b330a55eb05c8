/*
 * Holds the data of atoms, transitions and states beside the elements made from it. Assets point
 * at one another as the graph does: a state holds its transitions, a transition its atoms and its
 * target state. Builder makes new builders at each call, while the finished element is kept and
 * handed out again, so a field changed after that has no effect on it.
 */
#pragma once

#include "client/base/core/statemachine/data/builders.h"
#include "engine/assets/data_asset.h"

namespace KestrowLib::States {

// Graphs of data states as packaged files. Each names the assets that it refers to by their paths.

class AtomAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<AtomAsset>& type);
    // Overridden where another kind of atom is needed; Atom() and TransitionAsset get their
    // builders through this call.
    virtual std::shared_ptr<AtomBuilder> Builder() const { return std::make_shared<AtomBuilder>(atomName_); }
    /// To be among the inputs of a run. Built when first asked for.
    std::shared_ptr<const States::Atom> Atom();

protected:
    const std::string& AtomName() const { return atomName_; }

private:
    std::string atomName_;
    std::shared_ptr<const States::Atom> atom_;
};

class AtomCounterAsset : public AtomAsset {
public:
    static void Describe(engine::ClassBuilder<AtomCounterAsset>& type);
    std::shared_ptr<AtomBuilder> Builder() const override {
        return std::make_shared<AtomCounterBuilder>(AtomName(), count_);
    }

private:
    // Compared for equality, not as a minimum: with 3 here, a counter of 2 or 4 among the inputs
    // doesn't match.
    int count_ = 0;
};

// States and transitions refer to each other; a shared pointer to the incomplete type is enough
// for target_.
class DataStateAsset;

class TransitionAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<TransitionAsset>& type);
    std::shared_ptr<TransitionBuilder> Builder() const;
    /// Built when first asked for.
    const States::Transition& Transition();

protected:
    virtual std::shared_ptr<TransitionBuilder> MakeBuilder(const std::string& name,
                                                           std::shared_ptr<StateBuilder> target) const = 0;

private:
    std::string transitionName_;
    std::shared_ptr<DataStateAsset> target_;
    // Their order matters to a MatchAllTransitionAsset, which wants them one after another, but
    // not to a SimpleTransitionAsset.
    std::vector<std::shared_ptr<AtomAsset>> atoms_;
    std::shared_ptr<const States::Transition> transition_;
};

class SimpleTransitionAsset : public TransitionAsset {
public:
    static void Describe(engine::ClassBuilder<SimpleTransitionAsset>& type);

protected:
    std::shared_ptr<TransitionBuilder> MakeBuilder(const std::string& name,
                                                   std::shared_ptr<StateBuilder> target) const override;

private:
    // When set, the transition opens for an input that is not among the atoms.
    bool isNegative_ = false;
};

class MatchAllTransitionAsset : public TransitionAsset {
public:
    static void Describe(engine::ClassBuilder<MatchAllTransitionAsset>& type);

protected:
    std::shared_ptr<TransitionBuilder> MakeBuilder(const std::string& name,
                                                   std::shared_ptr<StateBuilder> target) const override;

private:
    // When set, inputs that don't fit are passed over instead of closing the transition.
    bool ignoreUnknown_ = false;
};

/// The graph that begins in this state: `Assets().Load<DataStateAsset>("states/start")->State().Run(atoms, 0, 100)`.
class DataStateAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<DataStateAsset>& type);
    std::shared_ptr<StateBuilder> Builder() const;
    /// Built when first asked for.
    const DataState& State();

private:
    std::string stateName_;
    StateCompletion completion_ = StateCompletion::NotAccepted;
    bool isLoop_ = false;
    // Tried in this order, and the first open one wins, so a narrow transition belongs before a
    // broad one.
    std::vector<std::shared_ptr<TransitionAsset>> transitions_;
    std::shared_ptr<const DataState> state_;
};

}  // namespace KestrowLib::States
