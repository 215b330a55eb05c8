/*
 * Tests the community side of the game at rising depth: match data read from JSON or tables, then
 * single widgets placed on a bare screen, then the panel inside a running game with a sandbox
 * backend and game server. The widget tests feed data in by hand, call touch handlers or tap, and
 * read back labels, sprites and selection. The panel tests enter the game, open the panel through
 * a named door, let game time pass and look at the rows that are running. Who the local player is
 * comes from the current IGameClient, which is global, so tests that need a certain player set it
 * before they build anything that depends on it.
 */
#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/inbox/user_inbox_settings.h"
#include "client/features/community/invitations/popup_smart_invites.h"
#include "client/features/community/panel/friends_notification_element.h"
#include "client/features/community/panel/match_list_element_widget.h"
#include "client/features/community/panel/match_list_widget.h"
#include "client/features/community/panel/older_friend_list.h"
#include "client/features/community/panel/older_match_log.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/screens/fx/sound/ui_audio_service.h"
#include "client/servers/settings/server/menu_metro_server_settings.h"
#include "client/shell/travel/traveler.h"
#include "sandbox/community/friends.h"
#include "tests/community/community_game.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using Model::Match::Game;
using testing::ElementsAre;
using UI::Friends::OlderBar;

TEST(PastMatch, NamesWinnersFirstAndThenThePlayer) {
    struct Client : IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return 3; }
    } client;
    // Set before the match is read, because the order of the players and LocalPlayer() both depend
    // on who is playing.
    IGameClient::SetCurrent(&client);
    // The id is beyond 32 bits, so a narrower integer on the way would change it. The entries mix
    // coins won, zero coins won and no wonCoins at all.
    const auto match = Game::CreateOrEmpty(ServerObject::FromJson(R"({"id": 5000000000, "gameStatus": "FINISHED",
        "userGameCoins": [{"user": {"id": 1}, "wonCoins": 0}, {"user": {"id": 2}}, {"user": {"id": 3}, "coins": 50},
                          {"user": {"id": 4}, "wonCoins": 9}]})"));
    std::vector<std::int64_t> players;
    for (const auto& each : match.UserGameCoinsList) players.push_back(each.UserId);
    // 4 is first as the one with coins won, then 3 as the local player. 1 won zero coins and 2 has
    // no entry for it, so neither counts as a winner and they keep the order of the JSON.
    EXPECT_THAT(players, ElementsAre(4, 3, 1, 2));
    EXPECT_EQ(match.Id, 5'000'000'000);
    EXPECT_EQ(match.LocalPlayer()->Coins, 50);
    EXPECT_EQ(match.GameStatus, Game::EGameStatus::Finished);
    // The status is matched exactly: lower case, empty text, an unfamiliar word and a digit all
    // end as Unknown instead of failing.
    for (const char* const status : {"finished", "", "OVER", "1"})
        EXPECT_EQ(Game::CreateOrEmpty(engine::Table{{"gameStatus", status}}).GameStatus, Game::EGameStatus::Unknown);
    const auto hasTable = [](int game, const char* name) {
        return Game::CreateOrEmpty(engine::Table{{"videoGame", engine::Table{{"id", game}}},
                                                 {"gameConfig", engine::Table{{"prettyName", name}}}})
            .HasNamedTable();
    };
    // A named table takes both a fitting game and a name that isn't empty: 3 and 4 pass with
    // "Blue", 4 fails without a name, and 1 fails in spite of having one.
    EXPECT_TRUE(hasTable(3, "Blue") && hasTable(4, "Blue"));
    EXPECT_FALSE(hasTable(4, "") || hasTable(1, "Blue"));
}

TEST(WaysToInvite, TellWhichOneThePlayerWants) {
    test_support::GameScreen screen;
    const auto load = [&](const char* name) { return screen.app.Assets().Load<const engine::Sprite>(name); };
    // This button serves for its parent: the object under test is created beside it, in the same
    // part of the scene.
    engine::SceneObject& other = screen.Add("templates/widgets/button_gold", {0, 300});
    engine::SceneObject& object = engine::SceneObject::Create("Way", other.Transform().Parent()->Object());
    object.Add<engine::SpriteRenderer>().SetSprite(load("button_gold"));
    // The icon child has to exist before Init, which puts the sprite named like the provider on
    // it.
    auto& icon = engine::SceneObject::Create("ProviderIconSprite", object).Add<engine::SpriteRenderer>();
    auto& button = object.Add<SmartInvitesProviderButton>();
    button.Init("Benefit_coin");
    EXPECT_EQ(icon.Sprite(), load("Benefit_coin"));
    std::string wanted;
    // The listener captures the local string by reference, so it must not be called after this
    // test has ended.
    button.OnProviderTouched.AddListener(
        engine::Delegate<void(const std::string&)>::Free([&](const std::string& id) { wanted = id; }));
    screen.Step(2);
    screen.Tap(button.Object());
    EXPECT_EQ(wanted, "Benefit_coin");
}

TEST(OlderMatchLog, ListsMatchesAndLetsThePlayerChooseOne) {
    struct Client : IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return 3; }
    } client;
    test_support::GameScreen screen;
    IGameClient::SetCurrent(&client);
    auto& log = *screen.Add("templates/community/older_match_log", {}).Get<UI::Friends::ContentMatchLog>();
    screen.Step(2);
    // Builds a match for 50 coins in which player 3 is the sole participant; the coins won decide
    // between victory (90) and defeat (0).
    const auto match = [](int won, int game) {
        return Game::CreateOrEmpty(
            engine::Table{{"coins", 50},
                          {"videoGame", engine::Table{{"id", game}}},
                          {"userGameCoins",
                           engine::ValueList{engine::Table{{"user", engine::Table{{"id", 3}}}, {"wonCoins", won}}}}});
    };
    log.UpdateMatches({match(90, 1), match(0, 2)});
    // A fatal check, since the lines below index both bars.
    ASSERT_EQ(log.Bars().size(), 2u);
    auto& first = dynamic_cast<UI::Friends::WidgetMatchLogBar&>(*log.Bars()[0]);
    auto& second = dynamic_cast<UI::Friends::WidgetMatchLogBar&>(*log.Bars()[1]);
    EXPECT_TRUE(first.IsLocalPlayerWinner() && !second.IsLocalPlayerWinner());
    // Bars are stacked downwards in the order given, 112 units apart.
    EXPECT_EQ(second.Transform().LocalPosition().y, first.Transform().LocalPosition().y - 112);
    EXPECT_EQ(first.GetChildLabel("LabelPriceAmount")->Text(), "50");
    const auto game = [](const OlderBar& bar) { return bar.GetChildSprite("SpriteGameIcon")->Sprite(); };
    EXPECT_EQ(game(first), screen.app.Assets().Load<const engine::Sprite>("1"));
    // Game 2 still gets a sprite, and not the one of game 1, so a missing picture neither leaves
    // the icon empty nor borrows another's.
    EXPECT_TRUE(game(second) && game(second) != game(first)) << "of a game without a picture";
    // Selection is single and toggles: touching the second bar takes it over from the first, and
    // touching the second again leaves nothing selected.
    first.OnTouched(first);
    second.OnTouched(second);
    EXPECT_EQ(log.SelectedBar(), &second);
    second.OnTouched(second);
    EXPECT_EQ(log.SelectedBar(), nullptr);
    // With the selection gone, the bar of a lost match is back to plain white.
    EXPECT_EQ(second.Get<engine::SpriteRenderer>()->Color(), engine::Color::White()) << "lost";
}

TEST(OlderFriendList, OpensTheMenuOfTheChosenFriend) {
    test_support::GameScreen screen;
    using namespace Kestrow::SDK::Audio;
    IOC::ActiveContainer::Inject<IUIAudioService>(std::make_shared<UIAudioServiceAdapter>());
    auto& list = *screen.Add("templates/community/older_friend_list", {}).Get<UI::Friends::ContentFriendList>();
    auto& menu = *screen.Add("templates/community/friend_menu", {}).Get<UI::Friends::WidgetFriendMenu>();
    screen.Step(2);
    list.Init(menu);
    FriendExtract ada{.Id = 1, .Nickname = "ada", .RealName = "Ada", .IsOnline = true, .AuthType = "Facebook"};
    const FriendExtract bo{.Id = 2, .Nickname = "bo", .RealName = "Bo", .AuthType = "Kestrow", .Favourite = true};
    list.UpdateFriends({ada, bo});
    // An update that names just one friend keeps the others: bo's bar is still there afterwards,
    // and ada doesn't get a second one.
    list.UpdateFriends({ada});
    ASSERT_EQ(list.Bars().size(), 2u);
    auto &first = *list.Bars()[0], &second = *list.Bars()[1];
    const auto shows = [](OlderBar& bar, const char* part) { return bar.GetChildSceneObject(part)->IsActive(); };
    // The sign-in type decides the names. Ada, from Facebook, shows the real name with the
    // nickname beside it; bo, with a Kestrow account, shows the nickname in the real name's label
    // and hides the other.
    EXPECT_EQ(first.GetChildLabel("LabelRealName")->Text(), "Ada");
    EXPECT_TRUE(shows(first, "LabelNickname") && shows(first, "GridPlaying") && !shows(first, "SpriteFavourite"));
    EXPECT_EQ(second.GetChildLabel("LabelRealName")->Text(), "bo");
    EXPECT_TRUE(!shows(second, "LabelNickname") && !shows(second, "GridPlaying") && shows(second, "SpriteFavourite"));
    const auto game = [&] { return first.GetChildSprite("SpriteGame")->Sprite(); };
    // Taken while no game is set, to compare with later: game 1 has its own picture, while game 2
    // has none and must fall back to this same sprite.
    const auto unknown = game();
    for (const int number : {1, 2}) {
        ada.VideoGame = number;
        list.UpdateFriends({ada});
        EXPECT_EQ(game(), number == 1 ? screen.app.Assets().Load<const engine::Sprite>("1") : unknown);
    }

    first.OnTouched(first);
    EXPECT_TRUE(menu.IsOpen());
    // Touching another friend while the menu is open moves the selection and keeps the menu open;
    // closing the menu then clears the selection in the list.
    second.OnTouched(second);
    EXPECT_TRUE(menu.IsOpen() && list.SelectedBar() == &second);
    menu.Close();
    EXPECT_FALSE(list.SelectedBar());
}

// Helpers for tests in the running game. A fatal assertion inside one of them returns from that
// helper alone, so the calling test goes on after it.
class FriendsPanel : public test_support::CommunityGame {
protected:
    void Run(double seconds) { game.Run(seconds); }
    // Waits for the popup to open and then another second, so that callers find the rows in place.
    void Open(const char* door) {
        ASSERT_TRUE(Doors::Current().Open(door));
        ASSERT_TRUE(game.Until([] { return IsOpen(); }));
        Run(1);
    }
    void Close() {
        IPopups::Current().Close("WidgetFriendList");
        ASSERT_TRUE(game.Until([] { return !IsOpen(); }));
        Run(0.5);
    }
    // The friend list is one popup whichever door led to it, so this holds for "requests" as well
    // as "matches".
    static bool IsOpen() { return IPopups::Current().IsOpen("WidgetFriendList"); }
    template <class Row>
    std::vector<Row*> Rows() {
        std::vector<Row*> rows;
        // Objects found in the scene may include rows that aren't running, which are left out. The
        // result is a snapshot: call again after anything that adds or removes rows.
        for (Row* const row : game.app->Scenes().FindAll<Row>())
            if (row->IsRunning()) rows.push_back(row);
        return rows;
    }
    /// The button of that name on the row.
    static void Tap(engine::Component& row, const char* button) {
        // Clicks the button directly, without going through a touch on the screen, so position and
        // overlap play no part.
        row.Object().FindChild(button)->Get<Kestrow::SDK::UI::Button>()->Click();
    }
    std::int64_t CallsOf(const std::string& path) const {
        // Compares whole paths, so a longer path under the same prefix isn't counted. The calls
        // add up from the start of the game, hence tests compare with an earlier count.
        return std::ranges::count(game.backend.Calls(), "/web" + path, &sandbox::BackendCall::path);
    }
};

TEST_F(FriendsPanel, AnswersRequestsAndCountsThemDown) {
    Enter();
    const auto newAccount = [this](const char* name) { return game.backend.Players().Find(name).account; };
    auto& friends = game.backend.Friends();
    const std::int64_t wanted = newAccount("a"), unwanted = newAccount("b"), rude = newAccount("c");
    // Asked in reverse, with a pause between them, so the rows read wanted, unwanted, rude from
    // the top.
    for (const std::int64_t each : {rude, unwanted, wanted}) {
        friends.LetAsk(each, Me());
        Run(0.1);
    }
    ASSERT_TRUE(game.Until([] { return Doors::Current().Badge("requests") == 3; }));
    Open("requests");
    using Row = UI::Friends::FriendsNotificationElement;
    ASSERT_EQ(Rows<Row>().size(), 3u);
    Tap(*Rows<Row>()[0], "Accept");  // the newest come first
    Run(0.1);
    ASSERT_EQ(Rows<Row>().size(), 2u);
    // Right after an answer the remaining rows have moved up under the player's finger, and these
    // clicks must do nothing. If one counted, unwanted would become a friend and the check below
    // would fail.
    for (Row* const row : Rows<Row>()) Tap(*row, "Accept");  // whoever has moved up isn't meant
    ASSERT_TRUE(game.Until([&] { return friends.Ties().AreFriends(wanted, Me()); }));
    // After this pause the rows take clicks again. Row 0 is now unwanted, and once that is
    // rejected, rude.
    Run(0.5);
    Tap(*Rows<Row>()[0], "Reject");
    Run(0.5);
    EXPECT_FALSE(friends.Ties().AreFriends(unwanted, Me()));
    Tap(*Rows<Row>()[0], "Block");
    ASSERT_TRUE(game.Until([rude] { return Friends().IsBlocked(rude); }));
    EXPECT_EQ(Doors::Current().Badge("requests"), 0);
    Run(2);
    ASSERT_EQ(Rows<Row>().size(), 1u) << "whoever is blocked stands there, too";
    Tap(*Rows<Row>()[0], "Unblock");
    EXPECT_TRUE(game.Until([rude] { return !Friends().IsBlocked(rude); }));
}

/// What can't be had is asked for the next time.
TEST_F(FriendsPanel, AsksOnceForWhatItHas) {
    Enter();
    const std::pair<const char*, const char*> pages[] = {{"requests", "/user/friend/request"},
                                                         {"matches", "/user/game"}};
    for (const auto& [door, path] : pages) {
        // Refuses the first call for this path, so the first opening gets no answer.
        game.backend.Faults().Set(std::string("*") + path, {.kind = sandbox::CallMishap::Kind::Refused}, 1);
        const std::int64_t before = CallsOf(path);
        // Totals after each opening: the first call is refused, the second opening asks again and
        // succeeds, and the third makes do with what is there, so the count stays at 2.
        for (const int calls : {1, 2, 2}) {
            Open(door);
            EXPECT_EQ(CallsOf(path) - before, calls) << door;
            Close();
        }
    }
}

TEST_F(FriendsPanel, ShowsPastMatchesAndMakesRoomForTheCardOfAPlayer) {
    Enter();
    const std::int64_t ada = Friends().FriendList()[0].Id;
    // Reports a finished match as the game server would, with the player as winner and a friend as
    // loser, so that the list has one row.
    game.server.Options().matchReported(
        {.id = 1, .table = {}, .players = {{Me(), "me", 200, true}, {ada, "Ada", 0, false}}});
    Open("matches");
    const auto rows = Rows<UI::Friends::MatchListElementWidget>();
    ASSERT_EQ(rows.size(), 1u);
    const auto* const icon = rows[0]->Object().FindChild("Game")->Get<Kestrow::SDK::UI::RemoteImage>();
    EXPECT_EQ(icon->Resource(), "graphicsResources/mobile/rudivirod/icons/smallicon");
    const auto faces = rows[0]->Object().GetAllInTree<PlayerFace>();
    ASSERT_GE(faces.size(), 2u);
    faces[1]->Get<Kestrow::SDK::UI::Button>()->Click();
    // Touching a face closes the list and opens the profile; both have to hold at the same moment.
    EXPECT_TRUE(game.Until([] { return !IsOpen() && IPopups::Current().IsOpen("PopupUserProfile"); }));
}

TEST_F(FriendsPanel, ShowsOlderMatchesAtTheEndOfTheList) {
    Enter();
    for (int i = 0; i < 45; ++i) {
        // The same id in each report doesn't merge them: the list below still reaches 45 entries.
        game.server.Options().matchReported({.id = 1, .table = {}, .players = {{Me(), "me", 200, true}}});
        Run(0.02);
    }
    Open("matches");
    auto& matches = game.app->Scenes().FindFirst<UI::Friends::MatchListWidget>()->Object();
    auto& list = *matches.GetAllInTree<Kestrow::SDK::UI::ScrollView>().front();
    // Matches arrive 20 at a time, each time the end is reached: 20, 40, then the last 5.
    // Scrolling to the end once more adds nothing. Each pass checks the count that the scroll
    // before it brought.
    for (const int known : {20, 40, 45, 45}) {
        EXPECT_EQ(list.Count(), known);
        list.SetScrollPosition(list.ScrollSize());
        // Read back after setting, so the comparison uses the position the list really took.
        const float position = list.ScrollPosition();
        Run(0.5);
        EXPECT_EQ(list.ScrollPosition(), position) << "what the player reads stays where it is";
    }
}

/// It would cover the way there, and could be pressed all the while.
TEST_F(FriendsPanel, MakesRoomForAnotherSceneAtOnce) {
    Enter();
    Open("requests");
    test_support::StartedGame::SitDown();
    ASSERT_TRUE(game.Until([] { return Traveler::IsTraveling(); }));
    // A few hundredths of a second are enough for the panel to go, while the lobby is still the
    // scene: it closes when travel starts, not when the next scene arrives.
    Run(0.04);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(game.IsIn("LobbyScene"));
}

/// On tiles that the server wants there.
TEST_F(FriendsPanel, CountsOnTheTilesOfTheOlderMenu) {
    Enter();
    const auto send = [](const char* id) {
        const engine::Table letter{{"idUser", Me()}, {"title", "Hello"}};
        Settings::UserInboxSettings::Instance()->AddInboxMessage(
            std::make_shared<Settings::InboxMessageItem::MessageHandle>(id, letter));
    };
    Settings::MetroPropertiesRowHash row;
    for (const char* name : {"friends", "notifications"}) row.Elements.emplace_back().Name = name;
    // The tiles have to be set before the menu opens, which happens just below.
    Settings::MenuMetroServerSettings::Instance()->Rows = {row};
    IPopups::Current().Open({.popup = "PopupMenuOptions"});
    Run(1);
    const auto* const letters = game.app->Scenes().FindObject("LettersWaiting");
    ASSERT_TRUE(letters);
    // With no letters the counter exists but is scaled to nothing, so it is found by name and its
    // scale tells whether it shows.
    EXPECT_EQ(letters->Transform().LocalScale().x, 0);
    send("a");
    send("b");
    Run(1);
    EXPECT_EQ(letters->Transform().LocalScale().x, 1);
    EXPECT_EQ(letters->FindChild("NumberLabel")->Get<engine::TextRenderer>()->Text(), "2");
    // Counted from the live friend list, so the test doesn't depend on how many friends the
    // sandbox has online.
    const auto here = std::ranges::count_if(Friends().FriendList(), &FriendExtract::IsOnline);
    EXPECT_EQ(game.app->Scenes().FindObject("FriendsCountLabel")->Get<engine::TextRenderer>()->Text(),
              std::to_string(here));

    // Gives the same player id as the real client and leaves everything else to what IGameClient
    // answers by itself, so it isn't a different id that holds the count back.
    struct LoggedOut : IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return GameClient::Get()->GetPlayerKestrowId(); }
    } loggedOut;
    const auto& number = *letters->FindChild("NumberLabel")->Get<engine::TextRenderer>();
    IGameClient::SetCurrent(&loggedOut);
    send("c");
    Run(0.1);
    EXPECT_EQ(number.Text(), "2") << "nobody knows whose letters they are";
    // The real client must be back before the event, whose handler counts again at once, with no
    // game time passing. The letter that came in between isn't lost: 2 becomes 3.
    IGameClient::SetCurrent(GameClient::Get());
    ConnectionEvents::OnReloginComplete.InvokeSafe();
    EXPECT_EQ(number.Text(), "3");
}

}  // namespace
}  // namespace KestrowLib
