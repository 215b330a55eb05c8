#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/lobby/doors.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "engine/input/touch.h"
#include "engine/net/multiplayer_client.h"
#include "engine/render/dim.h"
#include "engine/render/raised.h"
#include "tests/support/drawn_game.h"
#include "tests/support/led_guest.h"

namespace {

using engine::Vec2;
using test_support::LedGuest;

/// A new guest in front of a real screen, who taps it as people do.
class TutorialTest : public testing::Test, public test_support::DrawnGame {
protected:
    TutorialTest() : DrawnGame(720, 1280, "en-GB") { server.Options().leadsNewGuests = true; }

    void TearDown() override { EXPECT_THAT(app.errors, testing::IsEmpty()); }

    bool Reads(const std::string& words, double seconds = 20) {
        return Until([&] { return LedGuest::Words() == words; }, seconds);
    }
    void Touch(Vec2 place) {
        auto& input = app->Get<engine::Input>();
        input.Press(0, place);
        StartedGame::Run(0.1);
        input.Release(0, place);
        StartedGame::Run(0.1);
    }
    void TapWhereTheHandTaps() {
        ASSERT_TRUE(Until([] { return LedGuest::TapOfHand().has_value(); }, 3));
        Touch(*LedGuest::TapOfHand());
    }
    void PressBack() {
        app->Get<engine::Input>().PressKey(engine::Key::Escape);
        StartedGame::Run(0.3);
    }
    /// Nothing of the tutorial is in the way.
    bool IsEverythingOpen() {
        const auto areas = app->Scenes().FindAll<engine::TouchArea>();
        return !LedGuest::Step() && std::ranges::all_of(areas, [this](const engine::TouchArea* area) {
            return app->Get<engine::TouchSystem>().IsOpenFor(area->Object());
        });
    }
    /// The line is gone by then, and the missions begin anew with the next login.
    void SleepInTheBackground() {
        app->Pause(true);
        PassTime(40);
        app->Pause(false);
        ASSERT_TRUE(Until([] { return !IsConnected(); }, 10));
        ASSERT_TRUE(ComesBack());
        StartedGame::Run(3);
    }
    void ComeToTheDice() {
        Start();
        ASSERT_TRUE(Reads("Welcome!"));
        TapWhereTheHandTaps();
        ASSERT_TRUE(Reads("Take a seat!"));
        TapWhereTheHandTaps();
        ASSERT_TRUE(Reads("You are not alone!"));
        TapWhereTheHandTaps();
        ASSERT_TRUE(Reads("Roll the dice!"));
    }
    /// Not every roll moves a pawn. After the first one the player knows how to go on.
    void RollUntilAPawnMoves() {
        const auto isToChoose = [this] { return LedGuest::Words() == "Choose a pawn!" || (Tap("Hint/Plate"), false); };
        ASSERT_TRUE(Until(isToChoose, 120));
    }
};

/// Each step points at objects by their names: one that is renamed ends the tutorial for everybody.
TEST_F(TutorialTest, TheHandLeadsFromTheLobbyThroughTheFirstTurn) {
    ComeToTheDice();
    EXPECT_TRUE(IsIn("GameScene"));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Until([this] { return IsEverythingOpen(); }, 2)) << "the dice are rolling";
    RollUntilAPawnMoves();
    TapWhereTheHandTaps();
    ASSERT_TRUE(Reads("Where to?"));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Reads("Well done!"));
}

TEST_F(TutorialTest, OnlyWhatIsMeantTakesTouchesUntilThePlayerWantsToBeAlone) {
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    for (const Vec2 place : {Vec2{60, 60}, Vec2{360, 80}, Vec2{90, 1210}, Vec2{640, 1210}, Vec2{700, 640}})
        Touch(place);
    EXPECT_EQ(LedGuest::Words(), "Welcome!") << "nothing else has opened";
    PressBack();
    EXPECT_TRUE(IsEverythingOpen());
    EXPECT_TRUE(IsIn("LobbyScene"));
    StartedGame::Run(5);
    EXPECT_TRUE(IsEverythingOpen());
    ASSERT_TRUE(Tap("TWO"));
    EXPECT_TRUE(Reads("Take a seat!")) << "whoever goes on alone is led again from there";
}

/// Off and on again would be a flash in the player's eyes.
TEST_F(TutorialTest, TheDarkStaysFromStepToStep) {
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    StartedGame::Run(0.5);
    const auto darkness = [this] {
        const auto dims = app->Scenes().FindAll<engine::Dim>();
        return dims.empty() ? 0 : dims.front()->Alpha();
    };
    const float dark = darkness();
    TapWhereTheHandTaps();
    float least = dark;
    EXPECT_TRUE(Until([&] { return least = std::min(least, darkness()), LedGuest::Words() == "Take a seat!"; }, 5));
    EXPECT_EQ(least, dark);
    PressBack();
    EXPECT_EQ(darkness(), 0);
}

TEST_F(TutorialTest, TouchesAreBlockedForTheWholeTimeAlsoWhenTheStepEndsBefore) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Welcome"},
                    {"type": "BlockAllInputUIAction", "duration": 3}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 1}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    ASSERT_TRUE(Until([] { return !LedGuest::Step(); }, 2));
    StartedGame::Run(1);
    EXPECT_FALSE(IsEverythingOpen());
    EXPECT_TRUE(Until([this] { return IsEverythingOpen(); }, 2));
}

/// There one object takes the touches of all widgets.
TEST_F(TutorialTest, OnlyWhatIsMeantTakesTouchesInTheOlderLobby) {
    ChooseOlderLobby();
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "TapTutorialUIAction", "ref_widget": "ButtonPlayNow"}],
        "conditions": [{"type": "TapTutorialUICondition", "widget": "ButtonPlayNow"}]},)");
    Start();
    ASSERT_TRUE(Until([] { return LedGuest::Step(); }, 30));
    const auto touch = [this](const char* button) {
        Picture();  // older widgets take touches where they are seen
        const engine::Vec3 place = app->Scenes().FindObject(button)->Transform().Position();
        Touch(engine::Camera::Main()->WorldToScreen(place));
        StartedGame::Run(1);
    };
    for (const char* const button : {"ButtonCoins", "ButtonMatchList", "ButtonCreateGame", "ButtonBuyCoins"}) {
        touch(button);
        EXPECT_TRUE(LedGuest::Step()) << button;
    }
    touch("ButtonPlayNow");
    EXPECT_FALSE(LedGuest::Step());
}

/// A step may be hidden, shown again, or over: somebody has written all the same, and only once.
TEST_F(TutorialTest, LinesInTheChatComeOnceWhateverThePlayerDoes) {
    ChangeServerProperties(R"("uid": "choose_players",
        "delay": 0.8,
        "actions": [)",
                           R"({"type": "ChatMessageTutorialUIAction", "user_id": 5, "user_name": "Ann", "delay": 3,
                               "message": "Tutorial.Welcome"},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    int lines = 0;
    KestrowLib::ChatMessageManager::Current().OnChatMessageReceived.AddListener(
        {static_cast<StartedGame&>(*this), [&](const KestrowLib::ChatMessageItemPtr&) { ++lines; }});
    PressBack();
    EXPECT_TRUE(Until([&] { return lines > 0; }, 5));
    StartedGame::Run(5);
    EXPECT_EQ(lines, 1);
}

/// A server may speak of things that this version doesn't have.
TEST_F(TutorialTest, WordsComeAlsoWithoutWhatTheyAreAbout) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "ArrowTutorialUIAction", "ref_widget": "Nowhere"},
                    {"type": "TextTutorialUIAction", "text": "Tutorial.Welcome", "ref_widget": "Nowhere"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 2}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    EXPECT_FALSE(app->Scenes().FindObject("Room/Arrow")) << "there is nothing to point at";
    EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 3));
}

TEST_F(TutorialTest, AStepStaysWhileTheQuestIsWhereNothingIsSeen) {
    ChangeServerProperties(R"("uid": "choose_table)", "_later");
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Welcome"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 5}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    KestrowLib::MissionsManager::Get().CreateNewAtom("tutorial.selectroom");
    StartedGame::Run(3);
    EXPECT_EQ(LedGuest::Words(), "Welcome!");
    EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 3));
}

/// Else the player doesn't know that it has to be done once more.
TEST_F(TutorialTest, AStepComesAgainWhenTheQuestWantsMoreOfTheSame) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "match_over",
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Table"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 1}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    for (int i = 0; i < 2; ++i) {
        KestrowLib::MissionsManager::Get().CreateNewAtom("gameplayed");
        EXPECT_TRUE(Reads("Take a seat!", 2)) << i;
        EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 3)) << i;
    }
}

TEST_F(TutorialTest, AThingThatNeverComesHoldsNobodyUp) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "TapTutorialUIAction", "ref_widget": "Nowhere"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 2}]},)");
    Start();
    const auto isLed = [this] { return !app->Scenes().FindAll<LedGuest::TutorialStep>().empty(); };
    ASSERT_TRUE(Until(isLed));
    EXPECT_TRUE(Until([&] { return !isLed(); }, 12));
}

/// Nobody can touch the bar of the levels, and nobody has to.
TEST_F(TutorialTest, ThingsToLookAtAreLitToo) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "DimFocusTutorialUIAction", "ref_widget": "Header/Level"},
                    {"type": "TextTutorialUIAction", "text": "Tutorial.Welcome", "ref_widget": "Header/Level"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 2}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    EXPECT_TRUE(app->Scenes().FindObject("Header/Level")->Get<engine::Raised>());
    EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 3));
}

TEST_F(TutorialTest, AnyOfTheLitButtonsWillDo) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "DimFocusTutorialUIAction", "ref_widget": "NewGame", "extra_ref_widgets": ["OpenGames"]}],
        "conditions": [{"type": "TapTutorialUICondition", "widget": "NewGame, OpenGames"}]},)");
    Start();
    ASSERT_TRUE(Until([this] { return app->Scenes().FindObject("OpenGames"); }));
    auto* const other = app->Scenes().FindObject("OpenGames");
    other->SetActive(false);
    ASSERT_TRUE(Until([] { return LedGuest::Step(); }));
    other->SetActive(true);  // it comes later
    StartedGame::Run(0.2);
    const engine::Vec3 place = other->Transform().Position();
    Touch(engine::Camera::Main()->WorldToScreen(place));
    EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 1));
}

/// Nothing else of it is seen.
TEST_F(TutorialTest, TheDarkBehindARaisedThingIsThereAsLongAsTheStep) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players", "delay": 2,
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Welcome"},
                    {"type": "SortOrderTutorialUIAction", "ref_widget": "TWO", "sort_dim_widget": "Night"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 2}]},)");
    Start();
    ASSERT_TRUE(ComesToLobby());
    auto& dark = engine::SceneObject::Create("Dark", engine::SceneObject::Create("Night"));
    dark.SetActive(false);
    ASSERT_TRUE(Reads("Welcome!"));
    StartedGame::Run(0.1);
    EXPECT_TRUE(dark.IsActive());
    EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 3));
    EXPECT_FALSE(dark.IsActive());
}

struct BlockingStep {
    const char* filter;
    bool opensMissions;
};
class BlockingStepTest : public TutorialTest, public testing::WithParamInterface<BlockingStep> {};

TEST_P(BlockingStepTest, OpensOnlyViewsThatItNames) {
    ChangeServerProperties(R"("stepconfigs": [)", std::string(R"({"uid": "choose_players",
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Welcome"},
                    {"type": "BlockPopupsTutorialUIAction")") +
                                                      GetParam().filter + R"(}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 9}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    StartedGame::Run(0.1);
    KestrowLib::Doors::Current().Open("missions");
    StartedGame::Run(2);
    EXPECT_EQ(KestrowLib::IPopups::Current().IsOpen("DailyMissionsPopup"), GetParam().opensMissions);
}
INSTANTIATE_TEST_SUITE_P(, BlockingStepTest,
                         testing::Values(BlockingStep{"", true}, BlockingStep{R"(, "filter": "")", false},
                                         BlockingStep{R"(, "filter": "BattlePassPopup,DailyMissionsPopup")", true}));

class WaitingStepTest : public TutorialTest, public testing::WithParamInterface<std::string> {};

TEST_P(WaitingStepTest, EndsWhenTheScreenThatItNamesCloses) {
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Welcome"}],
        "conditions": [{"type": "PopupCloseTutorialUICondition", "popup": ")" +
                                                      GetParam() + R"("}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    KestrowLib::IPopups::Current().Open({.popup = GetParam()});
    ASSERT_TRUE(Until([] { return !LedGuest::Step(); }, 5)) << "it lies behind that";
    StartedGame::Run(1);
    KestrowLib::IPopups::Current().Close(GetParam());
    EXPECT_TRUE(Until([this] { return app->Scenes().FindAll<LedGuest::TutorialStep>().empty(); }, 3));
}
INSTANTIATE_TEST_SUITE_P(, WaitingStepTest, testing::Values("PopupRewards", "PopupInbox"));

TEST_F(TutorialTest, MessagesWaitForAStepThatBlocksThemInTheOlderLobby) {
    ChooseOlderLobby();
    ChangeServerProperties(R"("stepconfigs": [)", R"({"uid": "choose_players",
        "actions": [{"type": "TextTutorialUIAction", "text": "Tutorial.Welcome"},
                    {"type": "BlockPopupsTutorialUIAction"}],
        "conditions": [{"type": "WaitTutorialUICondition", "duration": 3}]},)");
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    StartedGame::Run(0.1);
    KestrowLib::NodePopups::ShowMessage("Something else");
    const auto isTold = [] { return KestrowLib::NodePopups::FindPopup<KestrowLib::PopupSystem>() != nullptr; };
    EXPECT_FALSE(Until(isTold, 2));
    EXPECT_TRUE(LedGuest::Step());
    EXPECT_TRUE(Until(isTold, 3));
    EXPECT_FALSE(LedGuest::Step());
}

TEST_F(TutorialTest, GoesOnAfterALostConnection) {
    ComeToTheDice();
    auto& network = server.Network();
    network.Cut(*network.FindUser(KestrowLib::IGameClient::Current().MySelf()->name));
    ASSERT_TRUE(Until([] { return !IsConnected(); }, 60));
    EXPECT_TRUE(IsEverythingOpen()) << "the player has to answer questions about the line";
    ASSERT_TRUE(ComesBack());
    EXPECT_TRUE(Reads("Roll the dice!", 60));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Until([this] { return IsEverythingOpen(); }, 2));
}

TEST_F(TutorialTest, GoesOnAfterAPause) {
    ComeToTheDice();
    app->Pause(true);
    PassTime(2);
    app->Pause(false);
    EXPECT_FALSE(Until([this] { return !IsIn("GameScene"); }, 2)) << "there is nothing to catch up with";
    EXPECT_TRUE(Reads("Roll the dice!"));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Until([this] { return IsEverythingOpen(); }, 2));
    EXPECT_THAT(app.errors, testing::IsEmpty());
}

TEST_F(TutorialTest, IsThereAgainAfterALongPauseWhateverIsOpen) {
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    for (const char* const words : {"Take a seat!", "You are not alone!"}) {
        TapWhereTheHandTaps();
        ASSERT_TRUE(Reads(words));
        SleepInTheBackground();
        EXPECT_TRUE(Reads(words)) << words;
    }
    TapWhereTheHandTaps();
    EXPECT_TRUE(Reads("Roll the dice!"));
}

/// They aren't asked for again.
TEST_F(TutorialTest, LeadsThroughRoomsThatAreKnownAlready) {
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    TapWhereTheHandTaps();
    ASSERT_TRUE(Reads("Take a seat!"));
    PressBack();
    ASSERT_TRUE(Until([this] { return Tap("Back/Button"); }));
    SleepInTheBackground();
    ASSERT_TRUE(Reads("Welcome!"));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Reads("Take a seat!"));
}

TEST_F(TutorialTest, BeginsAnewInTheLobbyWhereTheMatchCantGoOn) {
    ComeToTheDice();
    app->Scenes().Load("RecoveredConnectionScene");
    ASSERT_TRUE(Until([this] { return IsIn("LobbyScene"); }));
    EXPECT_TRUE(Reads("Welcome!"));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Reads("Take a seat!"));
}

/// The backend answers before the game server has said where the player is.
TEST_F(TutorialTest, BeginsAnewInTheLobbyWhenTheLineBreaksOnTheWayToTheTable) {
    Start();
    for (const char* const words : {"Welcome!", "Take a seat!", "You are not alone!"}) {
        ASSERT_TRUE(Reads(words));
        TapWhereTheHandTaps();
    }
    ASSERT_TRUE(Until([this] { return IsIn("GameScene"); }));
    auto& network = server.Network();
    bool& isStalled = network.faults.isStalled;
    isStalled = true;
    network.Cut(*network.FindUser(KestrowLib::IGameClient::Current().MySelf()->name));
    StartedGame::Run(3);
    isStalled = false;
    backend.Options().mishap = [&isStalled](const sandbox::BackendCall& call) {
        isStalled = isStalled || call.path.starts_with("/web/missions/");
        return sandbox::CallMishap();
    };
    ASSERT_TRUE(Until([&] { return isStalled; }, 30));
    StartedGame::Run(1);
    backend.Options().mishap = {};
    isStalled = false;
    ASSERT_TRUE(Until([this] { return IsIn("LobbyScene"); }, 30));
    EXPECT_TRUE(Reads("Welcome!"));
}

/// The game of the same guest that somebody killed at the table.
class KilledGame : public virtual engine::Tracked {
public:
    KilledGame(sandbox::GameServer& server, const sandbox::Account& guest)
        : client_(engine::MultiplayerClientFactory(
                      {.open = server.Network().MemoryConnector(), .clock = server.Options().clock})
                      .Create()),
          guest_(guest) {
        for (const auto type : engine::multiplayer_events::All)
            client_->AddListener(type, engine::IMultiplayerClient::Listener::Of<&KilledGame::Hear>(this));
        client_->Connect("sandbox", 1);
    }
    bool IsAtTable() {
        client_->ProcessEvents();
        const auto room = client_->LastJoinedRoom();
        return room && room->isGame;
    }
    void SayReady() { client_->Send(engine::ExtensionRequest{"game.clientReady", {}, client_->LastJoinedRoom()}); }

private:
    void Hear(const engine::MultiplayerEventPtr& event) {
        if (event->type == "connection")
            client_->Send(engine::LoginRequest{guest_.user, guest_.password, "Rudivirod", {}});
        if (event->type == "login")
            client_->Send(engine::ExtensionRequest{
                "room.play", {{"mode", "tandrelRudivirod"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TUTORIAL"}}});
    }

    std::shared_ptr<engine::IMultiplayerClient> client_;
    const sandbox::Account& guest_;
};

class KilledTutorialTest : public TutorialTest, public testing::WithParamInterface<bool> {};

TEST_P(KilledTutorialTest, GoesOnWhereTheServerHasThePlayer) {
    const bool hasBegun = GetParam();
    const auto& guest = *server.People().Find(backend.Players().Find("guest of the test").account);
    KilledGame before(server, guest);
    ASSERT_TRUE(Until([&] { return before.IsAtTable(); }));
    if (hasBegun) before.SayReady();
    StartedGame::Run(0.5);
    Start();
    EXPECT_TRUE(Reads(hasBegun ? "Roll the dice!" : "Welcome!", 60)) << "nobody waits for a match that hasn't begun";
    EXPECT_TRUE(IsIn(hasBegun ? "GameScene" : "LobbyScene"));
    TapWhereTheHandTaps();
    EXPECT_TRUE(Until([this] { return IsEverythingOpen(); }, 2));
}
INSTANTIATE_TEST_SUITE_P(, KilledTutorialTest, testing::Bool());

class IdleTutorialTest : public TutorialTest, public testing::WithParamInterface<std::string> {};

TEST_P(IdleTutorialTest, LeavesWhoeverDoesNothingToTheMatch) {
    ComeToTheDice();
    if (GetParam() != "Roll the dice!") {
        TapWhereTheHandTaps();
        RollUntilAPawnMoves();
    }
    if (GetParam() == "Where to?") TapWhereTheHandTaps();
    ASSERT_TRUE(Reads(GetParam()));
    ASSERT_TRUE(Until([this] { return app->Scenes().FindObject("TakeBack"); }, 90)) << "the server plays by now";
    EXPECT_TRUE(Until([this] { return IsEverythingOpen(); }, 2)) << "and the player can take over again";
    EXPECT_TRUE(Tap("TakeBack"));
}
INSTANTIATE_TEST_SUITE_P(, IdleTutorialTest, testing::Values("Roll the dice!", "Choose a pawn!", "Where to?"));

/// It takes no tutorial for done before a match has been played, and says so while they are read.
TEST_F(TutorialTest, TheLastWordsStayWhateverTheBackendAnswers) {
    backend.Faults().Set("/web/missions/status/*", {.delay = std::chrono::seconds(3)}, 1);
    Start();
    ASSERT_TRUE(Reads("Welcome!"));
    for (const char* const atom : {"gameplayed", "tutorial.enterlobby"})
        KestrowLib::MissionsManager::Get().CreateNewAtom(atom);
    const std::string last = "What a first match!";
    ASSERT_TRUE(Reads(last));
    EXPECT_FALSE(Until([&] { return LedGuest::Words() != last; }, 7));
    EXPECT_TRUE(Until([] { return !LedGuest::Step(); }, 3));
}

TEST_F(TutorialTest, IsOnlyForThoseWhoHaveNeverPlayed) {
    server.People().Find(backend.Players().Find("guest of the test").account)->gamesPlayed = 1;
    Start();
    ASSERT_TRUE(ComesToLobby());
    StartedGame::Run(5);
    EXPECT_TRUE(IsEverythingOpen());
    EXPECT_FALSE(TandrelRudivirod::Domain::IMatchTutorial::Current().IsTutorialActive());
}

}  // namespace
