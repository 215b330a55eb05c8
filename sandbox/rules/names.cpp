#include "sandbox/rules/names.h"

namespace sandbox::rules {
namespace {

template <class Enum, std::size_t Count>
std::string_view Name(const std::string_view (&names)[Count], Enum value) {
    return names[static_cast<std::size_t>(value)];
}

constexpr std::string_view kSquareTypes[] = {"TERRITORY", "HALL", "HOME", "CORRIDOR", "END"};
constexpr std::string_view kSideEffects[] = {"ARRIVED_TO_END", "HALL",           "BRIDGE",       "REMOVE_BRIDGE",
                                             "KILL",           "ENTER_CORRIDOR", "MOVE_TO_SAFE", "SAFE_TO_SAFE"};
constexpr std::string_view kStates[] = {"NEW_GAME", "PREPARING_MOVE", "MOVING", "END_TURN", "FINISH"};
constexpr std::string_view kActions[] = {"ADD_PLAYER",  "REMOVE_PLAYER", "START_GAME",
                                         "ACCEPT_DICE", "MOVE",          "END_TURN"};
constexpr std::string_view kEndTurnReasons[] = {"NONE", "NO_MOVEMENTS", "MAX_DICES_RULE"};

}  // namespace

std::string_view NameOf(SquareType type) { return Name(kSquareTypes, type); }
std::string_view NameOf(SideEffect effect) { return Name(kSideEffects, effect); }
std::string_view NameOf(State state) { return Name(kStates, state); }
std::string_view NameOf(Action action) { return Name(kActions, action); }
std::string_view NameOf(EndTurnReason reason) { return Name(kEndTurnReasons, reason); }

}  // namespace sandbox::rules
