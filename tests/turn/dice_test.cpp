#include <gmock/gmock.h>

#include <filesystem>

#include "client/match/rules/dice_stack.h"
#include "client/turn/dice/dice_roll_manager.h"
#include "client/turn/dice/dice_stack_view.h"
#include "client/turn/turn_module.h"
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
        services.Add<Systems::DiceStack::IDiceStack, Systems::DiceStack::DiceStack>();
        GameFramework::TurnModule().AddServices(services, GameFramework::GameMode::Ludo);
        KestrowLib::IOC::ActiveContainer::Inject(services.Create());
        const auto box = application->Assets().Load<const engine::SceneObject>("templates/match/player_box");
        box_ = &KestrowLib::IOC::ActiveContainer::Instantiate(box);
        dice_ = box_->GetAllInTree<DiceRollManager>(true).front();
        dice_->SetMainPlayer(true);
        application.Step();
    }

    ~DiceOfABox() override { application->Scenes().Clear(); }

    void StartTurn() {
        dice_->Object().SetActive(true);
        dice_->StartTurn();
        application.Step();
    }
    void Tell(const std::vector<int>& values) {
        auto roll = std::make_shared<Models::DiceRoll>();
        for (const int value : values) roll->Dice.emplace_back().Value = value;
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
    EXPECT_THAT(application.errors, testing::IsEmpty());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation::Dices
