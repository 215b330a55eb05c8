#include "client/match_ui/seat_look.h"

namespace TandrelRudivirod::Presentation {

const SeatLook& SeatLook::Of(int zone) {
    using engine::Color;
    static const SeatLook Looks[] = {
        {"red", Color::Hex(0xE5484D), Color::Hex(0xB4232B), Color::Hex(0xFBD5D3)},
        {"blue", Color::Hex(0x3E7BFA), Color::Hex(0x2451B8), Color::Hex(0xD3E0FE)},
        {"yellow", Color::Hex(0xF7B32B), Color::Hex(0xC58307), Color::Hex(0xFDEBC4)},
        {"green", Color::Hex(0x2FB574), Color::Hex(0x1B8551), Color::Hex(0xCDEFDC)},
    };
    return Looks[(zone % 4 + 4) % 4];
}

}  // namespace TandrelRudivirod::Presentation
