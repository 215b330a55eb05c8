#include "client/match/ui/seat_look.h"

namespace TandrelRudivirod::Presentation {

const SeatLook& SeatLook::Of(int zone) {
    static const SeatLook Looks[] = {{"red"}, {"blue"}, {"yellow"}, {"green"}};
    return Looks[(zone % 4 + 4) % 4];
}

}  // namespace TandrelRudivirod::Presentation
