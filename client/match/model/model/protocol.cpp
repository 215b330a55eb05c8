#include "client/match/model/model/protocol.h"

namespace TandrelRudivirod::Domain::Models::Enums {
namespace {

/// Numbered from 0 on.
std::vector<engine::EnumValue> Number(std::initializer_list<const char*> names) {
    std::vector<engine::EnumValue> values;
    for (const char* name : names) values.push_back({name, std::int64_t(values.size())});
    return values;
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(SquareType*) {
    return Number({"TERRITORY", "HALL", "HOME", "CORRIDOR", "END"});
}

std::vector<engine::EnumValue> EnumNames(MovementSideEffect*) {
    return Number({"BLOCKED_HOME", "BLOCKED_END", "BLOCKED_SQUARE", "ARRIVED_TO_END", "HALL", "BRIDGE", "REMOVE_BRIDGE",
                   "KILL", "ENTER_CORRIDOR", "MOVE_TO_SAFE", "SAFE_TO_SAFE", "SUICIDE", "BLOCK_SQUARE",
                   "REMOVE_BLOCK_SQUARE"});
}

std::vector<engine::EnumValue> EnumNames(GameStateType*) {
    return Number({"NEW_GAME", "PREPARING_MOVE", "MOVING", "END_TURN", "FINISH"});
}

std::vector<engine::EnumValue> EnumNames(GameActionType*) {
    return Number({"ADD_PLAYER", "REMOVE_PLAYER", "START_GAME", "ROLL_DICE", "POWER_UP", "ACCEPT_DICE", "MOVE",
                   "NEXT_TURN", "END_TURN"});
}

std::vector<engine::EnumValue> EnumNames(EndTurnReason*) { return Number({"NONE", "NO_MOVEMENTS", "MAX_DICES_RULE"}); }

}  // namespace TandrelRudivirod::Domain::Models::Enums
