#pragma once

#include <string>

#include "client/core/react/event.h"

namespace KestrowLib {

/// Raised by the app controller at the start, at the transition and at the end of every travel from one scene to
/// another, with the names of the scene left and the one entered.
struct SceneTravel {
    using Event = Kestrow::SDK::React::Event<const std::string&, const std::string&>;
    static inline Event OnTravelStart, OnTravelTransition, OnTravelComplete;
};

}  // namespace KestrowLib
