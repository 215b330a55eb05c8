#pragma once

#include <string>

namespace TandrelRudivirod::Presentation {

/// How a seat is told from the others: by colour and by emblem. The colours themselves are in "colors/players".
struct SeatLook {
    std::string name;  ///< the part of the sprites' names: "panel_red", "emblem_red"

    /// By zone, in the order of play.
    static const SeatLook& Of(int zone);
    /// Where a zone lies for the player at this device: 0 lower left, then 1, 2 and 3 counter-clockwise. The zones
    /// follow each other in the direction of play.
    static int PlaceOf(int zone, int localZone, bool isClockwise) {
        const int steps = zone - (localZone < 0 ? 0 : localZone);
        return ((isClockwise ? -steps : steps) % 4 + 4) % 4;
    }
};

}  // namespace TandrelRudivirod::Presentation
