#include <gmock/gmock.h>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/lobby/doors.h"
#include "client/features/older_table/manual_absent.h"
#include "client/features/older_table/popup_basic_end_game.h"
#include "client/features/older_table/popup_end_game.h"
#include "client/features/older_table/table_scene.h"
#include "client/screens/legacy_ui/menus/menu_option_widget.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/servers/net/users/player_avatars.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/input/screen_keyboard.h"
#include "sandbox/community/friends.h"
#include "sandbox/minigames/minigames.h"
#include "tests/chat/other_player.h"
#include "tests/support/drawn_game.h"
#include "tests/support/older_screens.h"
#include "tests/support/older_table.h"
#include "tests/support/sounds.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Keeps what the table asks the game server for.
class Requests : public ILobbyClient, public ICampaigns {
public:
    Requests() {
        ILobbyClient::SetCurrent(this);
        ICampaigns::SetCurrent(this);
    }
    void RequestExitRoom(bool notPlaying) override { made.push_back(notPlaying ? "exit before" : "exit"); }
    engine::Task<bool> RequestRepeat() override {
        made.push_back("repeat");
        return engine::Task<bool>::Done(true);
    }
    void RequestManualAbsent(bool absent) override { made.push_back(absent ? "away" : "back"); }
    void RequestBasicVariables(std::int64_t id) override { made.push_back("name of " + std::to_string(id)); }
    void SetLastGameResult(const std::string& result) override { made.push_back(result); }
    void KnockGameEndDecisionPoint(bool isWinner, const engine::Table&, engine::Delegate<void(bool)>) override {
        made.push_back(isWinner ? "won" : "lost");
    }

    std::vector<std::string> made;
};

/// At an older table against bots, who play at a human pace.
class OlderTable : public testing::Test {
protected:
    OlderTable() { game.server.Options().botPace = 1; }
    void SitDown(const std::string& table) {
        ASSERT_TRUE(script.SitDown(table));
        script.Run(1);
        client = &ILobbyClient::Current();
        ILobbyClient::SetCurrent(&requests);
    }
    /// From now on the game server itself is asked.
    void AskTheServer() { ILobbyClient::SetCurrent(client); }

    /// It runs once the players have been introduced.
    TimerMecha& Timer() {
        const auto find = [] { return Node::GetWidget<TimerMecha>("TimerMecha"); };
        EXPECT_TRUE(game.Until([&] { return find() != nullptr; }, 30));
        return *find();
    }
    static TableScene& Table() { return dynamic_cast<TableScene&>(*CurrentScene::Get()); }
    static std::int64_t Player() { return IGameClient::Current().GetPlayerKestrowId(); }
    static WidgetSmallPlayerBox& Box(int seat) {
        return *Node::GetWidget<WidgetSmallPlayerBox>("PlayerBox" + std::to_string(seat));
    }
    static PlayerBoxList Boxes(int count) {
        PlayerBoxList boxes;
        for (int seat = 0; seat < count; ++seat) boxes.emplace_back(&Box(seat));
        return boxes;
    }
    static std::string Text(const Node& node, const std::string& label) {
        const auto* const shown = node.GetChildLabel(label);
        return shown && shown->Object().IsActiveInHierarchy() ? shown->Text() : "";
    }
    void Tap(const Node& node, const char* name) {
        Button* const button = node.GetChildButton(name);
        ASSERT_TRUE(button && button->Object().IsActiveInHierarchy()) << name;
        button->OnTouched(*button);
        script.Run(1);
    }
    template <class T>
    T& Open(const std::function<void(T&)>& init, const char* prefab = "") {
        Node::OpenPopup<T>(engine::Delegate<void(T&)>::Free(init), {}, {}, prefab);
        script.Run(1);
        return *Node::FindPopup<T>();
    }
    /// Names and points of all rows, the best first.
    static std::string Rows(const Popup& popup) {
        std::string rows;
        for (const auto* const row : Children::GetAllRecursive<WidgetEndGamePlayer>(popup.Object(), true))
            rows += Text(*row, "LabelName") + " " + Text(*row, "LabelTotalPoints") + ", ";
        return rows;
    }

    Requests requests;
    test_support::StartedGame game;
    test_support::OlderTableScript script{game};
    ILobbyClient* client = nullptr;
};

TEST_F(OlderTable, HasRoomForAllButtonsOnPhonesThatStandAndThatLie) {
    SitDown("FOUR");
    script.Run(5);  // the introduction
    test_support::ExpectRoomForButtons(game, 12);
}

TEST_F(OlderTable, ShowsTheStandingsBesideAllButtons) {
    SitDown("FOUR");
    script.Run(5);  // the introduction
    auto& standings = *Node::GetWidget<MiniGameRanking>("MiniGameRanking");
    for (const auto& [width, height] : {std::pair(720, 1280), {1280, 720}}) {
        game.app->Get<engine::Screen>().Set(width, height, 0);
        script.Run(0.5);
        standings.ToggleWidget();
        script.Run(1);
        const engine::Rect taken = *engine::AreaOf(standings.Object());
        EXPECT_TRUE(engine::Camera::Main()->WorldView().Contains(taken.Center())) << "they have come";
        for (const auto* const button : game.app->Scenes().FindAll<Button>()) {
            const auto area = engine::AreaOf(button->Object());
            const bool isBeside = !button->Object().GetInAncestors<MiniGameRanking>();
            if (isBeside && button->IsRunning() && area) EXPECT_FALSE(taken.Overlaps(*area)) << button->Object().Name();
        }
        standings.ToggleWidget();
        script.Run(1);
    }
}

TEST_F(OlderTable, ShowsTheOwnBoxAndTimeBesideAllWords) {
    SitDown("FOUR");
    TimerMecha& timer = Timer();
    script.Tell("game.manualAbsent", {{"kwId", Player()}, {"manualAbsent", true}});
    for (const auto& [width, height] : {std::pair(720, 1280), {1280, 720}}) {
        game.app->Get<engine::Screen>().Set(width, height, 0);
        script.Run(0.5);
        timer.StartCountdown(20, 0);
        std::vector<engine::Rect> taken;
        for (const char* const part : {"Edge/Line", "LocalPlayerBox", "TimerMecha/Bar/Mecha", "LabelHolder/TimerLabel",
                                       "PopupManualAbsent/AnchorMiddleCenter/LabelText"}) {
            const engine::Rect area = *engine::AreaOf(*game.app->Scenes().FindObject(part, true));
            for (const engine::Rect& other : taken)
                EXPECT_FALSE(area.Overlaps(other)) << part << " at " << width << "x" << height;
            taken.push_back(area);
        }
    }
}

TEST_F(OlderTable, HasAMenuThatLeadsBackToTheLobbyInPlaceOfTheLogin) {
    SitDown("TWO");
    script.Run(5);
    Node::OpenPopup<PopupMenuOptions>();
    script.Run(1);
    auto* const menu = Node::FindPopup<PopupMenuOptions>();
    ASSERT_TRUE(menu);
    auto* const exit = menu->GetChildWidget<MenuOptionWidget>("exit");
    ASSERT_TRUE(exit);
    EXPECT_EQ(Text(*exit, "LabelTitle"), "To the lobby");
}

TEST_F(OlderTable, HasAMenuWhoseTilesStandBesideTheButtonOfAdministrators) {
    game.server.Options().admins = {"Guest1"};
    SitDown("TWO");
    Node::OpenPopup<PopupMenuOptions>();
    script.Run(1);
    const auto* const menu = Node::FindPopup<PopupMenuOptions>();
    ASSERT_TRUE(menu);
    const Button* const tools = menu->GetChildButton("ButtonAdminMenu");
    ASSERT_TRUE(tools && tools->IsRunning());
    const engine::Rect taken = *engine::AreaOf(tools->Object());
    const auto tiles = Children::GetAllRecursive<MenuOptionWidget>(menu->Object(), true);
    EXPECT_FALSE(tiles.empty());
    for (const auto* const tile : tiles)
        EXPECT_FALSE(taken.Overlaps(*engine::AreaOf(tile->Object()))) << tile->Object().Name();
}

TEST_F(OlderTable, FollowsTheMatchOfItsRoom) {
    SitDown("THREE");
    EXPECT_TRUE(Table().IsGameStarted());
    EXPECT_EQ(Table().NumPlayers(), 3);
    std::vector<float> places;
    for (int seat = 0; seat < 3; ++seat) places.push_back(Box(seat).Transform().LocalPosition().x);
    EXPECT_THAT(places, ElementsAre(-220, 0, 220)) << "the layout for three";
    EXPECT_EQ(Box(Table().PlayerPosition()).UserVars().KestrowId(), Player());
    const auto isOnTurn = [](int seat) { return Box(seat).GetChildSceneObject("SpriteTurnFeedback")->IsActive(); };
    const auto onTurn = [&] { return isOnTurn(0) + 2 * isOnTurn(1) + 4 * isOnTurn(2); };
    const int first = onTurn();
    EXPECT_THAT((std::vector<int>{1, 2, 4}), testing::Contains(first)) << "one plays";
    EXPECT_TRUE(game.Until([&] { return onTurn() != first; }, 60));
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(OlderTable, ShowsPairsSideBySideWithTheirPoints) {
    game.server.Options().firstSeat = 1;
    SitDown("PAIRS");
    const auto place = [](int seat) { return Box(seat).Transform().LocalPosition().x; };
    const int own = Table().PlayerPosition();
    EXPECT_LT(place(own), 0);
    EXPECT_LT(place((own + 2) % 4), 0) << "the partner";
    EXPECT_GT(place((own + 1) % 4), 0);
    NewTopMenu& menu = *Node::GetWidget<NewTopMenu>("TopMenu");
    const auto shown = [&menu] { return Text(menu, "LabelNumPointsPair0") + " " + Text(menu, "LabelNumPointsPair1"); };
    script.SetRoom({{"roundResults", GameServerArray::Of(std::vector<std::int32_t>{10, 30, 10, 30})}});
    EXPECT_EQ(shown(), "30 10") << "beside whose they are";
    const auto points = [&](const TopMenuGame& game) {
        menu.Init(game);
        menu.UpdatePoints({10, 20, 30});
        return shown();
    };
    EXPECT_EQ(points({.numPlayersGame = 4, .pairs = true}), "40 20");
    EXPECT_EQ(points({.numPlayersGame = 4, .pairs = true, .inverse = true}), "20 40");
    EXPECT_EQ(points({.numPlayersGame = 4, .communityBoard = true, .pairs = true}), "10 20");
    EXPECT_EQ(points({.numPlayersGame = 4}), " ") << "each has their own";
}

TEST_F(OlderTable, PlaysForWhoIsAwayUntilTheyAreBack) {
    SitDown("TWO");
    script.Tell("game.manualAbsent", {{"kwId", Player() + 1}, {"manualAbsent", true}});
    EXPECT_FALSE(Node::IsPopupOpen<PopupManualAbsent>()) << "somebody else";
    script.Tell("game.manualAbsent", {{"kwId", Player()}, {"manualAbsent", true}});
    script.Tell("game.manualAbsent", {{"kwId", Player()}, {"manualAbsent", true}});
    script.Run(1);
    ASSERT_EQ(Node::FindPopups<PopupManualAbsent>().size(), 1u);
    requests.made.clear();
    Tap(*Node::FindPopup<PopupManualAbsent>(), "ButtonReady");
    EXPECT_FALSE(Node::IsPopupOpen<PopupManualAbsent>());
    EXPECT_THAT(requests.made, ElementsAre("back")) << "once";
    script.Tell("game.manualAbsent", {{"kwId", Player()}, {"manualAbsent", true}});
    script.Run(1);
    EXPECT_TRUE(Node::IsPopupOpen<PopupManualAbsent>()) << "away again";
}

TEST_F(OlderTable, TellsWhatIsPlayed) {
    SitDown("TWO");
    const struct {
        GameServerObject room;
        const char *type, *round;
    } cases[] = {{{{"fast", true}, {"pairs", true}}, "Fast pairs", ""},
                 {{{"fast", true}, {"pairs", false}}, "Fast", ""},
                 {{{"special", "vip"}}, "VIP", ""},
                 {{{"special", "moon"}}, "Special table", ""},
                 {{{"mp", 500}, {"ro", 3}}, "Special table", "1/3"}};
    for (const auto& expected : cases) {
        script.ChangeGame(expected.room);
        PopupGameInfo& popup = Open<PopupGameInfo>([](PopupGameInfo& info) { info.Init(RoomInfo::Current()); });
        EXPECT_EQ(Text(popup, "LabelTypeValue"), expected.type);
        EXPECT_EQ(Text(popup, "LabelRoundValue"), expected.round);
        popup.Close();
        script.Run(1);
    }
}

TEST_F(OlderTable, RanksPlayersByTheirPoints) {
    game.server.Options().firstSeat = 1;
    SitDown("FOUR");
    script.ChangeGame({{"ro", 3}});
    const std::vector<std::int32_t> points{10, 30, 20, 5};
    script.SetRoom({{"roundResults", GameServerArray::Of(points)}});
    PopupEndRound* const round = Node::FindPopup<PopupEndRound>();
    ASSERT_TRUE(round);
    const auto name = [](int seat) { return Box(seat).UserVars().NickName(); };
    EXPECT_EQ(Rows(*round),
              name(1) + " 30 points, " + name(2) + " 20 points, " + name(0) + " 10 points, " + name(3) + " 5 points, ");
    EXPECT_TRUE(game.Until([] { return !Node::IsPopupOpen<PopupEndRound>(); }, 12)) << "the next round begins";

    const auto leaders = [&](const Ranking::Options& options) {
        PopupGameRanking& popup =
            Open<PopupGameRanking>([&](PopupGameRanking& ranking) { ranking.Init(Boxes(4), options); });
        std::string names;
        for (const char* const label : {"LabelUserName", "LabelUserName0", "LabelUserName1"})
            if (const std::string shown = Text(popup, label); !shown.empty()) names += shown + " ";
        const std::string best = names + Text(popup, "LabelPoints");
        popup.Close();
        script.Run(1);
        return best;
    };
    EXPECT_EQ(leaders({}), name(1) + " 30 points");
    EXPECT_EQ(leaders({.descendent = true}), name(3) + " 5 points");
    EXPECT_EQ(leaders({.pairsGame = true}), name(1) + " " + name(3) + " 35 points");
    EXPECT_EQ(leaders({.descendent = true, .communityBoard = true, .pairsGame = true}),
              name(2) + " " + name(0) + " 10 points")
        << "the first player's points are the pair's";
}

/// The results of a round are no end: nobody is called away from the next one.
TEST_F(OlderTable, LetsNobodyAskForAnotherMatchBetweenRounds) {
    SitDown("TWO");
    test_support::OtherPlayer bruno(game);
    script.ChangeGame({{"ro", 3}});
    script.SetRoom({{"roundResults", GameServerArray::Of(std::vector<std::int32_t>{10, 30})}});
    ASSERT_TRUE(Node::IsPopupOpen<PopupEndRound>());
    bruno.Send("room.invite", {{"invitees", std::vector{game.server.People().Find(Player())->nickname}}});
    EXPECT_FALSE(IToasts::Current().IsAsking());
}

TEST_F(OlderTable, EndsWithAllPlayersAndTheirPoints) {
    SitDown("FOUR");
    EndOfTable end{.imWinner = true,
                   .points = 250,
                   .playerBoxes = Boxes(4),
                   .finalPoints = {10, 30},
                   .bet = 100'000,
                   .bag = 10'001,
                   .inverseSort = true,
                   .hasPoints = true};
    PopupEndGame& won = Open<PopupEndGame>([&](PopupEndGame& popup) { popup.Init(end); });
    EXPECT_THAT(Rows(won), HasSubstr("30 points, ")) << "the last known points stand for those that are missing";
    EXPECT_EQ(Text(won, "LabelCoins"), "+10,001");
    EXPECT_EQ(Text(won, "LabelPoints"), "+250");
    Tap(won, "ButtonContinue");
    Tap(won, "ButtonClose");
    EXPECT_THAT(requests.made, ElementsAre("won", "repeat", "exit"));
    won.Close();
    script.Run(1);

    script.ChangeGame({{"pairs", true}});
    end.pairs = true;
    end.finalPoints = {10, 10, 10, 10};
    PopupEndGame& pairs = Open<PopupEndGame>([&](PopupEndGame& popup) { popup.Init(end); });
    EXPECT_EQ(Text(pairs, "LabelCoins"), "+5,000") << "half of it";
    EXPECT_EQ(Text(pairs, "LabelTotalPairsPoints"), "20 points");
    EXPECT_THAT(Rows(pairs), testing::StartsWith(Box(0).UserVars().NickName())) << "equal pairs keep their order";
    EXPECT_FALSE(pairs.GetChildButton("ButtonContinue")->Object().IsActive()) << "such a match costs more";
    EXPECT_NEAR(pairs.GetChildButton("ButtonClose")->Transform().LocalPosition().x, 0, 2) << "alone in the middle";
}

TEST_F(OlderTable, GivesBotsTheFacesThatTheServerChose) {
    game.ChangeServerProperties(R"("game": {)", R"("avatar_sprites_for_npc": ["http://127.0.0.1:1/bot.png"],)");
    SitDown("FOUR");
    EndOfTable end{.playerBoxes = Boxes(4), .finalPoints = {10, 20, 30, 40}};
    const PopupEndGame& popup = Open<PopupEndGame>([&](PopupEndGame& shown) { shown.Init(end); });
    std::string faces;
    const auto look = [&](const Node& shown) {
        for (const auto* const face : Children::GetAllRecursive<AvatarRemoteSprite>(shown.Object(), true))
            faces += face->Resource() == "http://127.0.0.1:1/bot.png" ? "bot " : "person ";
    };
    look(popup);
    for (int seat = 0; seat < 4; ++seat) look(Box(seat));
    EXPECT_EQ(faces, "person bot bot bot person bot bot bot ");
}

TEST_F(OlderTable, LeadsFromTheFacesToTheirCardsAndShowsNewOnes) {
    SitDown("THREE");
    const std::int64_t rival = Box(1).UserVars().KestrowId();
    const auto asked = [&] {
        return std::ranges::count(game.backend.Calls(), "/mc-avatar/user/" + std::to_string(rival),
                                  &sandbox::BackendCall::path);
    };
    ASSERT_TRUE(game.Until([&] { return asked() > 0; }));
    const auto former = asked();
    SearchAndRefreshAvatars(rival);
    EXPECT_TRUE(game.Until([&] { return asked() > former; }));
    Tap(Box(1), "SpriteRemoteUserAvatar");
    EXPECT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupUserProfile"); }));
}

TEST_F(OlderTable, OffersNoOtherMatchBeforeItsOwnHasEnded) {
    SitDown("THREE");
    const auto offers = [this](const char* button) {
        game.Run(1);
        const auto* const found = game.app->Scenes().FindObject(button);
        return found && found->IsActiveInHierarchy();
    };
    IGameClient::Current().RequestUserProfile(Box(1).UserVars().KestrowId());
    ASSERT_TRUE(game.Until([&] { return offers("Actions/Block"); }));
    EXPECT_FALSE(offers("Actions/Challenge"));
    IPopups::Current().Close("PopupUserProfile");
    FriendListManager::Get().ShowList();
    ASSERT_TRUE(game.Until([&] { return offers("Friend/More"); }));
    EXPECT_FALSE(offers("Friend/Play"));
}

TEST_F(OlderTable, ShowsThatSomebodyWantsToBeAFriendUntilTheyAreAnswered) {
    SitDown("TWO");
    const std::int64_t carla = game.backend.Players().Find("Carla").account;
    const auto isMarked = [this](const std::string& button) {
        const auto* const badge = game.app->Scenes().FindObject(button + "_IconPosition");
        return badge && badge->IsActive();
    };
    game.backend.Friends().LetAsk(carla, Player());
    EXPECT_TRUE(game.Until([&] { return isMarked("CornerMenu") && isMarked("ButtonMenuMetro"); }));
    FriendListManager::Get().HandleFriendRequest(carla, true);
    EXPECT_TRUE(game.Until([&] { return !isMarked("CornerMenu") && !isMarked("ButtonMenuMetro"); }));
}

TEST_F(OlderTable, SaysHowTheMatchEndedForThePlayer) {
    SitDown("TWO");
    MatchResult own;
    own.IdUser = Player();
    own.Points = 12;
    const auto show = [&](const std::string& reason) {
        own.Reason = reason;
        PopupBasicEndGame& popup = Open<PopupBasicEndGame>([&](PopupBasicEndGame& end) { end.Init({own}); });
        const std::string text = Text(popup, "Reason");
        popup.Close();
        script.Run(1);
        return text;
    };
    EXPECT_EQ(show("timeout.lose"), "Somebody was a little faster.");
    EXPECT_EQ(show("Everybody is home"), "Everybody is home") << "in the server's words";
    EXPECT_EQ(show(""), "Somebody was a little faster.");
    script.ChangeGame({{"private", true}});
    EXPECT_EQ(show("timeout.lose"), "The others take the stakes this time.");
    own.IsWinner = true;
    EXPECT_EQ(show("abandon.win"), "Everybody else has left.");
}

TEST_F(OlderTable, SaysHowTheMatchEndedAlsoWhileTheGuideKeepsPopupsBack) {
    SitDown("TWO");
    Node::StartQueuingPopups();
    script.Tell("winners", {{"matchResult", GameServerArray::Of(GameServerObject{{"idUser", Player()}})}});
    EXPECT_TRUE(game.Until([] { return Node::FindPopup<PopupBasicEndGame>() != nullptr; }));
}

TEST_F(OlderTable, AsksBeforeThePlayerLeaves) {
    SitDown("TWO");
    EXPECT_TRUE(Table().OnBackButtonPressed());
    script.Run(1);
    Node::FindPopup<PopupExitGame>()->Close();
    script.Run(1);
    ASSERT_TRUE(game.Tap("CornerMenu"));
    script.Run(1);
    ASSERT_TRUE(game.Tap("ButtonExitGame"));
    script.Run(1);
    Tap(*Node::FindPopup<PopupExitGame>(), "ButtonYes");
    EXPECT_THAT(requests.made, ElementsAre("GAME_LEAVE", "exit"));
}

TEST_F(OlderTable, ShowsFriendsAsOftenAsThePlayerWants) {
    SitDown("TWO");
    const IPopups& screens = IPopups::Current();
    for (int time = 0; time < 2; ++time) {
        ASSERT_TRUE(game.Tap("CornerMenu"));
        script.Run(1);
        ASSERT_TRUE(game.Tap("ButtonFriends"));
        ASSERT_TRUE(game.Until([&] { return screens.IsOpen("WidgetFriendList"); }, 5));
        script.Run(1);
        ASSERT_TRUE(game.Tap("Close"));
        ASSERT_TRUE(game.Until([&] { return !screens.IsOpen("WidgetFriendList"); }, 5));
    }
    ASSERT_TRUE(game.Tap("CornerMenu"));
    script.Run(1);
    ASSERT_TRUE(game.Tap("ButtonInviteFriends"));
    EXPECT_TRUE(game.Until([&] { return screens.IsOpen("PopupError"); }, 5)) << "guests have no friends there";
}

TEST_F(OlderTable, LeadsToTheLoginOnlyWhoHasAgreed) {
    SitDown("TWO");
    AskTheServer();
    Table().ExitGame(true);
    script.Run(1);
    Tap(*Node::FindPopup<PopupExitGame>(), "ButtonNo");
    Table().ExitGame(false);
    script.Run(1);
    Tap(*Node::FindPopup<PopupExitGame>(), "ButtonYes");
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene"); }));

    game.Get<TandrelRudivirod::Domain::Requests::IPlayGameRequest>().SendAsync({"TWO"});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderGameScene") && !Traveler::IsTraveling(); }));
    Table().ExitGame(true);
    script.Run(1);
    Tap(*Node::FindPopup<PopupExitGame>(), "ButtonYes");
    EXPECT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }));
}

TEST_F(OlderTable, GivesTheWinToWhoIsLeft) {
    SitDown("TWO");
    EXPECT_TRUE(Table().OnBackButtonPressed());
    IPopups::Current().Open({.popup = "PopupStore"});
    script.Run(1);
    auto& keyboard = game.app->Get<engine::ScreenKeyboard>();
    keyboard.Open();  // for the chat of the table
    game.server.FindMatch(*game.server.People().Find(Player()))->LetBotLeave();
    EXPECT_TRUE(game.Until([this] { return std::ranges::count(requests.made, "won") == 1; }));
    script.Run(1);
    EXPECT_FALSE(Node::IsPopupOpen<PopupExitGame>()) << "there is no match to leave any more";
    EXPECT_FALSE(keyboard.IsOpen() || IPopups::Current().IsOpen("PopupStore")) << "the results lead to it";
}

TEST_F(OlderTable, DoublesNothingOfAMatchThatIsLeftBehind) {
    const std::string feature = R"("feature_missions": true,)";
    game.ChangeProjectSettings(feature, feature + R"("feature_double_or_nothing": true,)", "project.json");
    SitDown("TWO");
    AskTheServer();
    const auto isOffered = [] { return IPopups::Current().IsOpen("PopupDoubleOrNothing"); };
    for (const double seconds : {0.2, 3.0}) {  // until the player wants to play again
        game.server.FindMatch(*game.server.People().Find(Player()))->LetBotLeave();
        ASSERT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupBasicEndGame>(); }));
        script.Run(seconds);
        EXPECT_EQ(isOffered(), seconds > 1);
        ASSERT_TRUE(game.Tap("Again"));
        ASSERT_TRUE(game.Until([] { return !Node::IsPopupOpen<PopupBasicEndGame>() && Table().IsGameStarted(); }));
        script.Run(3);
        EXPECT_FALSE(isOffered());
    }
}

TEST_F(OlderTable, TakesUpTheMatchWhenTheGameIsStartedAnew) {
    SitDown("THREE");
    script.Run(5);
    GameServerObject proposal{{"creator", Box(1).UserVars().KestrowId()}, {"allowed", true}, {"waiting", true}};
    script.SetRoom({{"increaseBet", proposal}});
    const std::string rival = Box(1).UserVars().NickName();
    game.Kill();
    game.Start();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderGameScene") && !Traveler::IsTraveling(); }));
    script.Run(1);
    int onTurn = 0;
    for (int seat = 0; seat < 3; ++seat) {
        ASSERT_TRUE(Node::GetWidget<WidgetSmallPlayerBox>("PlayerBox" + std::to_string(seat)));
        onTurn += Box(seat).GetChildSceneObject("SpriteTurnFeedback")->IsActive();
    }
    EXPECT_EQ(onTurn, 1);
    EXPECT_TRUE(Node::GetWidget<Button>("ButtonIncreaseBet")->Disabled());
    const auto questions = Children::GetAll<WidgetToast>(ToastManager::Instance()->Object());
    ASSERT_EQ(questions.size(), 1u);
    EXPECT_EQ(dynamic_cast<const DecisionToastData&>(questions[0]->Data()).Message,
              rival + " wants to raise the stake to 200 coins. Do you agree?");
    script.SetRoom({{"increaseBet", proposal.Put("allowed", false)}});
    script.Run(1);
    EXPECT_FALSE(Node::GetWidget<Button>("ButtonIncreaseBet")->Disabled());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// Everything that its buttons ask for, as the server answers it.
TEST_F(OlderTable, PlaysWithTheGameServer) {
    SitDown("TWO");
    AskTheServer();
    const auto tap = [&](const char* name) {
        Button* const button = Node::GetWidget<Button>(name);
        ASSERT_TRUE(button) << name;
        button->OnTouched(*button);
        script.Run(1);
    };
    tap("ButtonAway");
    ASSERT_TRUE(Node::IsPopupOpen<PopupManualAbsent>());
    Tap(*Node::FindPopup<PopupManualAbsent>(), "ButtonReady");
    EXPECT_FALSE(Node::IsPopupOpen<PopupManualAbsent>());

    const std::int64_t bet = RoomInfo::Current().BetCoins;
    tap("ButtonIncreaseBet");
    tap("AcceptButton");
    EXPECT_TRUE(game.Until([&] { return RoomInfo::Current().BetCoins == 2 * bet; })) << "the bot agrees";
    script.Run(0.5);
    EXPECT_EQ(Text(*Node::GetWidget<MiniGameInfo>("MiniGameInfo"), "LabelBagValue"), "400");
    const WidgetBigPlayerBox& own = *Node::GetWidget<WidgetBigPlayerBox>("LocalPlayerBox");
    EXPECT_EQ(Text(own, "LabelCoins"), "9,800");
    EXPECT_EQ(Text(*Node::GetWidget<Button>("ButtonTips"), "LabelPrice"), "900");
    Button& tips = *Node::GetWidget<Button>("ButtonTips");
    tips.OnTouched(tips);
    tap("ButtonTips");
    EXPECT_EQ(Text(own, "LabelCoins"), "8,900") << "once, as the second tap came before the answer";
    EXPECT_TRUE(test_support::IsHeard("launchTip"));

    // The server plays on until somebody has won.
    game.server.Options().botPace = 0;
    tap("ButtonAway");
    ASSERT_TRUE(game.Until([] { return Node::IsPopupOpen<PopupBasicEndGame>(); }, 900));
    script.Run(1);
    EXPECT_FALSE(Node::IsPopupOpen<PopupManualAbsent>());
    const std::string room = script.Room()->name;
    PopupBasicEndGame& end = *Node::FindPopup<PopupBasicEndGame>();
    const std::string brought = Text(end, "Benefits/Coins/Amount") + Text(end, "Benefits/Experience/Amount");
    EXPECT_TRUE(brought == "+400+30" || brought == "+10") << brought;
    tap("Again");
    EXPECT_TRUE(game.Until([&] { return script.Room()->name != room && !Node::IsPopupOpen<PopupBasicEndGame>(); }));
    EXPECT_TRUE(game.Until([] { return Table().IsGameStarted(); }, 30)) << "once more";
    EXPECT_FALSE(Node::GetWidget<Button>("ButtonIncreaseBet")->Disabled()) << "there is a new bet";
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST(OlderTips, ArePaidOnceForADoubleTap) {
    test_support::DrawnGame game(360, 640, "en-GB");
    game.server.Options().botPace = 1;
    ASSERT_TRUE(test_support::OlderTableScript(game).SitDown("TWO"));
    game.Run(5);
    const auto owned = [] { return IGameClient::Current().PlayerVariables()->Coins; };
    const std::int64_t before = owned();
    game.Picture();  // older widgets take touches where they are seen
    game.TapTwice(Node::GetWidget<Button>("ButtonTips")->Object());
    game.Run(1);
    EXPECT_EQ(owned(), before - 900);
}

TEST_F(OlderTable, GivesTheSeatBackToWhoeverStartsTheGameAgain) {
    SitDown("TWO");
    AskTheServer();
    game.Kill();
    game.PassTime(60);
    game.Start();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderGameScene") && game.IsConnected(); }, 30));
    const auto isAwaited = [this] {
        const auto& room = script.Room()->variables;
        return room.GetObject("status").GetInt("playerTurnZone") == Table().PlayerPosition() &&
               !room.GetBool("autoMove");
    };
    EXPECT_TRUE(game.Until(isAwaited, 60));
}

TEST_F(OlderTable, LearnsOfAWinWhenTheReelsStand) {
    SitDown("TWO");
    const auto shown = [] { return Text(*Node::GetWidget<WidgetBigPlayerBox>("LocalPlayerBox"), "LabelCoins"); };
    const auto owned = [] {
        return Extensions::MiscExt::ToStringLocale(IGameClient::Current().PlayerVariables()->Coins);
    };
    game.backend.Minigames().nextResults = {1};  // three crowns
    ASSERT_TRUE(Doors::Current().Open("slots"));
    script.Run(1);
    ASSERT_TRUE(game.Press("ButtonSpinStop"));
    const std::string spent = owned();
    EXPECT_EQ(shown(), spent);
    ASSERT_TRUE(game.Until([&] { return owned() != spent; }));
    EXPECT_EQ(shown(), spent) << "the reels still turn";
    EXPECT_TRUE(game.Until([&] { return shown() == owned(); }));
}

TEST_F(OlderTable, CountsTheTurnDown) {
    SitDown("TWO");
    TimerMecha& timer = Timer();
    timer.StartCountdown(20, 1);
    EXPECT_EQ(Text(timer, "TimerLabel"), "20");
    EXPECT_EQ(TimerMecha::GetTimerLabelOffset(1), engine::Vec3(3, 0.5f, 0));
    const double end = game.app->Clock().PreciseTime() + 9.99;
    while (game.app->Clock().PreciseTime() < end) game.app.Step(1, 0.02);
    EXPECT_NEAR(timer.GetChildTransform("Mecha")->LocalScale().x, 0.5f, 0.01f);
    timer.StartCountdown(14.5f, 7);
    EXPECT_EQ(Text(timer, "TimerLabel"), "14") << "halves go to even numbers; an unknown place changes nothing";
}

TEST_F(OlderTable, SaysTheSameTimeEverywhere) {
    SitDown("TWO");
    AskTheServer();
    const TimerMecha& timer = Timer();
    const auto shown = [] {  // by the box of the seat on turn
        std::string seconds;
        for (const char* const name : {"PlayerBox0", "PlayerBox1", "PlayerBox2", "PlayerBox3"})
            if (const auto* const box = Node::GetWidget<WidgetSmallPlayerBox>(name))
                seconds += Text(*box, "LabelTimer");
        return seconds;
    };
    script.Run(0.5);  // of the first turn, which is longer than others
    for (int second = 0; second < 3; ++second) {
        EXPECT_EQ(shown(), Text(timer, "TimerLabel"));
        script.Run(1);
    }
    const WidgetBigPlayerBox& own = *Node::GetWidget<WidgetBigPlayerBox>("LocalPlayerBox");
    for (const bool isOwnTurn : {false, true}) {
        ASSERT_TRUE(game.Until([&] { return Table().IsLocalPlayerTurn() == isOwnTurn; }, 60));
        script.Run(0.5);
        EXPECT_EQ(Text(own, "LabelTimer"), isOwnTurn ? Text(timer, "TimerLabel") : "");
    }
    const auto areaOf = [&own](const char* label) { return *engine::AreaOf(own.GetChildLabel(label)->Object()); };
    EXPECT_FALSE(areaOf("LabelTimer").Overlaps(areaOf("LabelCoins"))) << "rich players have long numbers";
}

TEST(PairsOfPlayers, AreOrderedByTheirSums) {
    const auto player = [](std::int32_t points) { return PlayerPoints{.FinalPoints = points}; };
    const std::vector<PlayerPoints> players{player(10), player(20), player(30), player(5)};
    const auto first = [&](bool inverseSort) {
        return SumOf(PopupEndGameBase::GetOrderedPairPlayerList(players, inverseSort).at(0));
    };
    EXPECT_EQ(first(true), 40);
    EXPECT_EQ(first(false), 25);
    EXPECT_THAT(PopupEndGameBase::GetOrderedPairPlayerList({player(1), player(2)}, true), IsEmpty());
    EXPECT_EQ(PopupEndGameBase::GetPoints(false, 7, 1000, 4), 500) << "at least a tenth of the smallest bet";
    EXPECT_EQ(PopupEndGameBase::GetPoints(false, 7, 100'000, 4), 4000);
}

}  // namespace
}  // namespace KestrowLib
