#include <gmock/gmock.h>

#include "client/features/lobby/doors.h"
#include "client/features/progress/achievements/level_up_stats_manager.h"
#include "client/features/progress/achievements/widget_achievement_list.h"
#include "engine/culture/culture.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using namespace TandrelRudivirod::Presentation::Ui::Popups;
using testing::IsEmpty;

TEST(Achievements, HangOnTheirWallWithALockUntilTheyAreReached) {
    test_support::StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    auto& account = game.backend.Players().AccountOf(game.backend.Players().Find("guest of the test"));
    account.gamesPlayed = 12;
    account.gamesWon = 1;
    account.experience = 30;
    ASSERT_TRUE(Doors::Current().Open("achievements"));
    const auto badges = [&] {
        const auto* const wall = game.app->Scenes().FindFirst<WidgetAchievementList>();
        return wall ? wall->Object().GetAllInTree<WidgetAchievement>() : std::vector<WidgetAchievement*>();
    };
    ASSERT_TRUE(game.Until([&] { return badges().size() == 9; }));
    std::string locks;
    for (const WidgetAchievement* badge : badges())
        locks += badge->Object().FindChild("SpriteLock")->IsActive() ? 'x' : '-';
    EXPECT_EQ(locks, "--x-xxxxx") << "played, won, levels";
    const auto isWaiting = [](const WidgetAchievement* badge) {
        return badge->Object().FindChild("SpriteSpinner")->IsActive();
    };
    EXPECT_TRUE(game.Until([&] { return std::ranges::none_of(badges(), isWaiting); })) << "all pictures come";

    WidgetAchievement& locked = *badges().back();
    const auto angle = [&] {
        return locked.Object().FindChild("SpriteLock/Icon")->Transform().LocalRotation().Euler().z;
    };
    for (int tap = 0; tap < 2; ++tap) {
        locked.Get<Kestrow::SDK::UI::Button>()->Click();
        EXPECT_TRUE(game.Until([&] { return std::abs(angle()) > 5; }, 0.2)) << "the lock shakes";
    }
    EXPECT_TRUE(game.Until([&] { return angle() == 0; }, 1));
    const auto* const next = game.app->Scenes().FindObject("NextPrize");
    ASSERT_TRUE(next);
    EXPECT_TRUE(game.Until([&] { return next->Get<engine::TextRenderer>()->Text().starts_with("70 "); }));

    auto& stats = LevelUpStatsManager::Current();
    for (const auto& [step, points] : {std::pair(1, 100), {2, 200}, {50, 4900}}) {
        const auto needed = stats.GetNextLevelUpPointsNeeded(LevelUpType::EXTRA_PRIZE, step);
        ASSERT_TRUE(game.Until([&] { return needed.IsDone(); }));
        EXPECT_EQ(needed.Result(), points);
    }
    EXPECT_THAT(game.app.errors, IsEmpty());
}

class AchievementsInSpanish : public testing::Test {
protected:
    AchievementsInSpanish() {
        engine::Culture::SetCurrent(engine::Culture::Find("es-ES").value());
        game.Start();
    }
    ~AchievementsInSpanish() override { engine::Culture::SetCurrent(engine::Culture::Invariant()); }

    sandbox::Account& Own() {
        return game.backend.Players().AccountOf(game.backend.Players().Find("guest of the test"));
    }
    bool IsSeen(const std::string& text) {
        return std::ranges::any_of(game.app->Scenes().FindAll<engine::TextRenderer>(), [&](const auto* label) {
            return label->Object().IsActiveInHierarchy() && label->Text() == text;
        });
    }

    test_support::StartedGame game;
};

TEST_F(AchievementsInSpanish, AreToldWhenAMatchBringsThem) {
    ASSERT_TRUE(game.ComesToLobby());
    Own().gamesPlayed = 10;
    Own().gamesWon = 1;
    for (const auto& hear : game.server.Options().matchEnded) hear(Own(), false);
    EXPECT_TRUE(game.Until([&] { return IsSeen("De siempre"); }));
    ASSERT_TRUE(game.Tap("ButtonShare"));
    EXPECT_TRUE(
        game.Until([&] { return IsSeen("Los invitados aún no pueden hacerlo. Vincula una cuenta, es un momento."); }));
    EXPECT_FALSE(game.Until([&] { return IsSeen("Primera victoria"); }, 8)) << "that was another match";
}

TEST_F(AchievementsInSpanish, CanBeAskedForAgainWhenTheServerIsSilent) {
    ASSERT_TRUE(game.ComesToLobby());
    game.server.Add("lobby.achievedAchievements", [](auto&, const auto&) { return std::nullopt; });
    ASSERT_TRUE(Doors::Current().Open("achievements"));
    EXPECT_TRUE(game.Press("Retry", 60));
    EXPECT_TRUE(game.Until([&] { return game.app->Scenes().FindObject("Waiting")->IsActiveInHierarchy(); }));
}

TEST(Achievements, ShowTheTrophiesWhereTheRankingGoesByThem) {
    test_support::StartedGame game;
    game.ChangeServerProperties(R"("game": {)", R"("new_ranking_active": true,)");
    game.backend.Players().AccountOf(game.backend.Players().Find("guest of the test")).trophies = 7;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(Doors::Current().Open("achievements"));
    const engine::SceneObject* label = nullptr;
    ASSERT_TRUE(game.Until([&] { return (label = game.app->Scenes().FindObject("trophiesAmountLabel")); }));
    EXPECT_TRUE(label->IsActiveInHierarchy());
    EXPECT_EQ(label->Get<engine::TextRenderer>()->Text(), "7");
}

TEST(Achievements, AreGroupedInTheOrderOfTheServer) {
    const auto make = [](const char* id, const char* category, int categoryOrder, const char* block, int order) {
        return AchievementExt::CreateOrEmpty(engine::Table{{"id", id},
                                                           {"title", id},
                                                           {"category", category},
                                                           {"c_ord", categoryOrder},
                                                           {"subcategory", block},
                                                           {"ord", order}});
    };
    auto nameless = make("nameless", "A", 0, "a", 0);
    nameless.Title.clear();
    const auto groups = GroupAchievements({make("4", "B", 2, "a", 1), make("3", "A", 1, "b", 2),
                                           make("1", "A", 1, "a", 1), nameless, make("2", "A", 1, "a", 1)});
    std::string all;
    for (const auto& category : groups) {
        all += category.CategoryName;
        for (const auto& block : category.Subcategories) {
            all += block.SubcategoryName;
            for (const auto& one : block.Achievements) all += one.Id;
        }
    }
    EXPECT_EQ(all, "Aa12b3Ba4");
}

TEST(Achievements, SayWhatTheyBringAndWhoHearsOfThem) {
    const engine::Table coins{{"t", 1}, {"int", 50}};
    const auto make = [&](const char* id, const char* type, bool isAchieved) {
        return AchievementExt::CreateOrEmpty(engine::Table{{"id", id},
                                                           {"title", "Won"},
                                                           {"t", type},
                                                           {"achieved", isAchieved},
                                                           {"directShare", true},
                                                           {"fb", ""},
                                                           {"ben", engine::ValueList{coins}}});
    };
    const AchievementExt one = make("one", "ACHIEVEMENT", false);
    EXPECT_EQ(one.Type, AchievementType::ACHIEVEMENT);
    EXPECT_EQ(make("odd", "A NEW SORT", false).Type, AchievementType::UNKNOWN);
    EXPECT_EQ(one.Benefits.size(), 1u);
    EXPECT_TRUE(one.DirectShare && one.HasFacebookUrl());
    EXPECT_FALSE(AchievementExt::CreateOrEmpty(engine::Table{{"id", "one"}}).HasFacebookUrl());
    EXPECT_EQ(one, AchievementExt::CreateOrEmpty(engine::Table{{"id", "one"}, {"title", "Gewonnen"}}));
    EXPECT_THAT(one.ToString(), testing::StartsWith("\nAchievement [id=one, imageUrl=, points=0, title=Won"));
    EXPECT_THAT(one.ToString(), testing::EndsWith("subcategoryOrder=0]\n"));
    const auto groups = GroupAchievements({make("secret", "HIDDEN", false), make("found", "HIDDEN", true)});
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(groups[0].Subcategories[0].Achievements, std::vector{make("found", "HIDDEN", true)});
}

}  // namespace
}  // namespace KestrowLib
