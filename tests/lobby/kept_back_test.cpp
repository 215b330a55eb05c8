#include <gmock/gmock.h>

#include "client/features/lobby/doors.h"
#include "client/features/rewards/collections/popup_collections.h"
#include "engine/input/input.h"
#include "engine/render/text_renderer.h"
#include "tests/support/started_game.h"

namespace {

using namespace KestrowLib;
using sandbox::CallMishap;
using testing::IsEmpty;

/// What a bad line has kept back comes by itself, without a login and without a tap.
class KeptBack : public testing::Test {
protected:
    const engine::SceneObject* Find(const char* object) { return game.app->Scenes().FindObject(object); }
    void LoseOneAnswer(const std::string& command) { lost_.push_back(command); }

    test_support::StartedGame game;

private:
    bool IsLost(const std::string& command) { return std::erase(lost_, command) > 0; }

    std::vector<std::string> lost_;
    const bool isListening_ = [this] {
        game.server.Network().faults.delay = [this](const auto&, const std::string& command) {
            return IsLost(command) ? std::nullopt : std::optional(std::chrono::milliseconds(0));
        };
        return true;
    }();
};

TEST_F(KeptBack, OnTheWayIn) {
    const auto hasBadge = [](const char* door) { return [door] { return Doors::Current().Badge(door) > 0; }; };
    const struct {
        const char* what;
        const char* call;
        std::function<bool()> isThere;
    } parts[] = {
        {"tables", "*/game/modes", [&] { return Find("Modes/Scroll/Content/TWO") != nullptr; }},
        {"the backend's button", "*/gameui/*/preferences", [&] { return Find("RemoteButton") != nullptr; }},
        {"portrait", "/mc-avatar/user/*", [&] { return Find("Portrait/Shape/Face/Face") != nullptr; }},
        {"collections", "*/collections/*/status/", hasBadge("collections")},
        {"quiz", "*/minigame/quiz/question", hasBadge("quiz")},
        {"wheel", "*/extrabonus", hasBadge("wheel")},
        {"present of the day", "lobby.dailybonus", hasBadge("dailyBonus")},
        {"gift of the day", "lobby.haveRewardAction", [] { return Doors::Current().IsThere("dailyGift"); }},
    };
    std::vector<std::string> all;
    for (const auto& part : parts) {
        all.push_back(part.what);
        game.backend.Faults().Set(part.call, {.kind = CallMishap::Kind::Refused}, 1);
        LoseOneAnswer(part.call);
    }
    const auto missing = [&] {
        std::vector<std::string> names;
        for (const auto& part : parts)
            if (!part.isThere()) names.push_back(part.what);
        return names;
    };
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(3);
    EXPECT_EQ(missing(), all);
    game.Run(10);
    EXPECT_THAT(missing(), IsEmpty());
    EXPECT_EQ(Find("Modes/Problem"), nullptr);
}

/// Nobody has points below the first level, so none come.
TEST_F(KeptBack, LevelOfANewPlayer) {
    game.server.Network().faults.delay = [](const auto&, const std::string& command) {
        return std::chrono::seconds(command == "lobby.userVariables" ? 5 : 0);
    };
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto level = [this] { return Find("LevelNumber")->Get<engine::TextRenderer>()->Text(); };
    game.Run(2);
    EXPECT_EQ(level(), "0");
    game.Run(10);
    EXPECT_EQ(level(), "1");
}

TEST_F(KeptBack, WhereThePlayerLooksAtIt) {
    game.ChangeServerProperties(R"("change_nick_for_all": )", "false", 4);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(3);
    const auto finds = [this](const char* part) { return [this, part] { return Find(part) != nullptr; }; };
    const auto tellsNextPrize = [this] { return !Find("NextPrize")->Get<engine::TextRenderer>()->Text().empty(); };
    const auto hasAllCollections = [this] {
        return game.app->Scenes().FindAll<TandrelRudivirod::Presentation::Ui::Popups::CollectionRow>().size() == 3;
    };
    const struct {
        const char* door;
        const char* call;
        std::function<bool()> isWhole;
    } screens[] = {{"freeCoins", "lobby.haveRewardAction", finds("ButtonShare")},
                   {"dailyBonus", "lobby.dailybonus", finds("PopupDailyBonus/Friends")},
                   {"profile", "store.inventory", finds("OwnActions/ChangeNick")},
                   {"achievements", "*/levelup/*/user", tellsNextPrize},
                   {"achievements", "lobby.achievedAchievements", finds("SpriteLock")},
                   {"games", "*/game/minigame/*/list", finds("MinigameButton")},
                   {"collections", "*/collections/*/status/?*", hasAllCollections}};
    for (const auto& [door, call, isWhole] : screens) {
        SCOPED_TRACE(call);
        LoseOneAnswer(call);
        game.backend.Faults().Set(call, {.kind = CallMishap::Kind::Refused}, 1);
        ASSERT_TRUE(Doors::Current().Open(door));
        game.Run(3);
        EXPECT_FALSE(isWhole());
        game.Run(15);
        EXPECT_TRUE(isWhole());
        game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        game.Run(2);
    }
    game.backend.Faults().Set("*/pets/inventory", {.kind = CallMishap::Kind::Refused}, 1);
    ASSERT_TRUE(game.Tap("Pets"));
    game.Run(3);
    EXPECT_NE(Find("PetsTab/Failed"), nullptr);
    game.Run(10);
    EXPECT_NE(Find("PetSelectorBox0"), nullptr);
}

}  // namespace
