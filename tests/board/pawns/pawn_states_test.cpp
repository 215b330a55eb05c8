#include "client/match/board/pawns/pawn_states_controller.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/match/board/pawns/pawn_instances_provider.h"
#include "client/match/board/pawns/pawn_view.h"
#include "client/match/board/pawns/pawns_module.h"
#include "client/match/board/pawns/scale_signal.h"
#include "client/match/board/pieces/board_piece.h"
#include "client/match/turn/neighbours/i_pawns_position_sync.h"
#include "client/screens/fx/sequences/animation_sequence_service.h"
#include "engine/files/program_folders.h"
#include "tests/board/board_test.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain {
namespace {

using KestrowLib::IOC::ActiveContainer;
using Models::MovementSideEffect;
using Models::PawnId;
using Models::SquareId;
using namespace Signals::Game;

class AcceptedDice : public Requests::IAcceptDiceRequest {
public:
    engine::Task<bool> SendAsync(int) override { return engine::Task<bool>::Done(true); }
    void CancelAllPending() override {}
    void Reset() override {}
};

/// A drawn board with two pawns of the scene's own template.
class PawnStates : public test_support::BoardTest {
protected:
    PawnStates() {
        RegisterTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()),
                                                  app.folder / "assets");
        KestrowLib::IOC::BucketBuilder services;
        Subsystems::Fx.addServices(services);
        GameFramework::PawnsModule().AddServices(services, GameFramework::GameMode::Rudivirod);
        ActiveContainer::Inject(services.Create());
        ActiveContainer::Inject<Requests::IAcceptDiceRequest>(std::make_shared<AcceptedDice>());
        stage.Get<Providers::IStatusProvider>().OnStatusReceived(std::make_shared<Models::GameStatus>());
        PutUp(stage);
        stage.Get<Kestrow::SDK::Animation::IAnimationSequenceService>().Initialize(
            app->Assets().Load<const Kestrow::SDK::Animation::AnimationSequencesAsset>("sequences/match"));
    }

    Presentation::PawnView& Place(PawnId id, SquareId square) {
        const auto pawn = app->Assets().Load<const SceneObject>("templates/board/pawn");
        SceneObject& object = ActiveContainer::Instantiate(pawn);
        auto& view = *object.Get<Presentation::PawnView>();
        Models::Pawn model;
        model.PawnId = id;
        model.SquareId = square;
        view.BindController(model);
        stage.Get<StateMachines::Pawns::IPawnInstancesProvider>().Add(
            id, {&object, object.GetAllInTree<engine::SkeletonPlayer>(true).front(), &view.StatesController()});
        return view;
    }
    std::shared_ptr<Models::Movement> MovementOf(SquareId from, SquareId to, std::vector<int> dice,
                                                 std::vector<MovementSideEffect> effects = {}) {
        auto movement = std::make_shared<Models::Movement>();
        movement->FromSquare = *stage.Board()->Find(from);
        movement->ToSquare = *stage.Board()->Find(to);
        movement->RollValues = std::move(dice);
        movement->SideEffects = std::move(effects);
        return movement;
    }
    void Move(PawnId pawn, std::shared_ptr<Models::Movement> movement, std::optional<Models::KilledPawn> killed = {}) {
        EnteredMovementSignal entered;
        entered.SelectedPawn = pawn;
        entered.SimulatedMovement = std::move(movement);
        entered.KilledPawn = std::move(killed);
        stage.Publish(entered);
    }
    static Models::KilledPawn Killed(PawnId pawn, SquareId home) {
        Models::KilledPawn killed;
        killed.Pawn = pawn;
        killed.To = home;
        return killed;
    }
    static SquareId SquareOf(const Presentation::PawnView& pawn) { return pawn.StatesController().Pawn().SquareId; }
    bool IsShownOn(const Presentation::PawnView& pawn, SquareId square) {
        auto* piece = stage.Get<Board::ISquarePositionProvider>().GetBoardPiece(square);
        const float reach = square.ZonePosition == 0 ? 80 : 30;
        return piece && piece->Pawns().Contains(&pawn.Transform()) &&
               (pawn.Transform().Position() - piece->GetMainPosition()).Length() < reach;
    }

    test_support::BoardStage stage;
};

TEST_F(PawnStates, StrikeOnlyWhomTheServerNamesForThisMovement) {
    auto& killer = Place({0, 0}, {0, 5});
    auto& victim = Place({0, 1}, {0, 8});
    Heard<FinishedMovementSignal> arrival;
    const auto movement = MovementOf({0, 5}, {0, 8}, {3}, {MovementSideEffect::KILL, MovementSideEffect::BRIDGE});

    auto last = std::make_shared<Models::LastMovement>();
    last->Pawn.PawnId = {0, 0};
    last->Movements = {*MovementOf({0, 1}, {0, 5}, {4})};
    last->KilledPawn = Killed({0, 2}, {2, 0});
    stage.Get<Providers::ILastMovementProvider>().OnLastMovementReceived(last);
    Move({0, 0}, movement);
    app.Step(600);
    EXPECT_EQ(arrival.count, 0) << "an older kill was taken for this one";

    last = std::make_shared<Models::LastMovement>(*last);
    last->Movements = {*movement};
    last->KilledPawn->Pawn = {0, 1};
    last->KilledPawn->To = {1, 0};
    stage.Get<Providers::ILastMovementProvider>().OnLastMovementReceived(last);
    ASSERT_TRUE(app.StepUntil([&] { return arrival.count > 0; }));
    EXPECT_EQ(SquareOf(victim), SquareId(1, 0));
    EXPECT_TRUE(IsShownOn(victim, {1, 0}));
    EXPECT_TRUE(IsShownOn(killer, {0, 8}));
    app.Step(300);
    EXPECT_EQ(arrival.count, 1);
}

struct Moments : KestrowLib::ICampaigns {
    Moments() { SetCurrent(this); }
    void KnockGameEventDecisionPoint(const std::string& event, const engine::Table&) override { log.push_back(event); }
    std::vector<std::string> log;
};

// The server may have gone on to the next turn while this one is still being shown.
TEST_F(PawnStates, OfferTheirPlayerSomethingOnlyInTheTurnThatIsSeen) {
    Moments moments;
    Place({0, 0}, {0, 0});
    Place({0, 1}, {0, 5});
    Heard<FinishedMovementSignal> arrival;
    for (const int seen : {1, 0}) {
        stage.seats->currentZone = 1 - seen;
        StartedTurnSignal turn;
        turn.PlayerTurnZone = seen;
        stage.Publish(turn);
        Move({0, 0}, MovementOf({0, 0}, {0, 5}, {5}, {MovementSideEffect::KILL}), Killed({0, 1}, {1, 0}));
        ASSERT_TRUE(app.StepUntil([&] { return !arrival.last.HasKill && arrival.count % 2 == 0; }));
        EXPECT_THAT(moments.log,
                    testing::ElementsAreArray(seen == 0 ? std::vector<std::string>{"KILL", "OUT_HOME", "OUT_HOME"}
                                                        : std::vector<std::string>()));
    }
}

// The server's word comes while the pawn walks: it must not walk on from there.
TEST_F(PawnStates, StayWhereTheyArePutInTheMidstOfAMovement) {
    auto& pawn = Place({0, 0}, {0, 5});
    Heard<FinishedMovementSignal> arrival;
    for (const auto& [from, to, dice] : {std::tuple(SquareId{0, 5}, SquareId{0, 9}, std::vector{4}),
                                         {SquareId{0, 5}, SquareId{0, 13}, std::vector{4, 4}},
                                         {SquareId{0, 0}, SquareId{0, 5}, std::vector{5}}}) {
        Move({0, 0}, MovementOf(from, to, dice));
        app.Step(30);
        pawn.StatesController().SyncPosition({0, 5});
        app.Step(400);
        EXPECT_TRUE(IsShownOn(pawn, {0, 5}));
        EXPECT_EQ(arrival.count, 0);
    }
    Move({0, 0}, MovementOf({0, 5}, {0, 9}, {4}));
    ASSERT_TRUE(app.StepUntil([&] { return arrival.count > 0; }));
    EXPECT_TRUE(IsShownOn(pawn, {0, 9}));
}

TEST_F(PawnStates, CanBeChosenOnlyWhileTheyAreOffered) {
    auto& pawn = Place({0, 0}, {0, 5});
    Heard<SelectedPawnSignal> choice;
    pawn.Select();
    EXPECT_EQ(choice.count, 0);

    SelectablePawnsSignal offer;
    offer.SelectablePawns = {pawn.StatesController().Pawn()};
    stage.Publish(offer);
    pawn.Select();
    EXPECT_TRUE(choice.last.Selected && pawn.IsSelected());
    pawn.Unselect(false);
    EXPECT_FALSE(choice.last.Selected || pawn.IsSelected());

    // The turn ends with the pawn chosen: letting go of it later offers nothing.
    pawn.Select();
    stage.Publish(EndedTurnSignal());
    pawn.Unselect(false);
    pawn.Select();
    EXPECT_FALSE(choice.last.Selected);

    stage.Publish(offer);
    stage.Publish(NoSelectablePawnsSignal());
    pawn.Select();
    EXPECT_FALSE(choice.last.Selected);

    // The server tells late that the player rolls again: by then the pawn has been chosen once more.
    stage.Publish(offer);
    pawn.Select();
    stage.Publish(PrepareRollDiceSignal());
    pawn.Unselect(false);
    pawn.Select();
    EXPECT_FALSE(choice.last.Selected);
}

TEST_F(PawnStates, AreNoLongerChosenWhenTheServerPutsThemBack) {
    auto& pawn = Place({0, 0}, {0, 5});
    SelectablePawnsSignal offer;
    offer.SelectablePawns = {pawn.StatesController().Pawn()};
    stage.Publish(offer);
    pawn.Select();
    pawn.StatesController().SyncPosition({0, 5});
    EXPECT_FALSE(stage.Get<Providers::IPawnsProvider>().GetSelectedPawn().IsSet());
    stage.Publish(offer);
    Heard<SelectedPawnSignal> choice;
    pawn.Select();
    EXPECT_TRUE(choice.count == 1 && choice.last.Selected);
}

// The server's word comes in the midst of the blow.
TEST_F(PawnStates, RiseAgainWhenTheirKillIsCalledOff) {
    auto& killer = Place({0, 0}, {0, 5});
    auto& victim = Place({1, 0}, {0, 8});
    const auto figure = victim.StatesController().Figure().SkeletonAnimation;
    Move({0, 0}, MovementOf({0, 5}, {0, 8}, {3}, {MovementSideEffect::KILL}), Killed({1, 0}, {1, 0}));
    ASSERT_TRUE(app.StepUntil([&] { return figure->Current() == "DIESTATEA"; }));
    killer.StatesController().SyncPosition({0, 5});
    app.Step(200);
    EXPECT_EQ(figure->Current(), "IDLESTATE");
    EXPECT_TRUE(IsShownOn(victim, {0, 8}));
}

// The server and this board don't know the same pawns.
TEST_F(PawnStates, AreStruckThoughNobodyIsSeenThere) {
    auto& killer = Place({0, 0}, {0, 5});
    Heard<FinishedMovementSignal> arrival;
    const auto movement = MovementOf({0, 5}, {0, 8}, {3}, {MovementSideEffect::KILL});
    Move({0, 0}, movement, Killed({3, 2}, {2, 0}));
    ASSERT_TRUE(app.StepUntil([&] { return arrival.count > 0; }));
    EXPECT_TRUE(IsShownOn(killer, {0, 8}));
}

// The end of a match waits for its last pawn.
TEST_F(PawnStates, CountInTheGoalThoughNobodySawThemArrive) {
    auto& pawn = Place({0, 2}, {2, 20});
    Heard<GoalReachedSignal> goal;
    for (const int position : {24, 25, 25}) pawn.StatesController().SyncPosition({2, position});
    EXPECT_EQ(goal.count, 1);
    EXPECT_EQ(goal.last.PawnZone, 2);
}

TEST_F(PawnStates, AreSyncedThoughTheServerLacksOne) {
    auto& lost = Place({7, 0}, {0, 5});
    auto& known = Place({0, 0}, {0, 5});
    std::vector<Models::Player> players(1);
    players[0].Pawns.resize(2);
    players[0].Pawns[0].PawnId = {0, 0};
    players[0].Pawns[0].SquareId = {0, 9};
    players[0].Pawns[1].PawnId = {1, 0};
    stage.Get<Providers::IPawnsProvider>().OnPawnsReceived(std::make_shared<std::vector<Models::Player>>(players));
    stage.Get<StateMachines::Pawns::IPawnsPositionSync>().RepositionAllPawns();
    EXPECT_EQ(SquareOf(known), SquareId(0, 9));
    EXPECT_EQ(SquareOf(lost), SquareId(0, 5));
}

// On safe squares many can stand on top of one another.
TEST_F(PawnStates, AreSeenWhenTheOneOnTopLeavesToStrike) {
    auto& first = Place({0, 0}, {0, 5});
    const auto& second = Place({1, 0}, {0, 5});
    const auto& third = Place({2, 0}, {0, 5});
    EXPECT_FALSE(IsShownOn(second, {0, 5}) || IsShownOn(third, {0, 5}));
    const auto* number = first.Object().FindChild("Stack");
    EXPECT_TRUE(number->IsActive());
    Move({0, 0}, MovementOf({0, 5}, {0, 8}, {3}, {MovementSideEffect::KILL}));
    EXPECT_TRUE(IsShownOn(second, {0, 5}) && IsShownOn(third, {0, 5}));
    EXPECT_FALSE(number->IsActive());
}

TEST_F(PawnStates, AreSmallerWhereTheyShareASquareButNotAtHome) {
    auto& walking = Place({0, 0}, {0, 5});
    Place({0, 1}, {0, 5});
    auto& waiting = Place({1, 0}, {1, 0});
    Place({1, 1}, {1, 0});
    stage.Publish(StartedTurnSignal());
    app.Step(60);
    EXPECT_LT(walking.Transform().LocalScale().x, 1);
    EXPECT_FLOAT_EQ(waiting.Transform().LocalScale().x, 1);

    // It stood on the square of a bridge until a moment ago, and was struck there.
    BridgeSignal bridge;
    bridge.PawnsInBridge = {waiting.StatesController().Pawn()};
    bridge.BridgeSquare = {0, 5};
    bridge.Entered = true;
    stage.Publish(bridge);
    app.Step(60);
    EXPECT_FLOAT_EQ(waiting.Transform().LocalScale().x, 1);
}

TEST_F(PawnStates, KeepTheirSizeInTheTurnInWhichTheyDied) {
    auto& pawn = Place({0, 0}, {0, 5});
    ScaleSignal larger;
    larger.Pawn = {0, 0};
    larger.Scale = ScaleSignal::ScaleType::POSITIVE;
    const auto grow = [&] {
        stage.Publish(larger);
        app.Step(60);
        return pawn.Transform().LocalScale().x;
    };
    EXPECT_FLOAT_EQ(grow(), 1.2f);
    DiePawnSignal die;
    die.Pawn = {0, 0};
    die.To = {0, 0};
    stage.Publish(die);
    EXPECT_FLOAT_EQ(grow(), 1);
    stage.Publish(StartedTurnSignal());
    EXPECT_FLOAT_EQ(grow(), 1.2f);
}

}  // namespace
}  // namespace TandrelRudivirod::Domain
