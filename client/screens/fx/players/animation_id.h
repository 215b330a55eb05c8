#pragma once

#include <string_view>
#include <vector>

#include "engine/types/type.h"

namespace Kestrow::Game::Animation {

#define ANIMATION_IDS                                                                                              \
    IDLE, SHINE_BONUS_TEXT, EXPLOSION_BONUS, SP_INTRO_BONUS, DICEEND1, DICEEND2, DICEEND3, DICEEND4, DICEEND5,     \
        DICEEND6, DICEFLOATING, DICEROLL, DICEROLLEND1, DICEROLLEND2, DICEROLLEND3, DICEROLLEND4, DICEROLLEND5,    \
        DICEROLLEND6, DICESTART, LOOTFILLSTATE, LOOTINSTATE, LOOTOUTSTATE, DIESTATEA, DIESTATEB, ENTERPORTALSTATE, \
        EXITPORTALSTATE, GOALREACHEDSTATE, IDLESTATE, KILLSTATE, MOVELONGDISTANCESTATE, MOVESTATE, SAFESTATEIDLE,  \
        SAFESTATEOFF, SAFESTATEON, SELECTEDSTATE, SELECTIONREADYSTATE, UPGRADESTATE, IDLEBREAKSTATE

/// The animations that pawns, dice and popups are asked for. Their numbers are stored in data.
enum class AnimationId { ANIMATION_IDS };
std::vector<engine::EnumValue> EnumNames(AnimationId*);

/// "DICEROLLEND3": also the name of the animation in its skeleton or timeline, whatever the case there.
std::string_view NameOf(AnimationId id);

}  // namespace Kestrow::Game::Animation
