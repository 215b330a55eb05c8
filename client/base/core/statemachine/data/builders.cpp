/*
 * Makes the elements of a graph from the far end back: a state builds its transitions, each
 * transition its atoms and then its target, and only then is the element itself created. Build
 * returns the builder's earlier result, else an accepted element of that name from the current
 * frame, else a new one that it adds to the frame. Atoms and transitions have to be added before
 * Build, as later additions are not seen.
 */
#include "client/base/core/statemachine/data/builders.h"

#include <optional>

#include "client/base/util/collections/type_extensions.h"

namespace KestrowLib::States {

using Kestrow::SDK::Extensions::TypeExtensions::IsA;

template <class Element>
std::shared_ptr<const Element> EntityBuilder<Element>::Build() {
    if (built_) return built_;
    // BuildEntity is still running further up the stack. An element is made after everything it
    // leads to, so a cycle could never finish.
    if (isBuilding_) throw engine::EngineException("'" + name_ + "' leads back to itself");
    std::optional<StateBuilderContext> ownScope;
    // The outermost Build opens the scope and the nested ones share it until that Build returns.
    if (!StateBuilderContext::Current()) ownScope.emplace();
    StateBuilderContextFrame& frame = *StateBuilderContext::Current();

    // An element that isn't accepted is not replaced: Add below throws because the name is taken.
    if (auto known = frame.template TryGet<Element>(name_); known && Accepts(*known)) return built_ = known;
    // Resets the flag even when BuildEntity throws, so that a second try isn't mistaken for a
    // cycle.
    const struct Scope {
        bool& flag;
        ~Scope() { flag = false; }
    } scope{isBuilding_ = true};
    auto element = BuildEntity(name_);
    frame.Add(name_, element);
    return built_ = element;
}

// The header only declares Build, so other units link against these three.
template class EntityBuilder<Atom>;
template class EntityBuilder<Transition>;
template class EntityBuilder<DataState>;

bool AtomBuilder::Accepts(const Atom& atom) const { return IsA<Atom>(atom, true); }

std::shared_ptr<const Atom> AtomBuilder::BuildEntity(const std::string& name) { return std::make_shared<Atom>(name); }

bool AtomCounterBuilder::Accepts(const Atom& atom) const { return IsA<AtomCounter>(atom); }

std::shared_ptr<const Atom> AtomCounterBuilder::BuildEntity(const std::string& name) {
    return std::make_shared<AtomCounter>(name, count_);
}

TransitionBuilder* TransitionBuilder::AddAtom(std::shared_ptr<AtomBuilder> atom) {
    atoms_.push_back(std::move(atom));
    return this;
}

Atoms TransitionBuilder::BuildAtoms() const {
    Atoms atoms;
    for (const auto& atom : atoms_) atoms.push_back(atom->Build());
    return atoms;
}

std::shared_ptr<const DataState> TransitionBuilder::BuildTarget() const { return target_->Build(); }

TransitionBuilder* StateBuilder::AddTransition(std::shared_ptr<TransitionBuilder> transition) {
    transitions_.push_back(std::move(transition));
    return transitions_.back().get();
}

StateBuilder* StateBuilder::SetIsLoop(bool isLoop) {
    isLoop_ = isLoop;
    return this;
}

std::shared_ptr<const DataState> StateBuilder::BuildEntity(const std::string& name) {
    Transitions transitions;
    for (const auto& transition : transitions_) transitions.push_back(transition->Build());
    return std::make_shared<DataState>(name, completion_, isLoop_, std::move(transitions));
}

}  // namespace KestrowLib::States
