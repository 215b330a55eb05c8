#pragma once

#include <vector>

#include "engine/types/type.h"

// The words of the match protocol. The server sends them by name.

namespace TandrelRudivirod::Domain::Models {

inline namespace Enums {

enum class SquareType { TERRITORY, HALL, HOME, CORRIDOR, END };

/// What a movement does besides moving. The pawns play these in the order in which they are listed.
enum class MovementSideEffect {
    BLOCKED_HOME,
    BLOCKED_END,
    BLOCKED_SQUARE,
    ARRIVED_TO_END,
    HALL,
    BRIDGE,
    REMOVE_BRIDGE,
    KILL,
    ENTER_CORRIDOR,
    MOVE_TO_SAFE,
    SAFE_TO_SAFE,
    SUICIDE,
    BLOCK_SQUARE,
    REMOVE_BLOCK_SQUARE
};

/// Where the server stands in the match.
enum class GameStateType { NEW_GAME, PREPARING_MOVE, MOVING, END_TURN, FINISH };

/// What the server did last.
enum class GameActionType {
    ADD_PLAYER,
    REMOVE_PLAYER,
    START_GAME,
    ROLL_DICE,
    POWER_UP,
    ACCEPT_DICE,
    MOVE,
    NEXT_TURN,
    END_TURN
};

enum class EndTurnReason { NONE, NO_MOVEMENTS, MAX_DICES_RULE };

std::vector<engine::EnumValue> EnumNames(SquareType*);
std::vector<engine::EnumValue> EnumNames(MovementSideEffect*);
std::vector<engine::EnumValue> EnumNames(GameStateType*);
std::vector<engine::EnumValue> EnumNames(GameActionType*);
std::vector<engine::EnumValue> EnumNames(EndTurnReason*);

}  // namespace Enums

}  // namespace TandrelRudivirod::Domain::Models
