#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/friends/daily_gifts.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_list_widget.h"
#include "client/features/community/friends/friend_presence.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/features/community/friends/match_log.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/features/rooms/create_game_friend.h"
#include "client/match/frame/results/end_game_popup.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/net/http/http_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/render/text_renderer.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/community/friends.h"
#include "tests/chat/other_player.h"
#include "tests/goods/pretend_backend.h"
#include "tests/support/read_toasts.h"
#include "tests/support/services.h"
#include "tests/support/touch_player.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> NamesOf(const std::vector<FriendExtract>& friends) {
    std::vector<std::string> names;
    for (const FriendExtract& each : friends) names.push_back(each.Nickname);
    return names;
}

/// The backend answers what the test says, when it says so.
class AskedBackend : public testing::Test {
protected:
    AskedBackend() {
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net});
        IOC::ActiveContainer::Inject<IRestClientService>(backend);
    }
    ~AskedBackend() override { IOC::ActiveContainer::RemoveAll(); }

    test_support::TestApplication app;
    std::shared_ptr<test_support::PretendBackend> backend = std::make_shared<test_support::PretendBackend>();
    FriendListManager& friends = FriendListManager::Get();
};

/// The answers may come when another player is here.
TEST_F(AskedBackend, TellsOnlyThePlayerWhoAsked) {
    struct Login : ILoginState {
        int PlayerNumber() const override { return number; }
        int number = 0;
    } login;
    ILoginState::SetCurrent(&login);
    constexpr const char* Ada = R"({"relationship": {"friend": {"id": 5, "nickname": "Ada"}}})";
    backend->answers = {{"GET /user/friend", R"({"values": []})"},
                        {"GET /user/friend/5", Ada},
                        {"GET /user/friend/banned", R"({"values": [{"id": 7}]})"}};
    for (const bool isSomebodyElse : {false, true}) {
        backend->holds = true;
        friends.RequestFriendInfo(5, true);
        friends.RequestBlockedList();
        if (isSomebodyElse) {
            ++login.number;
            friends.Forget();
        }
        backend->Release();
        EXPECT_EQ(friends.FriendList().size(), isSomebodyElse ? 0u : 1u);
        EXPECT_EQ(friends.IsBlocked(7), !isSomebodyElse);
    }
}

TEST_F(AskedBackend, NamesThoseWhoAreHereFirst) {
    backend->answers["GET /user/friend"] = R"({"values": [
        {"relationship": {"friend": {"id": 1, "nickname": "Gone &amp; away"}}, "videoGame": {"id": 0}, "server": null,
         "lastLogin": 50},
        {"relationship": {"friend": {"id": 2, "nickname": "Plays"}}, "videoGame": {"id": 0}, "server": {"id": 1},
         "r": {"g": true}},
        {"relationship": {"friend": {"id": 3, "nickname": "Older"}}, "videoGame": {"id": 0}, "lastLogin": 10},
        {"relationship": {"friend": {"id": 4, "nickname": "Newer"}}, "videoGame": {"id": 0}, "lastLogin": 20},
        {"relationship": {"friend": {"id": 5, "nickname": "Dear"}, "favourite": true}, "videoGame": {"id": 0}},
        {"relationship": {"friend": {"id": 6, "nickname": "Elsewhere"}}, "videoGame": {"id": 3}, "lastLogin": 30},
        {"relationship": {"friend": {"id": 7, "nickname": "Missed"}, "favourite": true}, "server": null}]})";
    friends.RequestFriendList();
    EXPECT_THAT(NamesOf(friends.FriendList()),
                ElementsAre("Dear", "Elsewhere", "Newer", "Older", "Plays", "Missed", "Gone & away"));
    friends.setPerGameComparer();
    EXPECT_THAT(NamesOf(friends.FriendList()),
                ElementsAre("Dear", "Newer", "Older", "Plays", "Missed", "Gone & away", "Elsewhere"));
    EXPECT_EQ(PresenceOf(*friends.FindFriend(2)), FriendPresence::InMatch);
    EXPECT_EQ(PresenceOf(*friends.FindFriend(6)), FriendPresence::OtherGame);
}

/// Nor at the same time as all others who missed theirs together.
TEST_F(AskedBackend, IsNotAskedAgainAtOnce) {
    backend->answers["GET /user/friend"] = "500";
    std::set<int> pauses;
    for (int i = 0; i < 10; ++i) {
        friends.Forget();
        friends.RequestFriendList();
        backend->TakeCalls();
        int frames = 0;
        while (backend->TakeCalls().empty() && frames < 100) app.Step(1, 0.1), ++frames;
        pauses.insert(frames);
    }
    EXPECT_GE(*pauses.begin(), 20);
    EXPECT_LE(*pauses.rbegin(), 41);
    EXPECT_GT(pauses.size(), 3u);
}

/// They are still in it. The next list knows better.
TEST_F(AskedBackend, LeavesOutWhoIsBlockedWhileTheListIsOnItsWay) {
    backend->answers = {{"GET /user/friend", R"({"values": [{"relationship": {"friend": {"id": 1}}}]})"},
                        {"POST /user/friend/banned/1", "{}"}};
    backend->holds = true;
    friends.HandleBlockFriend(1, true);
    friends.RequestFriendList();
    backend->Release();
    EXPECT_TRUE(friends.IsBlocked(1));
    EXPECT_TRUE(friends.FriendList().empty());
    friends.RequestFriendList();
    EXPECT_EQ(friends.FriendList().size(), 1u);
}

/// Also those who have left while the line was down.
TEST_F(AskedBackend, CountsOnlyThoseAsConnectedWhoAre) {
    constexpr const char* Here = R"({"values": [{"relationship": {"friend": {"id": 1}}}]})";
    constexpr const char* Gone = R"({"values": [{"relationship": {"friend": {"id": 1}}, "server": null}]})";
    for (const char* const answer : {Here, Gone}) {
        backend->answers["GET /user/friend"] = answer;
        friends.FriendsConnected = {1, 2};
        friends.RequestFriendList();
        EXPECT_EQ(friends.FriendsConnected.size(), answer == Here ? 1u : 0u);
    }
}

TEST_F(AskedBackend, SaysWhoAsksAndWhoIsAsked) {
    struct Client : IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return 9; }
    } client;
    IGameClient::SetCurrent(&client);
    backend->answers["GET /user/friend/request"] = R"({"totalAmount": 12, "values": [
        {"user": {"id": 9}, "friend": {"id": 1, "nickname": "Asks"}, "lastUpdate": 5, "registrationDate": 1},
        {"user": {"id": 2, "nickname": "Asked"}, "friend": {"id": 9}, "registrationDate": 7}]})";
    friends.RequestFriendRequests();
    ASSERT_EQ(friends.ReceivedRequestList().size(), 1u);
    EXPECT_EQ(friends.ReceivedRequestList()[0].Nickname, "Asks");
    EXPECT_EQ(friends.ReceivedRequestList()[0].LastUpdate, 5);
    ASSERT_EQ(friends.SentRequestList().size(), 1u);
    EXPECT_EQ(friends.SentRequestList()[0].LastUpdate, 7);
    EXPECT_EQ(friends.ReceivedNotificationsCount(), 12) << "more than this page has";
    backend->answers.clear();
    friends.HandleFriendRequest(1, false);
    EXPECT_EQ(friends.ReceivedNotificationsCount(), 11) << "with each answer there is one less";
}

TEST_F(AskedBackend, TakesBackWhatTheBackendDoesntAgreeTo) {
    struct Told : IMessages, IToasts {
        void ShowMessage(const std::string& text, FeedbackType) override { texts.push_back(text); }
        void FireErrorToast(const std::string&, const std::string& text) override { texts.push_back(text); }
        void FireInfoToast(const std::string&, const std::string& text) override { texts.push_back(text); }
        std::vector<std::string> TakeTexts() { return std::exchange(texts, {}); }
        std::vector<std::string> texts;
    } told;
    IMessages::SetCurrent(&told);
    IToasts::SetCurrent(&told);
    backend->answers = {{"GET /user/friend", R"({"values": [{"relationship": {"friend": {"id": 1}}},
                                                            {"relationship": {"friend": {"id": 2}}}]})"},
                        {"GET /user/friend/request", R"({"totalAmount": 1, "values": [{"friend": {"id": 3}}]})"}};
    friends.RequestFriendList();
    friends.RequestFriendRequests();
    friends.DeleteFriend(1);
    EXPECT_TRUE(friends.FindFriend(1));
    EXPECT_THAT(told.TakeTexts(), ElementsAre("Inventory.Refused.Message"));
    backend->answers["DELETE /user/friend/1"] = "500";
    friends.DeleteFriend(1);
    EXPECT_THAT(told.TakeTexts(), ElementsAre("LostAnswer.Unknown")) << "the next list may be without them";
    friends.ChangeFriendFavourite(2, true);
    EXPECT_FALSE(friends.FindFriend(2)->Favourite);
    EXPECT_THAT(told.TakeTexts(), ElementsAre("Inventory.Refused.Message"));
    friends.HandleBlockFriend(2, true);
    EXPECT_FALSE(friends.IsBlocked(2));
    EXPECT_THAT(told.TakeTexts(), ElementsAre("Inventory.Refused.Message"));
    friends.SendFriendRequest(4);
    EXPECT_THAT(told.TakeTexts(), ElementsAre("PopupError.FriendsLimit"));
    backend->answers["POST /user/friend/request/4"] = "{}";
    friends.SendFriendRequest(4);
    EXPECT_THAT(told.TakeTexts(), ElementsAre("Friends.Requests.OnItsWay"));

    backend->answers["PUT /user/friend/request/3"] = "500";
    friends.HandleFriendRequest(3, true);
    EXPECT_EQ(friends.ReceivedRequestList().size(), 1u) << "nobody knows what the backend has done";
    EXPECT_EQ(friends.ReceivedNotificationsCount(), 1);
    EXPECT_THAT(told.TakeTexts(), ElementsAre("LostAnswer.Unknown"));
    backend->answers["GET /user/friend/3"] = R"({"relationship": {"friend": {"id": 3}}})";
    app.Step(50, 0.1);
    EXPECT_TRUE(friends.FindFriend(3)) << "only the answer was lost";
    backend->answers["PUT /user/friend/request/3"] = "409";
    friends.HandleFriendRequest(3, true);
    EXPECT_TRUE(friends.ReceivedRequestList().empty());
    EXPECT_THAT(told.TakeTexts(), ElementsAre("PopupError.FriendRequestCancelled"));
}

TEST_F(AskedBackend, NamesThoseWhoAskedWhileThePlayerWasAway) {
    backend->answers["GET /user/friend/request"] = R"({"totalAmount": 0, "values": []})";
    friends.RequestFriendRequests();
    backend->answers["GET /user/friend/request"] = R"({"totalAmount": 1, "values": [{"friend": {"id": 1}}]})";
    friends.RequestLists();
    EXPECT_EQ(friends.ReceivedRequestList().size(), 1u);
}

/// Each page has twenty. While the player reads the first one, a match ends that moves the others on.
TEST_F(AskedBackend, TellsOlderMatchesWhenThePlayerHasReadTheNewest) {
    const auto tell = [this](int newest, int count) {
        std::string values;
        for (int id = newest; id > newest - count; --id) {
            const std::string number = std::to_string(id);
            values += (values.empty() ? R"({"id": )" : R"(, {"id": )") + number + R"(, "endDate": )" + number + "}";
        }
        backend->answers["GET /user/game"] = R"({"values": [)" + values + "]}";
    };
    MatchLog& log = MatchLog::Get();
    const auto knows = [&log](int newest, int count) {
        for (int i = 0; i < int(log.MatchList().size()); ++i)
            if (log.MatchList()[std::size_t(i)].Id != newest - i) return false;
        return int(log.MatchList().size()) == count;
    };
    tell(30, 20);
    log.Load();
    EXPECT_TRUE(knows(30, 20));
    backend->answers["GET /user/game"] = "500";
    log.LoadMore();
    EXPECT_TRUE(knows(30, 20) && log.State() == UI::Friends::ListState::Known);
    tell(11, 11);
    backend->holds = true;
    log.LoadMore();
    log.LoadMore();
    backend->Release();
    EXPECT_TRUE(knows(30, 30));
    log.LoadMore();
    EXPECT_THAT(backend->TakeCalls(),
                ElementsAre("GET /user/game max=20", "GET /user/game max=20 page=1", "GET /user/game max=20 page=1"));

    backend->answers["GET /user/game"] = "500";
    log.Refresh();
    tell(31, 20);
    EXPECT_FALSE(knows(31, 20));
    app.Step(150, 0.1);
    EXPECT_TRUE(knows(31, 20)) << "the newest was still missing";
    backend->holds = true;
    log.LoadMore();
    log.Refresh();
    backend->Release();
    EXPECT_TRUE(knows(31, 20)) << "the older answer came too late";

    backend->TakeCalls();
    log.LoadMore();
    log.LoadMore();
    EXPECT_THAT(backend->TakeCalls(), ElementsAre("GET /user/game max=20 page=1")) << "it had nothing new to tell";
}

/// Two players, each with a client, and the servers between them.
class FriendsInTheGame : public testing::Test {
protected:
    void Enter() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling() && !Friends().FriendList().empty(); }));
        other.emplace(game, "bruna");
    }
    static FriendListManager& Friends() { return FriendListManager::Get(); }
    sandbox::Friendships& Ties() { return game.backend.Friends().Ties(); }
    static std::int64_t Me() { return IGameClient::Current().GetPlayerKestrowId(); }
    /// How long it took, in seconds of the game.
    template <class Condition>
    double TimeUntil(Condition condition) {
        const double start = game.app->Clock().PreciseTime();
        EXPECT_TRUE(game.Until(condition));
        return game.app->Clock().PreciseTime() - start;
    }
    bool Knows(bool isOnline) const {
        const FriendExtract* const found = Friends().FindFriend(otherId);
        return found && found->IsOnline == isOnline;
    }

    using Row = UI::Friends::FriendListElementWidget;
    std::vector<Row*> Rows() {
        std::vector<Row*> running;
        for (Row* const row : game.app->Scenes().FindAll<Row>())
            if (row->IsRunning()) running.push_back(row);
        return running;
    }
    bool ShowsRows() {
        TandrelRudivirod::Presentation::OpenTabSignal signal;
        signal.TabType = TandrelRudivirod::Presentation::LobbyTab::Social;
        game.Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
        return game.Until([this] { return !Rows().empty(); });
    }

    test_support::StartedGame game;
    std::optional<test_support::OtherPlayer> other;
    std::int64_t otherId = 0;
};

TEST_F(FriendsInTheGame, AreMadeAndSeenComingAndGoing) {
    Enter();
    otherId = other->Account();
    game.backend.Friends().LetAsk(otherId, Me());
    ASSERT_TRUE(game.Until([] { return Friends().ReceivedRequestList().size() == 1; }));
    EXPECT_EQ(Doors::Current().Badge("requests"), 1);
    Friends().HandleFriendRequest(otherId, true);
    ASSERT_TRUE(game.Until([this] { return Knows(true); }));
    EXPECT_EQ(Friends().ReceivedNotificationsCount(), 0);
    EXPECT_EQ(GameClient::Get()->Player().Friends.size(), Friends().FriendList().size());

    other.reset();
    EXPECT_LT(TimeUntil([this] { return Knows(false); }), 1 + 3) << "the server waits for them for a moment";
    other.emplace(game, "bruna");
    EXPECT_LT(TimeUntil([this] { return Knows(true); }), 1);

    Friends().ChangeFriendFavourite(otherId, true);
    EXPECT_EQ(Friends().FriendList()[0].Id, otherId) << "at once";
    ASSERT_TRUE(game.Until([this] { return Ties().FriendsOf(Me()).at(otherId); }));
    Friends().DeleteFriend(otherId);
    EXPECT_FALSE(Friends().FindFriend(otherId));
    EXPECT_TRUE(game.Until([this] { return !Ties().AreFriends(otherId, Me()); }));
}

/// Kofi is online, too, but plays something else.
TEST_F(FriendsInTheGame, AreCountedAsTheirRowsSay) {
    game.server.Options().friendsOfAll = 6;
    Enter();
    ASSERT_TRUE(ShowsRows());
    EXPECT_EQ(game.app->Scenes().FindObject("SocialTab/Here")->Get<engine::TextRenderer>()->Text(), "Here now: 3");
}

/// Invitations go by names: one to the former name would reach nobody, or somebody else.
TEST_F(FriendsInTheGame, AreKnownByTheirNewNameAtOnce) {
    Enter();
    otherId = other->Account();
    Ties().Befriend(Me(), otherId);
    Friends().RequestFriendList();
    ASSERT_TRUE(game.Until([this] { return Knows(true); }));
    game.server.People().Find(otherId)->nameChanges = 1;
    other->Send("lobby.changeNickname", {{"nickname", "carla"}, {"test", false}});
    EXPECT_TRUE(game.Until([this] { return Friends().FindFriend(otherId)->Nickname == "carla"; }));
}

TEST_F(FriendsInTheGame, AreAskedForAgainWhereTheyAreSeen) {
    game.backend.Faults().Set("*/user/friend", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500}, 2);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Until([] { return Friends().IsListKnown(); }, 3);
    EXPECT_FALSE(Friends().IsListKnown());
    EXPECT_TRUE(ShowsRows());
}

/// Nobody else asks before the next login: a blocked player would be heard until then.
TEST_F(FriendsInTheGame, AreAskedForUntilThereIsAGoodAnswer) {
    const auto fail = [this](const std::string& call) {
        game.backend.Faults().Set("*/user/friend" + call, {.kind = sandbox::CallMishap::Kind::WebPage}, 3);
    };
    Enter();
    const std::int64_t me = Me();
    otherId = other->Account();
    test_support::OtherPlayer rude(game, "rude"), shy(game, "shy");
    Ties().Befriend(me, otherId);
    Ties().Block(me, rude.Account(), 1);
    Ties().Ask(shy.Account(), me, 1);
    game.Kill();
    for (const char* const call : {"", "/banned", "/request"}) fail(call);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_FALSE(Friends().IsBlocked(rude.Account()));
    EXPECT_TRUE(game.Until([&] { return Friends().IsBlocked(rude.Account()) && Knows(true); }, 20));
    EXPECT_TRUE(game.Until([] { return Doors::Current().Badge("requests") == 1; }, 20));
    fail("/" + std::to_string(otherId));
    other.reset();
    EXPECT_TRUE(game.Until([this] { return Knows(false); }, 30)) << "who has left isn't here";
}

/// A late answer doesn't bring somebody back.
TEST_F(FriendsInTheGame, StayAwayOnceTheyAreRemovedOrBlocked) {
    Enter();
    const std::int64_t ada = Friends().FriendList()[0].Id;
    game.backend.Faults().Set("*/user/friend/" + std::to_string(ada), {.delay = std::chrono::seconds(1)}, 1);
    Friends().RequestFriendInfo(ada, true);
    Friends().HandleBlockFriend(ada, true);
    ASSERT_TRUE(game.Until([ada] { return Friends().IsBlocked(ada); }));
    game.Run(3);
    EXPECT_FALSE(Friends().FindFriend(ada));
    ASSERT_EQ(Friends().BlockedList().size(), 1u);
    EXPECT_EQ(Friends().BlockedList()[0].Nickname, "Ada") << "the backend has told who that is";
    EXPECT_EQ(Ties().UseLink(Ties().MakeLink(Me()), ada), 0) << "nor does a link";
    Friends().HandleBlockFriend(ada, false);
    EXPECT_TRUE(game.Until([ada] { return !Friends().IsBlocked(ada); }));
}

/// Else they seem to be there, and would be invited, until the next login.
TEST_F(FriendsInTheGame, AreNoLongerListedOnceTheyHaveRemovedOrBlockedThePlayer) {
    Enter();
    const sandbox::PlayerRecord bob = game.backend.Players().Find("b");
    for (const auto& [method, path] :
         {std::pair("DELETE", "/web/user/friend/"), {"POST", "/web/user/friend/banned/"}}) {
        Ties().Befriend(Me(), bob.account);
        Friends().RequestFriendList();
        ASSERT_TRUE(game.Until([&] { return Friends().FindFriend(bob.account); }));
        HTTPClient::PostStatic(game.backend.Url(path + std::to_string(Me())), {}, "",
                               {{"Authorization", "Bearer " + bob.token}, {"X-HTTP-Method-Override", method}});
        EXPECT_TRUE(game.Until([&] { return !Friends().FindFriend(bob.account); })) << path;
    }
}

TEST_F(FriendsInTheGame, PlayWhenTheyAreInvited) {
    Enter();
    const std::int64_t ada = Friends().FriendList()[0].Id;
    ASSERT_TRUE(ShowsRows());
    const std::string price = Rows()[0]->Object().FindDescendant("Price")->Get<engine::TextRenderer>()->Text();
    GameInvitations::Get().Invite(ada, "Ada");
    EXPECT_TRUE(GameInvitations::Get().IsAsked(ada));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    const auto* const match = game.server.FindMatch(*game.server.People().Find(Me()));
    ASSERT_TRUE(match);
    EXPECT_TRUE(match->FindPlayer(ada)) << "it is a table for the two of them";
    EXPECT_EQ(price, std::to_string(match->Bet()));
    using TandrelRudivirod::Domain::Providers::IPlayerStatusProvider;
    const auto seat = [&] { return game.Get<IPlayerStatusProvider>().GetPlayerWithId(ada); };
    ASSERT_TRUE(game.Until([&] { return seat() != nullptr; }));
    EXPECT_EQ(seat()->Level, game.server.People().Find(ada)->Level()) << "as on the card";
}

/// On screens that lie it is wider than the panel of friends, which slides in from the left.
TEST_F(FriendsInTheGame, HaveAMenuThatIsSeenWhole) {
    Enter();
    game.app->Get<engine::Screen>().Set(1280, 720, 0);
    IPopups::Current().Open({.popup = "WidgetFriendList"});
    ASSERT_TRUE(game.Until([this] { return !Rows().empty(); }));
    game.Run(1);
    Rows()[0]->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
    game.Run(1);
    const auto* const menu = game.app->Scenes().FindObject("PopOver/Card");
    ASSERT_TRUE(menu);
    const engine::Rect card = *engine::AreaOf(*menu), seen = engine::Camera::Main()->WorldView();
    EXPECT_TRUE(seen.Contains(card.Min()) && seen.Contains(card.Max())) << card.x << " to " << card.Max().x;
}

/// It opens below the finger.
TEST_F(FriendsInTheGame, KeepTheirMenuWhenTheyAreTappedTwice) {
    Enter();
    ASSERT_TRUE(ShowsRows());
    game.Run(1);
    auto& menu = *game.app->Scenes().FindFirst<UI::Friends::WidgetFriendMenu>(true);
    for (const char* const part : {"Name", "More"}) {
        game.TapTwice(*Rows()[0]->Object().FindChild(part));
        game.Run(0.5);
        EXPECT_TRUE(menu.IsOpen()) << part;
        EXPECT_FALSE(IPopups::Current().IsOpen("PopupPrivateChat"));
        menu.Close();
        game.Run(0.5);
    }
}

/// The player has nothing left for another one.
TEST_F(FriendsInTheGame, CanBeCalledToATableThatHasTakenAllCoins) {
    Enter();
    sandbox::Account& me = *game.server.People().Find(Me());
    me.coins = 300;
    game.Run(1);
    GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = me.coins, .isPrivate = true});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    ASSERT_TRUE(game.Until([] { return IGameClient::Current().PlayerVariables()->Coins == 0; }));
    IPopups::Current().Open({.popup = "PopupInviteToTable"});
    const auto offered = [this] { return game.app->Scenes().FindFirst<CreateGameFriendWidget>(); };
    ASSERT_TRUE(game.Until([&] { return offered() && offered()->Data(); }));
    const std::int64_t invited = offered()->Data()->account;
    offered()->Data()->isSelected = true;
    ASSERT_TRUE(game.Press("ButtonInvite"));
    EXPECT_TRUE(game.Until([&] { return game.server.FindMatch(me)->FindPlayer(invited).has_value(); }, 30));
}

/// Older tables open the list of friends for it. The player has paid already.
TEST_F(FriendsInTheGame, AreCalledFromTheirListToAnOlderTableThatHasTakenAllCoins) {
    game.ChooseOlderTable();
    Enter();
    sandbox::Account& me = *game.server.People().Find(Me());
    me.coins = 300;
    game.Run(1);
    GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = me.coins, .isPrivate = true});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderGameScene") && !Traveler::IsTraveling(); }, 30));
    ASSERT_TRUE(game.Until([] { return IGameClient::Current().PlayerVariables()->Coins == 0; }));
    IPopups::Current().Open({.popup = "WidgetFriendList"});
    ASSERT_TRUE(game.Until([this] { return !Rows().empty(); }));
    game.Run(1);
    EXPECT_FALSE(Rows()[0]->Object().FindDescendant("Price")->IsActiveInHierarchy());
    const std::int64_t invited = Rows()[0]->FriendId();
    Rows()[0]->Object().FindDescendant("Play")->Get<Kestrow::SDK::UI::Button>()->Click();
    EXPECT_TRUE(game.Until([&] { return game.server.FindMatch(me)->FindPlayer(invited).has_value(); }, 30));
    EXPECT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("WidgetFriendList"); })) << "the match begins";
}

/// There each friend's table is made as the player wants it.
TEST_F(FriendsInTheGame, HaveNoPriceInTheOlderLobby) {
    game.ChooseOlderLobby();
    game.Start();
    ASSERT_TRUE(game.Until([] { return ICurrentScene::Current().IsLobby() && !Friends().FriendList().empty(); }, 30));
    ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
    IPopups::Current().Open({.popup = "WidgetFriendList"});
    ASSERT_TRUE(game.Until([this] { return !Rows().empty(); }));
    EXPECT_FALSE(Rows()[0]->Object().FindDescendant("Price")->IsActiveInHierarchy());
}

TEST_F(FriendsInTheGame, GiveEachOtherOnePresentADay) {
    Enter();
    otherId = game.backend.Players().Find("a").account;
    Ties().Befriend(Me(), otherId);
    DailyGifts& gifts = DailyGifts::Get();
    EXPECT_FALSE(gifts.CanSendTo(otherId)) << "nobody knows yet what today's limit is";
    gifts.Load();
    ASSERT_TRUE(game.Until([&] { return gifts.CanSendTo(otherId); }));
    const std::int64_t ada = Friends().FriendList()[0].Id;
    const auto sent = gifts.PostSendGift({ada});
    ASSERT_TRUE(game.Until([&] { return sent.IsDone(); }));
    EXPECT_EQ(sent.Result(), DailyGifts::Delivery::Arrived);
    EXPECT_FALSE(gifts.CanSendTo(ada));
    game.backend.Faults().Set("*/dailyGifts", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    const auto unheard = gifts.PostSendGift({otherId});
    ASSERT_TRUE(game.Until([&] { return unheard.IsDone(); }));
    EXPECT_EQ(unheard.Result(), DailyGifts::Delivery::Arrived) << "it has arrived, though the answer was lost";
    const sandbox::PlayerRecord& receiver = game.backend.Players().Find("a");
    const engine::Table present = sandbox::TableOf(sandbox::ListIn(receiver.more, "gifts").front());
    EXPECT_EQ(sandbox::TextIn(present, "reason"), "give.friend.gift");
    EXPECT_EQ(sandbox::TextIn(sandbox::TableOf(present["sender"]), "nickname"),
              game.server.People().Find(Me())->nickname);
    const auto again = gifts.PostSendGift({otherId});
    ASSERT_TRUE(game.Until([&] { return again.IsDone(); }));
    EXPECT_EQ(again.Result(), DailyGifts::Delivery::Refused);
    gifts.Forget();
    gifts.Load();
    ASSERT_TRUE(game.Until([&] { return gifts.Today().MaxDailyGiftsSent > 0; }));
    EXPECT_THAT(gifts.Today().SentToUsers, ElementsAre(ada, otherId)) << "the backend remembers it";

    constexpr std::int64_t Day = 86'400'000;
    const std::int64_t untilMidnight = Day - game.server.Options().UnixTime() % Day;
    game.server.Options().clockStart += untilMidnight;
    game.app.wallClock->now += untilMidnight;
    EXPECT_TRUE(game.Until([&] { return gifts.CanSendTo(ada); }, 3)) << "also in a list that is open over midnight";
}

/// A present that wouldn't arrive isn't taken, and stays for somebody else.
TEST_F(FriendsInTheGame, GetNoMorePresentsThanADayHas) {
    Enter();
    sandbox::PlayerRecord& popular = game.backend.Players().Find("a");
    Ties().Befriend(Me(), popular.account);
    popular.more["dailyGifts"] = engine::Table{{"day", game.server.Options().UnixTime() / 86'400'000},
                                               {"sentToUsers", engine::ValueList()},
                                               {"receivedFromUsers", engine::ValueList{11, 12, 13, 14, 15}}};
    Friends().RequestFriendList();
    ASSERT_TRUE(ShowsRows());
    Row* row = nullptr;
    const auto isListed = [&] {
        const std::vector<Row*> rows = Rows();
        const auto found = std::ranges::find(rows, popular.account, &Row::FriendId);
        row = found == rows.end() ? nullptr : *found;
        return row && DailyGifts::Get().CanSendTo(popular.account);
    };
    ASSERT_TRUE(game.Until(isListed));
    test_support::ReadToasts toasts;
    row->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
    ASSERT_TRUE(game.Tap("LayoutFriend/Gift"));
    ASSERT_TRUE(game.Until([&] { return !toasts.said.empty(); }));
    EXPECT_EQ(toasts.said, "This present can't be sent today.");
    EXPECT_TRUE(DailyGifts::Get().Today().SentToUsers.empty());
}

TEST_F(FriendsInTheGame, CanGetPresentsOnceTheBackendIsThereAgain) {
    game.backend.Faults().Set("*/dailyGifts", {.kind = sandbox::CallMishap::Kind::Dropped});
    Enter();
    ASSERT_TRUE(ShowsRows());
    game.Run(3);
    game.backend.Faults().Clear();
    EXPECT_TRUE(game.Until([] { return DailyGifts::Get().CanSendTo(Friends().FriendList()[0].Id); }, 30));
}

TEST_F(FriendsInTheGame, ArentAskedAboutPresentsWithoutALogin) {
    Enter();
    DailyGifts::Get().Load();
    ASSERT_TRUE(game.Until([] { return DailyGifts::Get().Today().MaxDailyGiftsSent > 0; }));
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene") && !Traveler::IsTraveling(); }));
    int questions = 0;
    game.backend.Options().mishap = [&](const sandbox::BackendCall& call) {
        questions += call.path.ends_with("/dailyGifts");
        return sandbox::CallMishap();
    };
    constexpr std::int64_t Hour = 3'600'000;
    game.server.Options().clockStart += Hour;
    game.app.wallClock->now += Hour;
    game.Run(3);
    EXPECT_EQ(questions, 0);
}

struct AskingToasts : IToasts {
    void FireInfoToast(const std::string&, const std::string& message) override { news.push_back(message); }
    void FireErrorToast(const std::string&, const std::string& message) override { news.push_back(message); }
    void AddDecision(const std::string& text, float, engine::Delegate<void(bool)> onDecided) override {
        question = text;
        answer = std::move(onDecided);
    }
    std::vector<std::string> news;
    std::string question;
    engine::Delegate<void(bool)> answer;
};

/// The answer of the backend takes its time.
TEST_F(FriendsInTheGame, GetOnePresentFromAHastyFinger) {
    Enter();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    ASSERT_TRUE(ShowsRows());
    ASSERT_TRUE(game.Until([] { return DailyGifts::Get().CanSendTo(Friends().FriendList()[0].Id); }));
    const auto give = [this](int row) {
        game.backend.Faults().Set("*/dailyGifts", {.delay = std::chrono::seconds(1)}, 1);
        Rows()[std::size_t(row)]->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
        const bool isOffered = game.Tap("LayoutFriend/Gift");
        game.app->Scenes().FindFirst<UI::Friends::WidgetFriendMenu>(true)->Close();
        return isOffered;
    };
    const auto isMarked = [this] { return Rows()[0]->Object().FindChild("Face/Gift")->IsActive(); };
    EXPECT_FALSE(isMarked());
    EXPECT_TRUE(give(0));
    EXPECT_TRUE(isMarked());
    EXPECT_FALSE(give(0));
    game.Run(3);
    EXPECT_THAT(toasts.news, ElementsAre("Your present is on its way."));
    EXPECT_TRUE(give(1));
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene") && !Traveler::IsTraveling(); }));
    ASSERT_TRUE(game.Tap("Guest"));
    game.Run(3);
    EXPECT_EQ(toasts.news.size(), 1u) << "somebody else plays";
}

TEST_F(FriendsInTheGame, InviteThePlayerUnlessTheyAreBlocked) {
    Enter();
    otherId = other->Account();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    const GameServerObject invitation{
        {"invitees", std::vector<std::string>{game.server.People().Find(Me())->nickname}}};
    Friends().HandleBlockFriend(otherId, true);
    ASSERT_TRUE(game.Until([this] { return Friends().IsBlocked(otherId); }));
    other->Send("room.invite", invitation);
    EXPECT_EQ(toasts.question, "");
    Friends().HandleBlockFriend(otherId, false);
    ASSERT_TRUE(game.Until([this] { return !Friends().IsBlocked(otherId); }));
    other->Send("room.invite", invitation);
    ASSERT_THAT(toasts.question, testing::HasSubstr("bruna"));
    toasts.answer(true);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }, 30));
    EXPECT_TRUE(game.server.FindMatch(*game.server.People().Find(Me()))->FindPlayer(otherId));
}

/// Together, as soon as nothing lies in front of the lobby, and nobody twice.
TEST_F(FriendsInTheGame, AreAnnouncedWhenThereIsTimeForIt) {
    struct NewsToasts : IToasts {
        void AddFriend(std::int64_t, const std::string& name, float) override { told.push_back(name); }
        void AddNews(const std::string&, const std::string& names, float) override { told.push_back(names); }
        std::vector<std::string> told;
    } toasts;
    IToasts::SetCurrent(&toasts);
    std::optional<test_support::OtherPlayer> third;
    const auto leaveAndComeBack = [&] {
        other.reset();
        third.reset();
        game.Run(5);
        other.emplace(game, "bruna");
        third.emplace(game, "carlos");
    };
    Enter();
    third.emplace(game, "carlos");
    Ties().Befriend(Me(), other->Account());
    Ties().Befriend(Me(), third->Account());
    Friends().RequestFriendList();
    IPopups::Current().Open({.popup = "WidgetFriendList"});
    leaveAndComeBack();
    game.Run(10);
    EXPECT_THAT(toasts.told, IsEmpty());
    IPopups::Current().Close("WidgetFriendList");
    EXPECT_TRUE(game.Until([&] { return !toasts.told.empty(); }));
    leaveAndComeBack();
    game.Run(300);
    EXPECT_THAT(toasts.told, ElementsAre("bruna, carlos"));
}

/// One question at a time, whatever the server lets through; and that lets through no flood.
TEST_F(FriendsInTheGame, AskOnceAndNotThirtyTimes) {
    struct CountingToasts : AskingToasts {
        void AddDecision(const std::string& text, float seconds, engine::Delegate<void(bool)> onDecided) override {
            questions.push_back(onDecided);
            AskingToasts::AddDecision(text, seconds, onDecided);
        }
        std::vector<engine::Delegate<void(bool)>> questions;
    } toasts;
    Enter();
    IToasts::SetCurrent(&toasts);
    const auto ask = [&] {
        other->Send("room.invite", {{"invitees", std::vector<std::string>{game.server.People().Find(Me())->nickname}}});
    };
    for (int i = 0; i < 5; ++i) ask();
    EXPECT_EQ(toasts.questions.size(), 1u);
    toasts.answer(false);
    game.Run(0.5);
    ask();
    EXPECT_EQ(toasts.questions.size(), 2u) << "the player has answered the first one";
    game.Run(21);
    ask();
    ASSERT_EQ(toasts.questions.size(), 3u);
    EXPECT_FALSE(toasts.questions[1].IsAlive()) << "the newer one takes its place";
    for (int i = 0; i < 30; ++i) {
        toasts.answer(false);
        ask();
    }
    EXPECT_LT(toasts.questions.size(), 14u);
}

/// The question outlasts a quick login.
TEST_F(FriendsInTheGame, DontInviteWhoeverPlaysNext) {
    Enter();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    const std::int64_t invited = Me();
    other->Send("room.invite", {{"invitees", std::vector<std::string>{game.server.People().Find(invited)->nickname}}});
    ASSERT_THAT(toasts.question, testing::HasSubstr("bruna"));
    GameInvitations::Get().Invite(other->Account(), "bruna");
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene") && !Traveler::IsTraveling(); }));
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }));
    ASSERT_NE(Me(), invited);
    toasts.answer(true);
    EXPECT_FALSE(Traveler::IsTraveling());
    EXPECT_FALSE(GameInvitations::Get().IsAsked(other->Account()));
}

TEST_F(FriendsInTheGame, InviteWhoeverReadsTheResultsOfAnOlderTable) {
    game.ChooseOlderTable();
    Enter();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    game.SitDown();
    const auto match = [this] { return game.server.FindMatch(*game.server.People().Find(Me())); };
    ASSERT_TRUE(game.Until([&] { return match() && match()->IsRunning() && !Traveler::IsTraveling(); }, 30));
    match()->LetBotLeave();
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupBasicEndGame"); }, 30));
    other->Send("room.invite", {{"invitees", std::vector<std::string>{game.server.People().Find(Me())->nickname}}});
    ASSERT_THAT(toasts.question, testing::HasSubstr("bruna"));
    toasts.answer(true);
    ASSERT_TRUE(game.Until([&] { return match() && match()->FindPlayer(other->Account()); }, 30));
    EXPECT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("PopupBasicEndGame"); }, 30));
}

/// Nobody waits long for a slow line to let them go.
TEST_F(FriendsInTheGame, AskStillWhenThePlayerComesFromTheResults) {
    Enter();
    const auto match = [this] { return game.server.FindMatch(*game.server.People().Find(Me())); };
    const auto isAsked = [this] { return game.app->Scenes().FindObject("ButtonAccept") != nullptr; };
    for (const bool isLineSlow : {true, false}) {
        SCOPED_TRACE(isLineSlow);
        game.SitDown();
        ASSERT_TRUE(game.Until([&] { return match() && match()->IsRunning() && !Traveler::IsTraveling(); }, 30));
        match()->LetBotLeave();
        ASSERT_TRUE(game.Until(
            [] {
                return IOC::ActiveContainer::Resolve<Kestrow::SDK::Views::IUIViewService>()
                    ->IsViewOpen<TandrelRudivirod::Presentation::EndGamePopup>();
            },
            30));
        game.Run(5);
        other->Send("room.invite", {{"invitees", std::vector<std::string>{game.server.People().Find(Me())->nickname}}});
        ASSERT_TRUE(game.Until(isAsked));
        game.server.Network().faults.isStalled = isLineSlow;
        ASSERT_TRUE(game.Tap("Lobby"));
        if (isLineSlow) game.Run(3);
        game.server.Network().faults.isStalled = false;
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
        game.Run(1);
        ASSERT_TRUE(isAsked());
        ASSERT_TRUE(game.Tap(isLineSlow ? "ButtonCancel" : "ButtonAccept"));
    }
    EXPECT_TRUE(game.Until([&] { return match() && match()->FindPlayer(other->Account()); }, 30));
}

TEST_F(FriendsInTheGame, AskNoLongerOnceTheyAreBlockedOrThePlayerHasLoggedOut) {
    Enter();
    otherId = other->Account();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    const std::string& name = game.server.People().Find(Me())->nickname;
    const auto ask = [&] {
        toasts.question.clear();
        other->Send("room.invite", {{"invitees", std::vector<std::string>{name}}});
        ASSERT_THAT(toasts.question, testing::HasSubstr("bruna"));
        ASSERT_TRUE(toasts.answer.IsAlive());
    };
    ask();
    Friends().HandleBlockFriend(otherId, true);
    EXPECT_TRUE(game.Until([&] { return !toasts.answer.IsAlive(); }));
    Friends().HandleBlockFriend(otherId, false);
    ASSERT_TRUE(game.Until([this] { return !Friends().IsBlocked(otherId); }));
    ask();
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene") && !Traveler::IsTraveling(); }));
    EXPECT_FALSE(toasts.answer.IsAlive());
}

/// Two may call each other at the same time, and one of them accepts.
TEST_F(FriendsInTheGame, AskNoLongerOnceThePlayerSitsWithThem) {
    Enter();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    const sandbox::Account& me = *game.server.People().Find(Me());
    const auto isAtTable = [&](int seats) {
        const auto sits = [&] {
            return game.server.FindMatch(me) && game.server.FindMatch(me)->TheTable().seats == seats;
        };
        return game.Until(sits) &&
               game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30);
    };
    for (const bool waitsAtTable : {false, true}) {
        SCOPED_TRACE(waitsAtTable);
        if (waitsAtTable) {
            other->Send("room.lobby", {});
            GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 3, .coins = 100, .isPrivate = true});
            ASSERT_TRUE(isAtTable(3));
            GameClient::Get()->Rooms().RequestInviteToTable({"bruna"});
        } else {
            GameInvitations::Get().Invite(other->Account(), "bruna");
        }
        other->Send("room.invite", {{"invitees", std::vector<std::string>{me.nickname}}});
        ASSERT_TRUE(toasts.answer.IsAlive());
        other->Send("room.inviteresponse", {{"inviter", me.nickname}, {"response", true}});
        ASSERT_TRUE(isAtTable(waitsAtTable ? 3 : 2));
        ASSERT_TRUE(game.server.FindMatch(me)->FindPlayer(other->Account()));
        game.Run(0.1);
        EXPECT_FALSE(toasts.answer.IsAlive());
    }
}

/// The question comes along from the lobby.
TEST_F(FriendsInTheGame, DontTakeThePlayerOutOfAMatch) {
    Enter();
    AskingToasts toasts;
    IToasts::SetCurrent(&toasts);
    const auto matchOf = [this](std::int64_t id) { return game.server.FindMatch(*game.server.People().Find(id)); };
    other->Send("room.invite", {{"invitees", std::vector<std::string>{game.server.People().Find(Me())->nickname}}});
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    const auto* const match = matchOf(Me());
    game.Run(0.1);
    EXPECT_FALSE(toasts.answer.IsAlive());
    toasts.answer(true);
    game.Run(2);
    EXPECT_EQ(matchOf(Me()), match);
}

/// The server plays for the friend, and the player needn't say "I'm back".
TEST_F(FriendsInTheGame, DontPutThePlayerToSleep) {
    Enter();
    GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = 100, .isPrivate = true, .invitees = {"bruna"}});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    const std::string& name = game.server.People().Find(Me())->nickname;
    other->Send("room.inviteresponse", {{"inviter", name}, {"response", true}});
    other->SendToRoom("game.clientReady", {{"id", other->Account()}});
    test_support::TouchPlayer player(1);
    for (int i = 0; i < 200 && player.turns < 4; ++i) {
        player.Tap();
        game.Run(0.5);
    }
    ASSERT_GE(player.turns, 4);
    EXPECT_FALSE(game.app->Scenes().FindObject("Safe/TakeBack"));

    game.server.Options().botPace = 30;  // there is time to look away and back
    const auto& autoMove = game.Get<TandrelRudivirod::Domain::Providers::IAutoMoveProvider>();
    const auto isFriendPlayedFor = [&] {
        player.Tap();
        return autoMove.AutoMove();
    };
    ASSERT_TRUE(game.Until(isFriendPlayedFor, 60));
    for (const bool isAway : {true, false}) game.app->Pause(isAway);
    game.Run(3);
    ASSERT_TRUE(autoMove.AutoMove());
    EXPECT_FALSE(game.app->Scenes().FindObject("Safe/TakeBack"));
}

TEST_F(FriendsInTheGame, AreCalledExactlyWhatTheyCallThemselves) {
    Enter();
    const std::string name = "<size=99>Bru</size>";
    other.reset();
    other.emplace(game, name);
    otherId = other->Account();
    Ties().Befriend(Me(), otherId);
    other.reset();
    Friends().RequestFriendList();
    ASSERT_TRUE(game.Until([this] { return Knows(false); }));
    other.emplace(game, name);
    ASSERT_TRUE(game.Until([this] { return Knows(true); }));
    game.Run(7);  // the news come when there is time for them
    other->Send("room.invite", {{"invitees", std::vector<std::string>{game.server.People().Find(Me())->nickname}}});
    ASSERT_TRUE(ShowsRows());
    game.Run(1);
    Friends().ChangeFriendFavourite(otherId, true);
    Rows()[0]->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
    ASSERT_TRUE(game.Tap("LayoutFriend/Remove"));
    game.Run(0.5);
    int count = 0;
    for (const auto* const text : game.app->Scenes().FindAll<engine::TextRenderer>()) {
        if (text->Text().find(name) == std::string::npos) continue;
        ++count;
        EXPECT_FALSE(text->Style().richText) << text->Object().Path();
    }
    EXPECT_GE(count, 4) << "the toasts that say who comes and who invites, the row, and the question";
}

/// Whoever has come last stands first.
TEST_F(FriendsInTheGame, AreNotInvitedWhenTheyComeUnderAFinger) {
    Enter();
    ASSERT_TRUE(ShowsRows());
    game.Run(1);
    const auto play = [this] {
        Rows()[0]->Object().FindDescendant("Play")->Get<Kestrow::SDK::UI::Button>()->Click();
        return GameInvitations::Get().IsAsked(Rows()[0]->FriendId());
    };
    FriendExtract come = Friends().FriendList().back();
    come.IsOnline = true;
    come.VideoGame = IGameClient::Current().IdVideoGame();
    come.LastLogin = std::numeric_limits<std::int64_t>::max();
    Friends().UpdateFriend(come);
    ASSERT_EQ(Rows()[0]->FriendId(), come.Id);
    EXPECT_FALSE(play());
    game.Run(0.5);
    EXPECT_TRUE(play());
}

TEST_F(FriendsInTheGame, AreDescribedInTheLanguageThatIsChosen) {
    Enter();
    ASSERT_TRUE(ShowsRows());
    const auto place = [this] { return Rows()[0]->Object().FindDescendant("Place")->Get<engine::TextRenderer>(); };
    EXPECT_EQ(place()->Text(), "Here now");
    Locales::Instance().ReloadLocales("de_DE");
    EXPECT_EQ(place()->Text(), "Jetzt da");
}

/// A tap on the row opens it, too.
TEST_F(FriendsInTheGame, AreWrittenToFromTheirMenu) {
    Enter();
    ASSERT_TRUE(ShowsRows());
    Rows()[0]->Object().FindChild("Open")->Get<Kestrow::SDK::UI::Button>()->Click();
    ASSERT_TRUE(game.Tap("LayoutFriend/Write"));
    EXPECT_TRUE(game.Until([this] { return game.app->Scenes().FindObject("PopupPrivateChat") != nullptr; }));
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

TEST_F(FriendsInTheGame, TakeTheirMenuWithThemWhenTheyLeave) {
    Enter();
    ASSERT_TRUE(ShowsRows());
    const std::int64_t shown = Rows()[0]->FriendId();
    const auto* const menu = game.app->Scenes().FindFirst<UI::Friends::WidgetFriendMenu>(true);
    Rows()[0]->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
    Ties().Part(Friends().FriendList().back().Id, Me());
    Friends().RequestFriendList();
    game.Run(1);
    ASSERT_TRUE(menu->IsOpen()) << "somebody else has left";
    Ties().Part(shown, Me());
    Friends().RequestFriendList();
    EXPECT_TRUE(game.Until([&] { return !menu->IsOpen(); }));
}

TEST_F(FriendsInTheGame, HaveRowsOnlyWhereTheyAreSeenAndNoneMovesBelowItsMenu) {
    game.server.Options().friendsOfAll = 2'000;
    Enter();
    ASSERT_TRUE(ShowsRows());
    EXPECT_LT(Rows().size(), 20u);

    Row& first = *Rows()[0];
    const std::int64_t shown = first.FriendId(), last = Friends().FriendList().back().Id;
    first.MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
    Friends().ChangeFriendFavourite(last, true);
    FriendExtract come = *Friends().FindFriend(last);
    come.IsOnline = true;
    come.LastLogin = std::numeric_limits<std::int64_t>::max();
    Friends().UpdateFriend(come);
    EXPECT_EQ(Friends().FriendList()[0].Id, last);
    EXPECT_EQ(first.FriendId(), shown);
    first.MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
    EXPECT_EQ(first.FriendId(), last) << "the menu is closed again";

    // Further down everybody stays where they are when somebody comes above them.
    game.app->Scenes().FindObject("Rows")->Get<Kestrow::SDK::UI::ScrollView>()->SetScrollPosition(5'000);
    const auto placeOf = [this](std::int64_t account) {
        const auto rows = Rows();
        const auto row = std::ranges::find(rows, account, &Row::FriendId);
        return row == rows.end() ? -1.f : (*row)->Transform().Position().y;
    };
    const std::int64_t seen = Rows()[3]->FriendId();
    const float place = placeOf(seen);
    come.Id = Friends().FriendList().back().Id;
    Friends().UpdateFriend(come);
    EXPECT_EQ(placeOf(seen), place);
}

}  // namespace
}  // namespace KestrowLib
