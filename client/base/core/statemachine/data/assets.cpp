/*
 * Turns loaded assets into the graph that a run walks. State, Transition and Atom go through
 * Builder, which makes new builders for the asset and for whatever it leads to; Build then makes
 * the elements, and the asset keeps its own. An asset reached by two ways gets two builders, and
 * these yield one element because builders look up names in the scope they share.
 */
#include "client/base/core/statemachine/data/assets.h"

#include "engine/types/type_of.h"

namespace KestrowLib::States {
namespace {

/// Throws for an asset that the file names but that isn't there.
template <class Asset>
Asset& Required(const std::shared_ptr<Asset>& asset, const engine::DataAsset& user) {
    if (asset) return *asset;
    throw engine::EngineException("'" + user.Name() + "' names a missing " + engine::ShortTypeName(typeid(Asset)));
}

}  // namespace

void AtomAsset::Describe(engine::ClassBuilder<AtomAsset>& type) {
    type.Base<DataAsset>().Field("atomName", &AtomAsset::atomName_);
}

std::shared_ptr<const States::Atom> AtomAsset::Atom() {
    // Outside a scope, this Build knows nothing of the atoms in finished graphs, so the result may
    // be another object than a graph's atom of that name. Matching still works because Equals
    // compares contents.
    if (!atom_) atom_ = Builder()->Build();
    return atom_;
}

void AtomCounterAsset::Describe(engine::ClassBuilder<AtomCounterAsset>& type) {
    type.Base<AtomAsset>().Field("count", &AtomCounterAsset::count_);
}

void TransitionAsset::Describe(engine::ClassBuilder<TransitionAsset>& type) {
    type.Base<DataAsset>()
        .Field("transitionName", &TransitionAsset::transitionName_)
        .Field("target", &TransitionAsset::target_)
        .Field("atoms", &TransitionAsset::atoms_);
}

std::shared_ptr<TransitionBuilder> TransitionAsset::Builder() const {
    // The builders of everything behind the target are made first; the atoms of this transition
    // follow.
    auto builder = MakeBuilder(transitionName_, Required(target_, *this).Builder());
    for (const auto& atom : atoms_) builder->AddAtom(Required(atom, *this).Builder());
    return builder;
}

const States::Transition& TransitionAsset::Transition() {
    // The element stays alive behind the returned reference through transition_, so callers must
    // not keep the reference longer than the asset.
    if (!transition_) transition_ = Builder()->Build();
    return *transition_;
}

void SimpleTransitionAsset::Describe(engine::ClassBuilder<SimpleTransitionAsset>& type) {
    type.Base<TransitionAsset>().Field("IsNegative", &SimpleTransitionAsset::isNegative_);
}

std::shared_ptr<TransitionBuilder> SimpleTransitionAsset::MakeBuilder(const std::string& name,
                                                                      std::shared_ptr<StateBuilder> target) const {
    return std::make_shared<SimpleTransitionBuilder>(name, std::move(target), isNegative_);
}

void MatchAllTransitionAsset::Describe(engine::ClassBuilder<MatchAllTransitionAsset>& type) {
    type.Base<TransitionAsset>().Field("IgnoreUnknown", &MatchAllTransitionAsset::ignoreUnknown_);
}

std::shared_ptr<TransitionBuilder> MatchAllTransitionAsset::MakeBuilder(const std::string& name,
                                                                        std::shared_ptr<StateBuilder> target) const {
    return std::make_shared<MatchAllTransitionBuilder>(name, std::move(target), ignoreUnknown_);
}

void DataStateAsset::Describe(engine::ClassBuilder<DataStateAsset>& type) {
    type.Base<DataAsset>()
        .Field("stateName", &DataStateAsset::stateName_)
        .Field("completion", &DataStateAsset::completion_)
        .Field("isLoop", &DataStateAsset::isLoop_)
        .Field("transitions", &DataStateAsset::transitions_);
}

// Names identify states within a scope: two state assets with the same stateName in one graph end
// up as whichever is built first.
std::shared_ptr<StateBuilder> DataStateAsset::Builder() const {
    auto builder = std::make_shared<StateBuilder>(stateName_, completion_);
    builder->SetIsLoop(isLoop_);
    for (const auto& transition : transitions_) builder->AddTransition(Required(transition, *this).Builder());
    return builder;
}

const DataState& DataStateAsset::State() {
    // Run needs its state to be owned by a shared pointer, which state_ provides.
    if (!state_) state_ = Builder()->Build();
    return *state_;
}

}  // namespace KestrowLib::States
