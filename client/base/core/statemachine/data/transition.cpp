/*
 * Decides whether a transition is open at an index: a result with a state means yes and tells
 * where reading goes on, while a null state means no.
 */
#include "client/base/core/statemachine/data/transition.h"

#include "client/base/core/extensions/ranges.h"

namespace KestrowLib::States {

Transition::Result SimpleTransition::Eval(const Atoms& inputs, int index) const {
    const bool isListed =
        Extensions::MiscExt::InRange(inputs, index) && CheckForAtom(*inputs[std::size_t(index)], ListedAtoms());
    // With "goal" listed and "miss" read, false != true opens a negative transition, and false !=
    // false keeps a plain one closed.
    return {isListed != isNegative_ ? Target() : nullptr, index + 1};
}

Transition::Result MatchAllTransition::Eval(const Atoms& inputs, int index) const {
    const Atoms& wanted = ListedAtoms();
    // Too few inputs are left to match: 2 wanted at index 3 of 4 gives 5 > 4. With nothing wanted,
    // the transition opens without using an input.
    if (index < 0 || index + int(wanted.size()) > int(inputs.size())) return {nullptr, index};
    std::size_t matched = 0;
    for (; matched < wanted.size() && index < int(inputs.size()); ++index) {
        if (inputs[std::size_t(index)]->Equals(*wanted[matched]))
            ++matched;
        else if (!ignoreUnknown_)
            return {nullptr, index};
    }
    // With a, b wanted and a, x, b read from 0, ignoring unknown inputs ends with matched 2 and
    // index 3; otherwise x at 1 has closed it.
    return {matched == wanted.size() ? Target() : nullptr, index};
}

}  // namespace KestrowLib::States
