#pragma once

#include <string>

namespace TandrelRudivirod::Presentation {

/// How a seat is told from the others: by colour and by emblem. The colours themselves are in "colors/players".
struct SeatLook {
    std::string name;  ///< the part of the sprites' names: "panel_red", "emblem_red"

    /// By zone, in the order of play.
    static const SeatLook& Of(int zone);
};

}  // namespace TandrelRudivirod::Presentation
