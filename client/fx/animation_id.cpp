/*
 * Turns an animation id into the upper-case name by which a skeleton is searched for it.
 */
#include "client/fx/animation_id.h"

namespace Kestrow::Game::Animation {

std::string_view NameOf(AnimationId id) {
    // The number of an id is the place of its name here, counted from 0: IDLE is at 0, DICEEND1 at
    // 4. A new name must go in at the place of its enumerator, or the ids behind it get a
    // neighbour's name.
    static constexpr std::string_view Names[] = {
        "IDLE",
        "SHINE_BONUS_TEXT",
        "EXPLOSION_BONUS",
        "SP_INTRO_BONUS",
        "DICEEND1",
        "DICEEND2",
        "DICEEND3",
        "DICEEND4",
        "DICEEND5",
        "DICEEND6",
        "DICEFLOATING",
        "DICEROLL",
        "DICEROLLEND1",
        "DICEROLLEND2",
        "DICEROLLEND3",
        "DICEROLLEND4",
        "DICEROLLEND5",
        "DICEROLLEND6",
        "DICESTART",
        "LOOTFILLSTATE",
        "LOOTINSTATE",
        "LOOTOUTSTATE",
        "DIESTATEA",
        "DIESTATEB",
        "ENTERPORTALSTATE",
        "EXITPORTALSTATE",
        "GOALREACHEDSTATE",
        "IDLESTATE",
        "KILLSTATE",
        "MOVELONGDISTANCESTATE",
        "MOVESTATE",
        "SAFESTATEIDLE",
        "SAFESTATEOFF",
        "SAFESTATEON",
        "SELECTEDSTATE",
        "SELECTIONREADYSTATE",
        "UPGRADESTATE",
        "IDLEBREAKSTATE",
    };
    return Names[std::size_t(id)];
}

}  // namespace Kestrow::Game::Animation
