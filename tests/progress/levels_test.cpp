#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/progress/levels/level_progression_bar.h"
#include "client/features/progress/levels/level_up_popup.h"
#include "client/features/progress/levels/popup_level_up.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/text_renderer.h"
#include "tests/progress/progress_game.h"
#include "tests/support/sounds.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::IsEmpty;

/// The whole game, and a sandbox that can announce a level when it likes.
class LevelsGame : public test_support::ProgressGame {
protected:
    bool IsCelebrating() { return game.Get<Kestrow::SDK::Views::IUIViewService>().IsViewOpen<LevelUpPopup>(); }
    bool Celebrates() {
        return game.Until([this] { return IsCelebrating(); });
    }
    bool Claims() {
        return game.Press("Claim") && game.Until([this] { return !IsCelebrating(); });
    }
    std::string TextOf(const char* object) {
        const auto* const found = game.app->Scenes().FindObject(object);
        return found ? found->Get<engine::TextRenderer>()->Text() : "";
    }
    bool RisesInAMatch() {
        game.SitDown();
        const auto isThere = [this] { return game.IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); };
        if (!game.Until(isThere, 30)) return false;
        Own().experience = 130;
        Wait(3);
        return true;
    }
    void Announce(std::int32_t level) {
        const GameServerObject coins{{"t", 2}, {"de", "lobby.coins"}, {"int", 50}};
        game.server.Tell(Own(), "lobby.levelUp", {{"l", level}, {"ben", GameServerArray::Of(coins)}});
    }
};

TEST_F(LevelsGame, FillTheBarAndAreCelebratedOnce) {
    Enter();
    const std::int64_t coins = Own().coins;
    Own().experience = 130;
    ASSERT_TRUE(Celebrates());
    EXPECT_EQ(TextOf("LevelNumber"), "2");
    ASSERT_TRUE(Claims());
    Wait(3);
    EXPECT_FALSE(IsCelebrating());
    EXPECT_EQ(TextOf("Now"), "30");
    EXPECT_EQ(Own().coins, coins + 200);
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(LevelsGame, AreLeftWhereTheyAreWhenTheProgramEndsInTheMidstOfAGain) {
    Enter();
    Own().experience = 30;
    const auto isShining = [this] {
        const auto* const shine = game.app->Scenes().FindFirst<LevelProgressionBar>()->Object().FindChild("Shine");
        return shine->Get<Kestrow::SDK::Tweening::Sequencer::TweenSequencer>()->IsPlaying();
    };
    ASSERT_TRUE(game.Until(isShining));
    game.app->Shutdown();
    game.Kill();
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// As the present of the shop does while it is on its way.
TEST_F(LevelsGame, LetTheProgramEndAlsoWhileAGainIsHeldBack) {
    Enter();
    std::optional<KestrowLib::MutedNotifications> held(std::in_place);
    game.app->Shutdown();
    held.reset();
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// Whatever comes first, there is one celebration for each level.
TEST_F(LevelsGame, AreCelebratedAlsoWhenTheNewsComesAfterThePoints) {
    Enter();
    game.server.Options().levelReached = {};
    Own().experience = 130;
    Wait(4);
    EXPECT_FALSE(IsCelebrating()) << "nobody has said so";
    Announce(2);
    ASSERT_TRUE(Celebrates());
    ASSERT_TRUE(Claims());

    Announce(3);
    Wait(4);
    EXPECT_FALSE(IsCelebrating()) << "its points aren't there yet";
    game.backend.Faults().Set("/mc-pets/energy/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    Own().experience = 210;
    ASSERT_TRUE(Celebrates()) << "also when nobody knows the energy";
    ASSERT_TRUE(Claims());
    Wait(3);
    EXPECT_FALSE(IsCelebrating());
}

TEST_F(LevelsGame, AreCelebratedOneAfterTheOther) {
    Enter();
    game.server.Options().levelReached = {};
    Announce(2);
    Own().experience = 130;
    ASSERT_TRUE(Celebrates());
    Announce(3);
    Own().experience = 230;
    Wait(1);
    ASSERT_TRUE(Claims());
    ASSERT_TRUE(Celebrates()) << "it came while the player looked at the first one";
    ASSERT_TRUE(Claims());
}

TEST_F(LevelsGame, AreAllCelebratedBeforeTheChestsThatTheyBring) {
    Enter();
    const auto isChestOpen = [] { return KestrowLib::IPopups::Current().IsOpen("PopupPromo"); };
    Own().experience = 130;
    ASSERT_TRUE(Celebrates());
    Own().experience = 230;
    Wait(1);
    ASSERT_TRUE(Claims());
    ASSERT_TRUE(game.Until([&] { return IsCelebrating() || isChestOpen(); }));
    EXPECT_FALSE(isChestOpen());
    ASSERT_TRUE(Claims());
    EXPECT_TRUE(game.Until(isChestOpen));
}

TEST_F(LevelsGame, DontHoldUpWhatComesNextWhenATutorialLetsNothingOpen) {
    Enter();
    game.Get<Kestrow::SDK::Views::IUIViewService>().BlockViews(std::vector<std::string>{"PetSelectorPopup"});
    Own().experience = 130;
    EXPECT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupPromo"); }, 20));
    EXPECT_FALSE(IsCelebrating());
}

/// Whoever has lost the line for long logs in anew.
TEST_F(LevelsGame, AreCelebratedTogetherAfterTheNextLogin) {
    Enter();
    ASSERT_TRUE(KestrowLib::Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupRankingCrowns"); }));
    Own().experience = 330;
    Wait(1);
    int logins = 0;
    KestrowLib::ConnectionEvents::OnLoginComplete.AddListener({game, [&] { ++logins; }});
    game.PassTime(5'400);
    ASSERT_TRUE(game.Until([&] { return logins > 0; }, 30));
    EXPECT_FALSE(IsCelebrating());
    KestrowLib::IPopups::Current().Close("PopupRankingCrowns");
    ASSERT_TRUE(Celebrates());
    Wait(1);
    const auto place = [this](const char* reward) {
        return game.app->Scenes().FindObject(reward)->Transform().Position().Xy();
    };
    EXPECT_LT(place("Benefit3").y, place("Benefit2").y) << "a row of three fills the screen";
}

TEST_F(LevelsGame, WaitForTheLobbyWhenTheyComeInAMatch) {
    Enter();
    ASSERT_TRUE(RisesInAMatch());
    EXPECT_FALSE(IsCelebrating());
    game.Get<Domain::Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene") && IsCelebrating(); }, 30));
    ASSERT_TRUE(Claims());
}

TEST_F(LevelsGame, AreCelebratedAlsoWhenAnotherPlayersWaitedAtTheirLogout) {
    Enter();
    ASSERT_TRUE(RisesInAMatch());
    KestrowLib::IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }, 30));
    ASSERT_TRUE(game.Press("Guest"));
    const auto isHome = [this] {
        if (!game.player->question.empty()) game.player->Answer(0);
        return game.IsIn("LobbyScene") && game.IsConnected() && !KestrowLib::Traveler::IsTraveling();
    };
    ASSERT_TRUE(game.Until(isHome, 30));
    Wait(2);
    EXPECT_FALSE(IsCelebrating());
    const std::int64_t other = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    game.server.People().Find(other)->experience = 130;
    EXPECT_TRUE(Celebrates());
}

struct OlderLevels {
    bool isInOlderLobby, hasPets;
};
/// Nobody has a bar that celebrates without pets, nor in the older lobby.
class OlderLevelsGame : public LevelsGame, public testing::WithParamInterface<OlderLevels> {
protected:
    void EnterWithoutBar() {
        if (GetParam().isInOlderLobby) game.ChooseOlderLobby();
        if (!GetParam().hasPets) game.ChangeServerProperties(R"("name": "pets.enabled", "enabled": [)", "false", 4);
        game.Start();
        ASSERT_TRUE(game.Until([this] { return IsHome() && game.IsConnected(); }, 30));
        Wait(1);
    }
    bool IsHome() { return game.IsIn(GetParam().isInOlderLobby ? "OlderLobbyScene" : "LobbyScene"); }
};

TEST_P(OlderLevelsGame, SoundAndComeBeforeTheirChestsAsWell) {
    EnterWithoutBar();
    const auto isOpen = [](const char* popup) { return KestrowLib::IPopups::Current().IsOpen(popup); };
    Own().experience = 130;
    ASSERT_TRUE(game.Until([&] { return isOpen("PopupLevelUp") || isOpen("PopupPromo"); }));
    EXPECT_FALSE(isOpen("PopupPromo"));
    for (const char* const sound : {"swish_long", "sparkle_1", "points", "sparkle_2"})
        EXPECT_TRUE(game.Until([&] { return test_support::IsHeard(sound); }, 2)) << sound;
    KestrowLib::IPopups::Current().Close("PopupLevelUp");
    EXPECT_TRUE(game.Until([&] { return isOpen("PopupPromo"); }));
}

TEST_P(OlderLevelsGame, AreCelebratedOneAfterTheOtherAsWell) {
    EnterWithoutBar();
    Own().experience = 230;
    for (const char* const level : {"2", "3"}) {
        KestrowLib::PopupLevelUp* popup = nullptr;
        ASSERT_TRUE(game.Until([&] { return (popup = game.app->Scenes().FindFirst<KestrowLib::PopupLevelUp>()); }));
        EXPECT_EQ(popup->GetChildLabel("LabelLevel")->Text(), level);
        popup->Close();
        ASSERT_TRUE(game.Until([&] { return !game.app->Scenes().FindFirst<KestrowLib::PopupLevelUp>(); }));
    }
}

TEST_P(OlderLevelsGame, AreCelebratedAfterTheMatchInWhichTheyComeAsWell) {
    EnterWithoutBar();
    ASSERT_TRUE(RisesInAMatch());
    game.Get<Domain::Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(game.Until([this] { return IsHome() && !KestrowLib::Traveler::IsTraveling(); }, 30));
    EXPECT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupLevelUp"); }, 3));
}

/// The match went on while the program didn't run.
TEST_P(OlderLevelsGame, AreCelebratedWhenTheLoginTellsOfThemAsWell) {
    Own().experience = 130;
    EnterWithoutBar();
    EXPECT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupLevelUp"); }, 5));
}
INSTANTIATE_TEST_SUITE_P(, OlderLevelsGame,
                         testing::Values(OlderLevels{false, false}, OlderLevels{true, false}, OlderLevels{true, true}));

TEST_F(LevelsGame, AreShownBetweenFriendsWherePlayersHaveNoPets) {
    game.ChangeServerProperties(R"("name": "pets.enabled", "enabled": [)", "false", 4);
    Enter();
    game.server.Options().levelReached = {};
    Announce(2);
    KestrowLib::PopupLevelUp* popup = nullptr;
    ASSERT_TRUE(game.Until([&] { return (popup = game.app->Scenes().FindFirst<KestrowLib::PopupLevelUp>()); }));
    const auto textOf = [&](const char* label) { return popup->GetChildLabel(label)->Text(); };
    EXPECT_EQ(textOf("LabelLevel"), "2");
    EXPECT_EQ(textOf("LabelRewardCoins"), "+50");

    KestrowLib::Friend other(GameServerObject{});
    other.Level = 8;
    other.Nickname = "Ana";
    popup->InitPopup(KestrowLib::ServerObject(engine::Table{{"l", 7}}), {other});
    EXPECT_EQ(textOf("LabelLevelBefore"), "6");
    EXPECT_EQ(textOf("LabelUserAfterNick"), "Ana");
    EXPECT_FALSE(popup->GetChildSceneObject("SpriteLevelAfter")->IsActive());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
