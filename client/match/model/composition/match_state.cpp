/*
 * Gives the match states their names as text and words the error for an invalid one.
 */
#include "client/match/model/composition/match_state.h"

#include "client/base/util/collections/enum_extensions.h"

namespace Kestrow::SDK::Gameplay {

std::vector<engine::EnumValue> EnumNames(MatchState*) {
    // The numbers repeat the enum's order, so a state inserted in the middle shifts all that
    // follow.
    return {{"Invalid", 0}, {"Initialized", 1}, {"PreMatch", 2}, {"InProgress", 3}, {"PostMatch", 4}, {"Aborted", 5}};
}

InvalidMatchStateException::InvalidMatchStateException(MatchState state)
    : EngineException("The MatchState '" + Extensions::EnumExtensions::ToString(state) + "' is invalid!") {}

}  // namespace Kestrow::SDK::Gameplay
