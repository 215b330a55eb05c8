#include "client/features/lobby/doors.h"
#include "sandbox/goods/goods.h"
#include "tests/lost_answers/deeds.h"

namespace lost_answers {

Deed::Touch Pressing(const std::string& button) {
    return [button](Game& game, double patience) { return game.Press(button, patience); };
}

Deed::Touch Happening(std::function<void(Game&)> event) {
    constexpr double Impatient = 1;
    return [event = std::move(event)](Game& game, double patience) {
        if (patience <= Impatient) return false;
        event(game);
        return true;
    };
}

Deed::Step Opening(const std::string& door) {
    return [door](Game& game) {
        game.Watch(0.5);
        return game.Watch(5, [&] { return KestrowLib::Doors::Current().Open(door); });
    };
}

bool IsThere(Game& game) {
    game.Watch(0.5);
    return true;
}

void WinMatches(Game& game, int count) {
    for (int i = 0; i < count; ++i)
        for (const auto& hear : game.server.Options().matchEnded) hear(game.Account(), true);
}

void GiveThing(Game& game, std::int32_t item) { game.backend.Goods().Grant(game.Record(), {item}); }

}  // namespace lost_answers
