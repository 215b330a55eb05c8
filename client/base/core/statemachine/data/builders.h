#pragma once

#include "client/base/core/statemachine/data/data_state.h"
#include "client/base/core/statemachine/data/state_builder_context.h"

namespace KestrowLib::States {

/// Builds one element of a graph of data states, once. Builders refer to one another by shared pointers and may say the
/// same name several times:
///   auto won = std::make_shared<StateBuilder>("won", StateCompletion::Accepted);
///   auto start = std::make_shared<StateBuilder>("start");
///   start->AddTransition(std::make_shared<SimpleTransitionBuilder>("win", won))
///        ->AddAtom(std::make_shared<AtomBuilder>("goal"));
///   start->Build()->Run(atoms, 0, 100);
template <class Element>
class EntityBuilder : public virtual engine::Tracked {
public:
    explicit EntityBuilder(std::string name) : name_(std::move(name)) {}

    /// In the current scope, or in one of its own when there is none. Throws when the element leads back to itself.
    std::shared_ptr<const Element> Build();

protected:
    /// Whether an element that was built under this name before will do.
    virtual bool Accepts(const Element&) const { return true; }
    virtual std::shared_ptr<const Element> BuildEntity(const std::string& name) = 0;

private:
    std::string name_;
    std::shared_ptr<const Element> built_;
    bool isBuilding_ = false;
};

class AtomBuilder : public EntityBuilder<Atom> {
public:
    using EntityBuilder::EntityBuilder;

protected:
    bool Accepts(const Atom& atom) const override;
    std::shared_ptr<const Atom> BuildEntity(const std::string& name) override;
};

class AtomCounterBuilder : public AtomBuilder {
public:
    AtomCounterBuilder(std::string name, int count) : AtomBuilder(std::move(name)), count_(count) {}

protected:
    bool Accepts(const Atom& atom) const override;
    std::shared_ptr<const Atom> BuildEntity(const std::string& name) override;

private:
    int count_;
};

class StateBuilder;

class TransitionBuilder : public EntityBuilder<Transition> {
public:
    TransitionBuilder(std::string name, std::shared_ptr<StateBuilder> target)
        : EntityBuilder(std::move(name)), target_(std::move(target)) {}

    TransitionBuilder* AddAtom(std::shared_ptr<AtomBuilder> atom);

protected:
    Atoms BuildAtoms() const;
    std::shared_ptr<const DataState> BuildTarget() const;

private:
    std::shared_ptr<StateBuilder> target_;
    std::vector<std::shared_ptr<AtomBuilder>> atoms_;
};

/// For SimpleTransition and MatchAllTransition, each with its flag.
template <class Kind>
class TransitionBuilderOf : public TransitionBuilder {
public:
    TransitionBuilderOf(std::string name, std::shared_ptr<StateBuilder> target, bool flag = false)
        : TransitionBuilder(std::move(name), std::move(target)), flag_(flag) {}

protected:
    bool Accepts(const Transition& transition) const override { return dynamic_cast<const Kind*>(&transition); }
    std::shared_ptr<const Transition> BuildEntity(const std::string& name) override {
        Atoms atoms = BuildAtoms();
        return std::make_shared<Kind>(name, BuildTarget(), flag_, std::move(atoms));
    }

private:
    bool flag_;
};
using SimpleTransitionBuilder = TransitionBuilderOf<SimpleTransition>;
using MatchAllTransitionBuilder = TransitionBuilderOf<MatchAllTransition>;

class StateBuilder : public EntityBuilder<DataState> {
public:
    explicit StateBuilder(std::string name, StateCompletion completion = StateCompletion::NotAccepted)
        : EntityBuilder(std::move(name)), completion_(completion) {}

    TransitionBuilder* AddTransition(std::shared_ptr<TransitionBuilder> transition);
    StateBuilder* SetIsLoop(bool isLoop);

protected:
    std::shared_ptr<const DataState> BuildEntity(const std::string& name) override;

private:
    StateCompletion completion_;
    bool isLoop_ = false;
    std::vector<std::shared_ptr<TransitionBuilder>> transitions_;
};

}  // namespace KestrowLib::States
