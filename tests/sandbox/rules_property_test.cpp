#include <gtest/gtest.h>

#include <map>

#include "sandbox/game_server/game_server_options.h"
#include "sandbox/rules/bot.h"

namespace sandbox::rules {
namespace {

struct Kind {
    const char* name;
    Game game;
    int seats;
    bool pairs;
};

void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.name; }

/// What has to hold after every action of every match.
void CheckInvariants(const Match& match) {
    const Ruleset& rules = match.Places().Rules();
    std::size_t pawns = 0;
    for (const auto& row : rules.board.Squares()) {
        for (const Square& square : row) {
            const auto there = match.Places().On(square.id);
            pawns += there.size();
            for (const PawnId pawn : there) {
                ASSERT_EQ(match.Places().SquareOf(pawn), square.id);
                ASSERT_TRUE(pawn.zone == square.id.zone || rules.board.IsOnTrack(square.id));
            }
            if (!rules.board.IsOnTrack(square.id) || (square.safe && rules.crowdsOnSafeSquares)) continue;
            ASSERT_LE(there.size(), 2u);
            if (there.size() == 2 && !square.safe) {
                ASSERT_TRUE(match.Places().AreFriends(there[0].zone, there[1].zone));
            }
        }
    }
    ASSERT_EQ(pawns, match.Seats().size() * BoardSize::kPawnsPerZone);

    const Status& status = match.Current();
    ASSERT_EQ(match.Remaining().movements.empty(), status.state != State::Moving);
    const Seat& seat = *match.SeatOf(status.zoneOnTurn);
    ASSERT_EQ(seat.pending.size(), status.state == State::PreparingMove ? 1u : 0u);
    ASSERT_GE(match.Available().size(), 1u);
    if (status.state == State::Moving) {
        // Any offered movement may be played, not only the one a bot likes.
        for (const Movement& movement : match.Remaining().movements) {
            Match other = match;
            ASSERT_EQ(other.Move(status.zoneOnTurn, movement.pawn, movement.values), Refusal::None);
            ASSERT_EQ(other.Places().SquareOf(movement.pawn), movement.to);
        }
    }
}

class EveryMatch : public testing::TestWithParam<Kind> {};

TEST_P(EveryMatch, IsSoundAfterEveryActionAndEnds) {
    constexpr int kMatches = 200;
    constexpr int kThoroughMatches = 3;
    constexpr int kMostActions = 30000;
    const Kind& kind = GetParam();
    std::map<int, int> wins;
    for (int seed = 0; seed < kMatches; ++seed) {
        Match match({.game = kind.game, .seats = kind.seats, .pairs = kind.pairs, .firstSeat = seed}, Dice(seed));
        Bot bot(seed);
        match.Start();
        while (!match.HasEnded()) {
            const int step = match.Current().step;
            bot.Play(match);
            ASSERT_EQ(match.Current().step, step + 1);
            ASSERT_LT(step, kMostActions) << "seed " << seed;
            if (seed >= kThoroughMatches) continue;
            ASSERT_NO_FATAL_FAILURE(CheckInvariants(match)) << "seed " << seed;
        }
        int winners = 0;
        for (const Seat& seat : match.Seats()) {
            if (!match.IsWinner(seat.zone)) continue;
            ++winners;
            ++wins[seat.zone];
            ASSERT_TRUE(match.Places().AreAllInGoal(seat.zone));
        }
        ASSERT_EQ(winners, kind.pairs ? 2 : 1);
    }
    // Nobody sits on the wrong side of the board.
    const int fair = kMatches / (kind.pairs ? 2 : kind.seats);
    for (const auto& [zone, count] : wins) EXPECT_NEAR(count, fair, fair / 3) << "zone " << zone;
}

INSTANTIATE_TEST_SUITE_P(Kinds, EveryMatch,
                         testing::Values(Kind{"Rudivirod2", Game::Rudivirod, 2, false},
                                         Kind{"Rudivirod3", Game::Rudivirod, 3, false},
                                         Kind{"Rudivirod4", Game::Rudivirod, 4, false},
                                         Kind{"RudivirodPairs", Game::Rudivirod, 4, true},
                                         Kind{"Ludo2", Game::Ludo, 2, false}, Kind{"Ludo3", Game::Ludo, 3, false},
                                         Kind{"Ludo4", Game::Ludo, 4, false}, Kind{"LudoPairs", Game::Ludo, 4, true}),
                         [](const auto& info) { return std::string(info.param.name); });

/// Of so many matches for two against a bot, those that are won by taking whatever is offered first.
int WonWithoutThought(Game game, std::int64_t stake, int matches) {
    int won = 0;
    for (std::uint32_t seed = 1; seed <= std::uint32_t(matches); ++seed) {
        Match match({.game = game, .firstSeat = int(seed % 4)}, Dice(seed));
        Bot bot(seed, BotSkillFor(stake));
        match.Start();
        const int own = match.Seats()[seed % 2].zone;
        while (!match.HasEnded()) {
            const bool chooses = match.Current().zoneOnTurn == own && match.Current().state == State::Moving;
            if (!chooses) {
                bot.Play(match);
                continue;
            }
            const Movement first = match.Remaining().movements.front();
            EXPECT_EQ(match.Move(own, first.pawn, first.values), Refusal::None);
        }
        won += match.IsWinner(own);
    }
    return won;
}

TEST(BotTest, LetsEverybodyWinNowAndThenWhereLittleIsAtStake) {
    constexpr int kMatches = 200;
    for (const Game game : {Game::Rudivirod, Game::Ludo}) {
        const int forLittle = WonWithoutThought(game, 100, kMatches);
        EXPECT_GT(forLittle, kMatches / 4);
        EXPECT_LT(WonWithoutThought(game, 5'000, kMatches), forLittle / 2) << "there it takes some thought";
    }
}

TEST(BotTest, GivesUpHopeWhenItHasNearlyLostAndRarelyWinsThen) {
    constexpr int kMatches = 200;
    for (const Game game : {Game::Rudivirod, Game::Ludo}) {
        int hopeless = 0, wonAfterAll = 0, lostInHope = 0;
        for (int seed = 1; seed <= kMatches; ++seed) {
            Match match({.game = game, .firstSeat = seed}, Dice(std::uint32_t(seed)));
            Bot bot{std::uint32_t(seed)};
            match.Start();
            std::optional<int> first;  // without hope
            std::map<int, bool> hopes;
            while (!match.HasEnded()) {
                for (const Seat& seat : match.Seats()) hopes[seat.zone] = Bot::HasHope(match, seat.zone);
                for (const auto& [zone, hope] : hopes)
                    if (!hope && !first) first = zone;
                bot.Play(match);
            }
            hopeless += first.has_value();
            wonAfterAll += first && match.IsWinner(*first);
            for (const auto& [zone, hope] : hopes) lostInHope += hope && !match.IsWinner(zone);
        }
        EXPECT_LT(wonAfterAll, hopeless / 4);
        EXPECT_LT(lostInHope, kMatches / 4) << "most know it one step before the other one wins";
    }
}

}  // namespace
}  // namespace sandbox::rules
