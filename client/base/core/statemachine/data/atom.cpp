#include "client/base/core/statemachine/data/atom.h"

namespace KestrowLib::States {

bool AtomCounter::Equals(const Atom& other) const {
    const auto* counter = dynamic_cast<const AtomCounter*>(&other);
    return counter && counter->count_ == count_ && Atom::Equals(other);
}

}  // namespace KestrowLib::States
