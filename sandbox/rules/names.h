#pragma once

#include <string_view>

#include "sandbox/rules/match.h"

namespace sandbox::rules {

/// What clients know these by.
std::string_view NameOf(SquareType type);
std::string_view NameOf(SideEffect effect);
std::string_view NameOf(State state);
std::string_view NameOf(Action action);
std::string_view NameOf(EndTurnReason reason);

}  // namespace sandbox::rules
