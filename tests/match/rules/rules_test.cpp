/*
 * Checks the rules of a match one at a time: doubles, pawns on offer, dice on show, the end of the
 * game, the reading of a server's answer and the countdown. Rules that need the state of the match
 * are put into the container by Add and find that state in the providers, which a test fills
 * beforehand; they reply through signals or listeners. The others are built directly. One test
 * lets bots play whole matches in the sandbox to see that client and server agree on when a turn
 * ends.
 */
#include "client/match/model/model/rudivirod_result_adapter.h"
#include "client/match/model/rules/countdown_timer.h"
#include "client/match/model/rules/dice_stack.h"
#include "client/match/model/rules/end_game_rule.h"
#include "client/match/model/rules/publish_selectable_pawns_rule.h"
#include "sandbox/game_server/match_records.h"
#include "sandbox/rules/bot.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain {
namespace {

using namespace Models;
using namespace Systems::Rulesets;
using engine::GameServerObject;
using Signals::Game::GoalReachedSignal;
using Signals::Game::SelectablePawnsSignal;
using Signals::Game::StartedGameSignal;

DiceRoll Roll(std::initializer_list<int> values) {
    DiceRoll roll;
    for (int value : values) roll.Dice.push_back({.Value = value});
    return roll;
}

TEST(DoubleDiceRule, DependsOnTheGame) {
    // Classic wants two equal dice, or a six when there is a single die. Ludo wants a six as the
    // first die: {6, 1} counts, {5, 6} doesn't, and neither does {4, 4}.
    const struct {
        DiceRoll roll;
        bool classic, ludo;
    } cases[] = {{Roll({4, 4}), true, false},  {Roll({4, 5}), false, false}, {Roll({6, 1}), false, true},
                 {Roll({5, 6}), false, false}, {Roll({6}), true, true},      {Roll({}), false, false}};
    for (const auto& [roll, classic, ludo] : cases) {
        SCOPED_TRACE(roll.ToString());
        EXPECT_EQ(Classic::DoubleDiceRule().IsDoubles(roll), classic);
        EXPECT_EQ(Ludo::DoubleDiceRule().IsDoubles(roll), ludo);
    }
}

/// Players are told before they decide about another roll. The server has the last word.
TEST(DoubleDiceRule, KnowsWhichRollEndsTheTurn) {
    using namespace sandbox::rules;
    const auto play = [](Game game, const Common::IDoubleDiceRule& rule) {
        int ends = 0;
        // The seed drives both the dice and the bot, so a failure can be repeated from the seed in
        // its message.
        for (std::uint32_t seed = 1; seed <= 20; ++seed) {
            Match match({.game = game, .seats = 4}, sandbox::rules::Dice(seed));
            Bot bot(seed);
            match.Start();
            while (!match.HasEnded()) {
                const auto status = GameStatus::CreateOrNull(sandbox::MatchRecords(match).Status());
                const auto& dice = status->GetCurrentPlayerPlaying()->DiceContainer;
                const auto& rolls = dice.PendingDiceRoll.DiceRoll;
                // The prediction is made before the bot plays, as a player would see it. Without a
                // waiting roll there is nothing to predict, and front must not be called on an
                // empty list.
                const bool isLast = !rolls.empty() && rule.EndsTurn(dice, rolls.front());
                bot.Play(match);
                // What the server really did: the step just played accepted dice, and the turn
                // ended for having too many of them.
                const bool hasEnded = match.Current().action == Action::AcceptDice &&
                                      match.Current().endTurnReason == sandbox::rules::EndTurnReason::MaxDices;
                ends += hasEnded;
                // Leaves the lambda and not the test, so a mismatch in one game still lets the
                // other be played.
                ASSERT_EQ(isLast, hasEnded) << "seed " << seed << ", step " << match.Current().step;
            }
        }
        // Without such an end the comparisons above would hold with false on both sides and prove
        // nothing.
        EXPECT_GT(ends, 0);
    };
    play(Game::Rudivirod, Classic::DoubleDiceRule());
    play(Game::Ludo, Ludo::DoubleDiceRule());
}

class Rules : public MatchServices {
protected:
    template <class Service, class Implementation>
    Service& Add() {
        // Adds a bucket with this one binding to the active container, so each test brings in just
        // the rules it needs.
        KestrowLib::IOC::ActiveContainer::Inject(
            KestrowLib::IOC::BucketBuilder().Add<Service, Implementation>().Create());
        return Get<Service>();
    }
    void SetState(GameStateType state) {
        Get<Providers::IStatusProvider>().OnStatusReceived(
            std::make_shared<GameStatus>(GameStatus{.CurrentState = state}));
    }
};

TEST_F(Rules, LudoOffersNoPawnsBeforeTheRollAfterASix) {
    Heard<SelectablePawnsSignal> offers;
    const auto six = std::make_shared<DiceRollToMovement>(DiceRollToMovement{.DiceRoll = Roll({6})});
    // In place before the pawns rule is built, which can then find it in the container.
    Add<Common::IDoubleDiceRule, Ludo::DoubleDiceRule>();
    auto& rule = Add<Common::IPublishSelectablePawnsRule, Ludo::PublishSelectablePawnsRule>();
    SetState(GameStateType::PREPARING_MOVE);
    // While a move is prepared, a six keeps the rule silent. Without a roll it does send an offer,
    // even an empty one, and once the state is MOVING the six goes out together with the pawns.
    rule.Execute({}, six);
    EXPECT_EQ(offers.count, 0);
    rule.Execute({}, nullptr);
    EXPECT_EQ(offers.count, 1);
    SetState(GameStateType::MOVING);
    rule.Execute({Pawn()}, six);
    EXPECT_EQ(offers.last.DiceRollToMovement, six);
    EXPECT_EQ(offers.last.SelectablePawns.size(), 1u);
}

TEST_F(Rules, DiceStackAddsTheWaitingRollAfterAnAutomaticMove) {
    auto& stack = Add<Systems::DiceStack::IDiceStack, Systems::DiceStack::DiceStack>();
    // Starts with a value no update would leave there, so an empty list later on proves that the
    // listener was called.
    std::vector<int> shown{-1};
    stack.DiceUpdated.AddListener(decltype(stack.DiceUpdated)::EventDelegate::Free([&](const std::vector<Dice>& dice) {
        shown.clear();
        for (const Dice& die : dice) shown.push_back(die.Value);
    }));
    const auto seat = [&](int localZone) {
        auto seats = std::make_shared<PlayerStatus>();
        seats->Players = {{.Position = std::uint8_t(localZone), .KestrowId = game->kestrowId}};
        // The provider holds on to the local zone it has found, so it is cleared before the player
        // moves to another seat.
        Get<Providers::IPlayerStatusProvider>().Dispose();
        Get<Providers::IPlayerStatusProvider>().OnPlayerStatusReceived(seats);
    };
    stack.UpdateDice(true);
    EXPECT_TRUE(shown.empty());

    auto status = std::make_shared<GameStatus>(GameStatus{.PlayerTurnZone = 1});
    status->Players.resize(1);
    auto& dice = status->Players.front().DiceContainer;
    status->Players.front().Zone = 1;
    // A used 6 and an open 5 lie on the table, while two rolls wait.
    dice.CurrentDiceRoll.Dice = {{.Value = 6, .Used = true}, {.Value = 5}};
    dice.PendingDiceRoll.DiceRoll = {Roll({6}), Roll({2})};
    Get<Providers::IStatusProvider>().OnStatusReceived(status);
    seat(1);
    // With true, on the local player's turn, the open 5 is followed by the first waiting roll: 5,
    // 6. The used die and the second waiting roll stay out. With false the 5 is left alone.
    stack.UpdateDice(true);
    EXPECT_EQ(shown, (std::vector{5, 6}));
    stack.UpdateDice(false);
    EXPECT_EQ(shown, std::vector{5});
    // The turn is still that of zone 1 but the player now sits in zone 2, so even true adds no
    // waiting roll.
    seat(2);
    stack.UpdateDice(true);
    EXPECT_EQ(shown, std::vector{5});
}

TEST_F(Rules, TheGameEndsWhenAllPawnsOfAZoneAreInTheGoal) {
    using Common::AllPawnsInGoalEndGameRule;
    const auto& rule = Add<Common::IEndGameRule, AllPawnsInGoalEndGameRule>();
    Publish(GoalReachedSignal{.PawnZone = 1});  // before the board

    auto board = std::make_shared<Board>();
    board->Squares = {{{.SquareId = {0, 0}}, {.SquareId = {0, 1}, .Type = SquareType::END}}};
    Get<Providers::IBoardProvider>().OnBoardReceived(board);
    auto players = std::make_shared<std::vector<Player>>(1);
    players->front().Pawns = {{.PawnId = {0, 1}, .SquareId = {0, 1}}, {.PawnId = {1, 1}, .SquareId = {0, 0}}};
    Get<Providers::IPlayersProvider>().OnPlayersReceived(players, 1, GameActionType::MOVE);
    application.Step(2);

    // No pawns were given for zones 0 and 2, yet their goals are accepted. Zone 7 doesn't exist,
    // which ends up in the application's error list and doesn't break off the test.
    for (int zone : {0, 0, 0, 2, 2, 2}) Publish(GoalReachedSignal{.PawnZone = zone});
    EXPECT_TRUE(application.errors.empty());
    Publish(GoalReachedSignal{.PawnZone = 7});
    ASSERT_EQ(application.errors.size(), 1u);
    EXPECT_NE(application.errors[0].find("Pawn zone 7 is not registered"), std::string::npos);

    Publish(StartedGameSignal());  // one stood there when the client joined
    Publish(StartedGameSignal());
    // Zone 1 has two pawns, so after the start the first goal isn't enough and the second ends the
    // game. A further one changes nothing.
    Publish(GoalReachedSignal{.PawnZone = 1});
    EXPECT_FALSE(rule.HasGameEnded());
    Publish(GoalReachedSignal{.PawnZone = 1});
    EXPECT_TRUE(rule.HasGameEnded());
    Publish(GoalReachedSignal{.PawnZone = 1});
    EXPECT_TRUE(rule.HasGameEnded());
}

TEST(RudivirodResultAdapter, TellsRefusalFromSilence) {
    using GameFramework::RudivirodResultAdapter;
    // No answer at all gives an empty optional, which is equal to neither true nor false, so
    // silence can't be taken for a refusal.
    EXPECT_EQ(RudivirodResultAdapter(nullptr).Success(), std::nullopt);
    EXPECT_EQ(RudivirodResultAdapter(GameServerObject()).Success(), true);
    const RudivirodResultAdapter refused(GameServerObject{{"error", GameServerObject{{"message", "x"}}}});
    EXPECT_EQ(refused.Success(), false);
    EXPECT_EQ(refused.Error()->Message, "x");
    // The mere presence of "error" makes it a refusal, even if its value isn't an object with a
    // message.
    EXPECT_EQ(RudivirodResultAdapter(GameServerObject{{"error", 3}}).Success(), false);
}

TEST(CountdownTimer, TellsHowItGoes) {
    Systems::TurnCountdown::CountdownTimer timer;
    // The listeners append to this text, so one comparison checks the events, their order and
    // their seconds, cut to whole numbers.
    std::string told;
    const auto tell = [&](const std::string& what) {
        return engine::Delegate<void(float)>::Free(
            [&told, what](float s) { told += what + std::to_string(int(s)) + " "; });
    };
    const auto say = [&](const std::string& what) {
        return engine::Delegate<void()>::Free([&told, what] { told += what + " "; });
    };
    timer.Started.AddListener(tell("start"));
    timer.Updated.AddListener(tell("left"));
    timer.Paused.AddListener(say("pause"));
    timer.Stopped.AddListener(say("stop"));
    timer.Ended.AddListener(say("end"));

    // Stopping a timer that never started tells nothing. The second Start is ignored while the
    // first runs: 10 - 4 leaves 6, and the next 6 bring it to zero, which tells stop and end but
    // no "left0". The last Update finds no running timer.
    timer.Stop();
    timer.Start(10);
    timer.Start(3);
    timer.Update(4);
    timer.Update(6);
    timer.Update(1);
    EXPECT_EQ(std::exchange(told, ""), "start10 left6 stop end ");
    // The 9 seconds pass unnoticed because the timer is paused. A paused timer can be started
    // afresh, and with 0 seconds even an Update of 0 ends it.
    timer.Start(5);
    timer.Pause();
    timer.Update(9);
    timer.Start(0);
    timer.Update(0);
    EXPECT_EQ(told, "start5 pause start0 stop end ");
}

}  // namespace
}  // namespace TandrelRudivirod::Domain
