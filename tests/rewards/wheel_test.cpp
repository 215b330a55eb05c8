#include <gtest/gtest.h>

#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using Prizes = DailyBonusRoulette::Prizes;

class WheelTest : public testing::Test {
protected:
    static constexpr int Fields = 12;

    WheelTest() {
        SceneObject& root = SceneObject::Create("Wheel");
        SceneObject& body = SceneObject::Create("RouletteBody", root);
        for (int i = 0; i < Fields; ++i) {
            SceneObject& field = SceneObject::Create("Field", body);
            field.Transform().SetAngle(float(-360 / Fields * i));
            field.Add<DailyBonusRouletteSlice>();
        }
        wheel = &root.Add<DailyBonusRoulette>();
        screen.Step(2);
    }
    /// The field that it stops on; -1 when it doesn't.
    int WhereItStops() {
        for (int i = 0; i < 20 * 60 && wheel->IsPlaying(); ++i) screen.Step();
        return wheel->IsPlaying() ? -1 : wheel->CurrentSlice()->SliceId();
    }
    /// Coins at these places, credits elsewhere. Each has the id of its place.
    static Prizes MakePrizes(std::map<int, int> coins) {
        Prizes prizes;
        for (int i = 0; i < Fields; ++i)
            prizes.push_back(BenefitWrapper::CreateOrEmpty(
                engine::Table{{"id", i},
                              {"type", "INTEGER"},
                              {"description", coins.contains(i) ? "lobby.coins" : "lobby.credits"},
                              {"value", coins.contains(i) ? coins[i] : 5}}));
        return prizes;
    }
    static std::string Ids(const Prizes& prizes) {
        std::string ids;
        for (const BenefitWrapper& prize : prizes) ids += std::to_string(prize.Id) + " ";
        return ids;
    }

    test_support::GameScreen screen;
    engine::Ref<DailyBonusRoulette> wheel;
};

TEST_F(WheelTest, ComesToTheFieldAfterMoreTurnsTheFasterItRuns) {
    const auto& body = *wheel->GetChildSceneObject("RouletteBody")->Get<engine::TurningBody>();
    for (const auto& [power, turns] : {std::pair(1, 1), {5, 3}, {10, 6}}) {
        wheel->SnapTo(0);
        wheel->Spin(power, 0.1f);
        screen.Run(0.5);
        EXPECT_TRUE(wheel->CurrentSlice()->IsCurrent());
        const double from = body.Angle();
        const float toField = wheel->SliceAngle(7);
        wheel->StopAt(Fields);  // there is none
        wheel->StopAt(7);
        wheel->StopAt(2);
        EXPECT_EQ(WhereItStops(), 7);
        EXPECT_TRUE(wheel->CurrentSlice()->IsSelected());
        const double more = from - body.Angle() - double(toField < 0 ? toField + 360 : toField);
        EXPECT_NEAR(more, 360 * turns + 3, 3.1) << power;
    }
}

TEST_F(WheelTest, StopsAlsoForAPrizeThatIsNotOnIt) {
    for (const int prize : {-1, Fields}) {
        wheel->Spin(5, 0.1f);
        screen.Run(0.5);
        wheel->StopAtPrize(prize);
        EXPECT_GE(WhereItStops(), 0);
    }
}

TEST_F(WheelTest, HasItsBestPrizesWhereTheyStandOutWhenItIsPaidFor) {
    const Prizes three = MakePrizes({{3, 100}, {5, 500}, {9, 300}});
    EXPECT_EQ(Ids(wheel->SetBenefits(three, true)), "5 1 2 3 4 0 9 7 8 6 10 11 ");
    EXPECT_EQ(wheel->Slice(0)->GetLabelText(), "500");
    EXPECT_EQ(Ids(wheel->SetBenefits(MakePrizes({{3, 100}}), true)), "3 1 2 0 4 5 6 7 8 9 10 11 ");
    EXPECT_EQ(Ids(wheel->SetBenefits(three, false)), Ids(three));
}

TEST_F(WheelTest, CountsThingsByHowOftenTheyCanBeUsed) {
    using engine::Table;
    const std::pair<Table, const char*> things[] = {{{{"id", 7}, {"maxUses", 3}}, "x6"}, {{{"id", 7}}, "x2"}};
    for (const auto& [item, label] : things) {
        wheel->Slice(0)->SetPrize(BenefitWrapper::CreateOrEmpty(
            Table{{"type", "ITEM"}, {"description", "lobby.item"}, {"item", item}, {"amount", 2}}));
        EXPECT_EQ(wheel->Slice(0)->GetLabelText(), label);
    }
}

}  // namespace
}  // namespace KestrowLib
