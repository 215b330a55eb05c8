#include "sandbox/game_server/game_server_options.h"

namespace sandbox {

std::map<std::string, Table> UsualTables() {
    const auto room = [](int seats, bool pairs, std::int64_t bet, const char* picture, std::int64_t level = 1,
                         std::vector<std::string> stickers = {}) {
        Table table{.seats = seats, .pairs = pairs, .bet = bet};
        table.picture = picture;
        table.level = level;
        table.stickers = std::move(stickers);
        return table;
    };
    const char *garden = "rooms/garden", *harbour = "rooms/harbour", *mountain = "rooms/mountain",
               *palace = "rooms/palace";
    Table tutorial = room(2, false, 50, garden);
    tutorial.isTutorial = true;
    return {{"TUTORIAL", tutorial},
            {"TWO", room(2, false, 100, garden)},
            {"TWO_HARBOUR", room(2, false, 1'000, harbour, 1, {"rooms/stickers/new"})},
            {"TWO_MOUNTAIN", room(2, false, 5'000, mountain, 3)},
            {"TWO_PALACE", room(2, false, 50'000, palace)},
            {"THREE", room(3, false, 100, garden)},
            {"FOUR", room(4, false, 100, garden)},
            {"FOUR_HARBOUR", room(4, false, 500, harbour)},
            {"FOUR_MOUNTAIN", room(4, false, 2'500, mountain, 1, {"", "rooms/stickers/star"})},
            {"FOUR_PALACE", room(4, false, 25'000, palace)},
            {"PAIRS", room(4, true, 100, garden)},
            {"PAIRS_HARBOUR", room(4, true, 1'000, harbour)},
            {"PAIRS_PALACE", room(4, true, 10'000, palace, 5)}};
}

double BotSkillFor(std::int64_t stake) { return stake <= 100 ? 0.2 : stake <= 1'000 ? 0.5 : 1; }

std::vector<Table> OpenTables() {
    const auto game = [](int seats, bool pairs, std::int64_t bet, bool isFast = false) {
        Table table{.seats = seats, .pairs = pairs, .bet = bet};
        table.isFast = isFast;
        table.waitsForPeople = true;
        return table;
    };
    return {game(2, false, 500),       game(4, true, 2'500), game(4, false, 1'000), game(2, false, 5'000, true),
            game(3, false, 750, true), game(2, false, 200),  game(4, true, 8'000),  game(4, false, 300)};
}

}  // namespace sandbox
