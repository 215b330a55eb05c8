/*
 * Compares atoms by content and not by address, so inputs made apart from a graph still match it.
 */
#include "client/base/core/statemachine/data/atom.h"

#include <algorithm>

namespace KestrowLib::States {

bool AtomCounter::Equals(const Atom& other) const {
    const auto* counter = dynamic_cast<const AtomCounter*>(&other);
    return counter && counter->count_ == count_ && Atom::Equals(other);
}

bool CheckForAtom(const Atom& atom, const Atoms& list) {
    // The order of the two matters: a plain "coin" finds a listed counter "coin", but a counter
    // doesn't find a plain one.
    return std::ranges::any_of(list, [&](const auto& listed) { return atom.Equals(*listed); });
}

}  // namespace KestrowLib::States
