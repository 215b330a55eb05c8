#include "sandbox/game_server/match_pace.h"

#include <numeric>

namespace sandbox {

using std::chrono::milliseconds;

namespace {

milliseconds TimeToWatch(const rules::Movement& movement) {
    const int steps = std::accumulate(movement.values.begin(), movement.values.end(), 0);
    // Short ways are hopped, longer ones are glided along.
    milliseconds time = steps * (steps <= 6 ? milliseconds(310) : milliseconds(130));
    if (movement.Has(rules::SideEffect::Hall)) time = milliseconds(1900);
    if (movement.kills) time += milliseconds(1500);
    return time + milliseconds(500);  // a breath
}

}  // namespace

milliseconds TimeToWatch(const rules::Status& status) {
    switch (status.action) {
        case rules::Action::StartGame:
            return milliseconds(3000);
        case rules::Action::AcceptDice:
            return milliseconds(2000);
        case rules::Action::Move:
            return TimeToWatch(*status.lastMovement);
        default:
            return milliseconds(1000);
    }
}

}  // namespace sandbox
