#include <gmock/gmock.h>

#include <filesystem>

#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/requests/game_room_requests.h"
#include "client/match/model/rules/dice_stack.h"
#include "client/match/turn/dice/dice_roll_manager.h"
#include "client/match/turn/dice/dice_stack_view.h"
#include "client/match/turn/dice/re_roll_manager.h"
#include "client/match/turn/turn_module.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/sprite.h"
#include "engine/render/text_renderer.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Presentation::Dices {
namespace {

using namespace Domain;
using namespace Domain::Signals::Game;

/// The box of the player at this device, without a match behind it.
class DiceOfABox : public MatchServices {
protected:
    DiceOfABox() {
        RegisterTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()),
                                                  application.folder / "assets");
        application->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
        KestrowLib::IOC::BucketBuilder services;
        Subsystems::Fx.addServices(services);
        Subsystems::Content.addServices(services);
        services.Add<Systems::DiceStack::IDiceStack, Systems::DiceStack::DiceStack>();
        Requests::AddMatchRequests(services);
        GameFramework::TurnModule().AddServices(services, GameFramework::GameMode::Ludo);
        KestrowLib::IOC::ActiveContainer::Inject(services.Create());
        const auto box = application->Assets().Load<const engine::SceneObject>("templates/match/player_box");
        box_ = &KestrowLib::IOC::ActiveContainer::Instantiate(box);
        dice_ = box_->GetAllInTree<DiceRollManager>(true).front();
        dice_->SetMainPlayer(true);
        dice_->SetDiceSkin({});
        application.Step();
    }

    ~DiceOfABox() override { application->Scenes().Clear(); }

    void StartTurn() {
        dice_->Object().SetActive(true);
        dice_->StartTurn();
        application.Step();
    }
    /// The server has rolled so often, and a pawn can move each time. The second roll and those after it are for sale.
    void PrepareRolls(std::size_t count) {
        Get<Providers::IConfigProvider>().OnConfigReceived(
            std::make_shared<Models::GameConfig>(Models::GameConfig{.ReRollEnabled = true}));
        Get<Providers::IStatusProvider>().OnStatusReceived(std::make_shared<Models::GameStatus>(
            Models::GameStatus{.CurrentState = Models::GameStateType::PREPARING_MOVE}));
        auto movements = std::make_shared<Models::DiceRollToMovement>();
        movements->MovementsByPawns = {{.Movements = {{.ValidMove = true}}}};
        Get<Providers::IAvailableMovementsProvider>().OnAvailableMovementsReceived({count, movements});
    }
    void Tell(const std::vector<int>& values, bool isFirstUsed = false) {
        auto roll = std::make_shared<Models::DiceRoll>();
        for (const int value : values) roll->Dice.emplace_back().Value = value;
        roll->Dice.front().Used = isFirstUsed;
        RolledDiceResultReceivedSignal rolled;
        rolled.DiceRoll = roll;
        Publish(rolled);
    }
    void Choose(const std::vector<int>& values) {
        SelectedDiceSignal selected;
        selected.DiceValues = values;
        Publish(selected);
    }
    int CountUsed() const {
        const auto dice = box_->GetAllInTree<DiceBehaviour>();
        return int(std::count_if(dice.begin(), dice.end(), [](const auto* die) { return die->IsUsed(); }));
    }

    engine::Ref<engine::SceneObject> box_;
    engine::Ref<DiceRollManager> dice_;
};

TEST_F(DiceOfABox, RollWhenTappedInTheirTurnAndAreUsedOneByOne) {
    Heard<DiceClickedSignal> taps;
    Heard<FinishedDiceAnimationSignal> rolls;
    Heard<ReRollDecisionTakenSignal> decisions;
    dice_->ClickRollDicesAsLocalPlayer();
    EXPECT_EQ(taps.count, 0) << "it is another's turn";
    EXPECT_NO_THROW(dice_->EndTurn()) << "one that had begun before the player came";
    StartTurn();
    dice_->ClickRollDicesAsLocalPlayer();
    dice_->ClickRollDicesAsLocalPlayer();
    EXPECT_EQ(taps.count, 1);
    application.Step(200);
    EXPECT_EQ(rolls.count, 0) << "they spin until they are told their values";
    Tell({3, 3});
    application.Step(200);
    EXPECT_EQ(rolls.count, 1);
    EXPECT_TRUE(decisions.last.RejectedReRoll) << "none is sold here";
    EXPECT_EQ(CountUsed(), 0);
    Choose({3});
    EXPECT_EQ(CountUsed(), 1);
    Choose({3});
    EXPECT_EQ(CountUsed(), 2);

    dice_->EndTurn();
    StartTurn();
    Tell({5, 5});
    Publish(MarkBothDiceUsedSignal());
    EXPECT_EQ(CountUsed(), 2);
}

// A movement that another player is forced to comes together with its roll.
TEST_F(DiceOfABox, FallBeforeTheyAreUsed) {
    dice_->SetMainPlayer(false);
    Heard<FinishedDiceAnimationSignal> rolls;
    StartTurn();
    Tell({2, 5});
    EnteredMovementSignal entered;
    entered.SimulatedMovement = std::make_shared<Models::Movement>(Models::Movement{.RollValues = {2}});
    Publish(entered);
    application.Step(200);
    EXPECT_EQ(rolls.count, 1);
    EXPECT_EQ(CountUsed(), 1);

    Tell({4, 4}, true);  // somebody comes back in the midst of the turn
    application.Step(200);
    EXPECT_EQ(rolls.count, 2);
    EXPECT_EQ(CountUsed(), 1);
}

// The server has played for a while, since the turn began or from some moment on.
TEST_F(DiceOfABox, AreUsedOneByOneWhenTheSeatIsTakenBack) {
    auto& autoMove = Get<StateMachines::Game::IAutoMoveDataTransport>();
    for (const bool isAbsentFirst : {false, true}) {
        SCOPED_TRACE(isAbsentFirst);
        autoMove.SetIsInAutoMove(isAbsentFirst);
        StartTurn();
        autoMove.SetIsInAutoMove(true);
        Publish(AutoMoveStateStartedSignal());
        autoMove.SetIsInAutoMove(false);
        Publish(ChangeAutoMoveStateSignal());
        dice_->ClickRollDicesAsLocalPlayer();
        Tell({3, 3});
        application.Step(200);
        Choose({3});
        EnteredMovementSignal entered;
        entered.SimulatedMovement = std::make_shared<Models::Movement>(Models::Movement{.RollValues = {3}});
        Publish(entered);
        application.Step(200);
        EXPECT_EQ(CountUsed(), 1);
        Publish(MarkBothDiceUsedSignal());
        EXPECT_EQ(CountUsed(), 2);
        dice_->EndTurn();
    }
}

TEST_F(DiceOfABox, ThatWaitArePiledUpTheNewestFirst) {
    auto& stack = Get<Systems::DiceStack::IDiceStack>();
    auto& view = box_->GetAllInTree<DiceStackView>(true).front()->Object();
    view.Parent()->SetActive(true);
    view.SetActive(true);
    application.Step();
    const auto countShown = [&](int dice) {
        stack.DiceUpdated.Invoke(std::vector<Models::Dice>(std::size_t(dice), Models::Dice{.Value = 6}));
        application.Step(100);
        return box_->GetAllInTree<StackedDie>().size();
    };
    const auto* more = view.GetAllInTree<engine::TextRenderer>(true).front();
    EXPECT_EQ(countShown(3), 3u);
    EXPECT_FALSE(more->Object().IsActive());
    EXPECT_EQ(countShown(12), 9u);
    EXPECT_EQ(more->Text(), "+3");
    EXPECT_TRUE(more->Object().IsActive());
    EXPECT_EQ(countShown(0), 0u);

    const auto status = std::make_shared<Models::GameStatus>();
    status->PlayerTurnZone = status->Players.emplace_back().Zone = 0;
    status->Players.front().DiceContainer.CurrentDiceRoll.Dice = {{.Value = 6}, {.Value = 6, .Used = true}};
    Get<Providers::IStatusProvider>().OnStatusReceived(status);
    Publish(AutoMoveStateStartedSignal());
    application.Step(100);
    EXPECT_EQ(box_->GetAllInTree<StackedDie>().size(), 1u) << "the server has stopped the pawn that used the other";
    EXPECT_THAT(application.errors, testing::IsEmpty());
}

// Doubles earn another roll, which is there as soon as they lie.
TEST_F(DiceOfABox, LeaveTheNextRollToThePlayer) {
    PrepareRolls(1);
    auto& offer = SceneObject::Create("ReRoll").Add<ReRollManager>();
    dice_->SetReRoll(offer);
    StartTurn();
    dice_->ClickRollDicesAsLocalPlayer();
    Tell({3, 4});
    application.Step(200);
    EXPECT_EQ(game->acceptedRolls, 1) << "nothing is for sale";
    Signals::RoomVars::LastTimerChangedSignal late;
    late.TimerSeconds = 5;
    late.IsReRoll = true;
    Publish(late);
    EXPECT_FALSE(Get<Providers::IReRollStateProvider>().ActiveReRollTimer) << "the roll has been accepted";

    Get<Requests::IAcceptDiceRequest>().Reset();
    class Server : public virtual engine::Tracked {
    public:
        explicit Server(DiceRollManager& dice) : dice_(dice) {
            KestrowLib::IOC::ActiveContainer::Resolve<ISignalBus>()->Subscribe<&Server::RollAgain>(this);
        }
        void RollAgain(const FinishedDiceAnimationSignal&) { dice_.PrepareRollDices(); }
        DiceRollManager& dice_;
    } server(*dice_);
    dice_->EndTurn();
    StartTurn();
    dice_->ClickRollDicesAsLocalPlayer();
    Tell({5, 5});
    application.Step(200);
    EXPECT_TRUE(dice_->CanRollDices());
    EXPECT_EQ(game->acceptedRolls, 1) << "the player hasn't rolled it";
}

// Over a slow line the dice lie before the server's time for the offer comes.
TEST_F(DiceOfABox, AreOfferedAnewAsSoonAsTheyLie) {
    PrepareRolls(2);
    constexpr int Own = 1;
    const auto players = std::make_shared<std::vector<Models::Player>>(1);
    players->front().Zone = Own;
    players->front().DiceContainer.PendingDiceRoll.DiceRoll.resize(2);
    players->front().DiceContainer.ReRollInfo.RerollPrices = {10};
    Get<Providers::IPlayersProvider>().OnPlayersReceived(players, Own, Models::GameActionType::ROLL_DICE);
    struct Timer : IReRollTimer {
        void StartReRollTimer(float time) override { seconds = time; }
        void StopReRollTimer() override {}
        float seconds = 0;
    } timer;
    auto& offer = SceneObject::Create("ReRoll").Add<ReRollManager>();
    offer.SetTimer(timer);
    dice_->SetReRoll(offer);
    dice_->SetPlayerZone(Own);
    StartTurn();
    dice_->ClickRollDicesAsLocalPlayer();
    const float start = application->Clock().Time();
    EXPECT_LT(timer.seconds, 5) << "a server that refuses the roll waits no longer, and tells no time";
    Tell({3, 4});
    application.Step(100);
    const bool& isOpen = Get<Providers::IReRollStateProvider>().ActiveReRollTimer;
    EXPECT_TRUE(isOpen);
    EXPECT_EQ(game->acceptedRolls, 0) << "the player may still want others";

    Signals::RoomVars::LastTimerChangedSignal late;
    late.IsReRoll = true;
    for (const float seconds : {30.f, 4.f}) {
        late.TimerSeconds = seconds;
        Publish(late);
        EXPECT_FLOAT_EQ(application->Clock().Time() + timer.seconds, start + seconds) << "it runs since the tap";
    }
    dice_->KeepRolledDice();
    Publish(late);
    EXPECT_FALSE(isOpen) << "the player has chosen";
}

// All at the table hear of an offer. Whoever loses the line keeps the roll.
TEST_F(DiceOfABox, AreOfferedAnewOnlyToTheirPlayer) {
    Get<Providers::IConfigProvider>().OnConfigReceived(
        std::make_shared<Models::GameConfig>(Models::GameConfig{.ReRollEnabled = true}));
    constexpr int Own = 1, Other = 2;
    auto& offer = SceneObject::Create("ReRoll").Add<ReRollManager>();
    offer.SetPlayerZone(Own);
    application.Step();
    const auto players = std::make_shared<std::vector<Models::Player>>(2);
    players->at(0).Zone = Own;
    players->at(1).Zone = Other;
    Signals::RoomVars::LastTimerChangedSignal time;
    time.TimerSeconds = 5;
    time.IsReRoll = true;
    const auto isOffered = [&](int zoneOnTurn) {
        Get<Providers::IPlayersProvider>().OnPlayersReceived(players, zoneOnTurn, Models::GameActionType::ROLL_DICE);
        Publish(time);
        return Get<Providers::IReRollStateProvider>().ActiveReRollTimer;
    };
    Publish(DiceClickedSignal());
    EXPECT_FALSE(isOffered(Other));
    EXPECT_TRUE(isOffered(Own));
    Publish(ChangeDiceActivationStateSignal());
    EXPECT_FALSE(Get<Providers::IReRollStateProvider>().ActiveReRollTimer);
    EXPECT_FALSE(isOffered(Own)) << "the old time, told again";
    Publish(DiceClickedSignal());
    EXPECT_TRUE(isOffered(Own));
    offer.ReRoll();
    EXPECT_TRUE(isOffered(Own)) << "others can be had as well";
    Publish(DiceClickedSignal());
    offer.ReRoll();
    EXPECT_FALSE(isOffered(Own)) << "the time for the dice that are gone";
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation::Dices
