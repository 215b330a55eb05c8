#include <gmock/gmock.h>

#include "client/features/game_client/game_client.h"
#include "client/features/rooms/popup_create_game.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/traveler.h"
#include "engine/ports/opened_links.h"
#include "engine/ports/system_port.h"
#include "sandbox/community/friends.h"
#include "tests/chat/other_player.h"
#include "tests/support/drawn_game.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;
using testing::HasSubstr;

/// The player and a friend, who know each other from another program.
class GamesSharedByALink : public testing::Test {
protected:
    struct Phone : engine::SystemPort {
        void Share(const Shared& shared) override { text = shared.text; }
        std::string text;
    };
    struct Toasts : IToasts {
        void FireInfoToast(const std::string&, const std::string& message) override { Tell(message); }
        void FireErrorToast(const std::string&, const std::string& message) override { Tell(message); }
        /// Nobody reads what comes below the cover of a travel.
        void Tell(const std::string& message) { news = Traveler::IsTraveling() ? "" : message; }
        void AddDecision(const std::string& text, float, engine::Delegate<void(bool)> onDecided) override {
            question = text;
            answer = std::move(onDecided);
        }
        std::string news, question;
        engine::Delegate<void(bool)> answer;
    };
    ~GamesSharedByALink() override { engine::SystemPort::SetCurrent(systemBefore_); }

    void Enter() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
        IToasts::SetCurrent(&toasts);
    }
    sandbox::Account& Me() { return *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId()); }
    sandbox::MatchRoom* MyMatch() { return game.server.FindMatch(Me()); }
    bool IsAtTheTable() {
        return game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30);
    }
    void FollowLinkOf(const test_support::OtherPlayer& host) {
        const std::string code = game.server.CodeFor(*game.server.People().Find(host.Account()));
        game.app->Get<engine::OpenedLinks>().Open("https://game.example/join?kwMatch=" + code);
    }
    /// The phone puts the game to sleep.
    void WriteToTheFriend() {
        game.app->Pause(true);
        game.PassTime(60);
        game.app->Pause(false);
        ASSERT_TRUE(game.ComesBack());
        game.Run(2);
    }
    static void Touch(Popup& popup, const char* name) {
        Button* const button = popup.GetChildButton(name);
        ASSERT_TRUE(button) << name;
        button->OnTouched(*button);
    }

    test_support::StartedGame game;
    Toasts toasts;
    std::shared_ptr<Phone> phone = std::make_shared<Phone>();

private:
    std::shared_ptr<engine::SystemPort> systemBefore_ = engine::SystemPort::SetCurrent(phone);
};

TEST_F(GamesSharedByALink, BringTheFriendToThePlayersTable) {
    Enter();
    Me().options = {2};  // private games
    const auto open = [this]() -> PopupCreateGame& {
        IPopups::Current().Open({.popup = "PopupCreateGame", .unique = true});
        EXPECT_TRUE(game.Until([] {
            const auto* const popup = Node::FindPopup<PopupCreateGame>();
            return popup && !popup->IsOpening();
        }));
        return *Node::FindPopup<PopupCreateGame>();
    };
    Touch(open(), "ButtonInviteFriendsNative");
    constexpr std::string_view Key = "kwMatch=";
    ASSERT_TRUE(game.Until([&] { return phone->text.find(Key) != std::string::npos; }));
    const std::string code = phone->text.substr(phone->text.find(Key) + Key.size());
    WriteToTheFriend();
    PopupCreateGame& popup = open();
    popup.GetChildCheckBox("CheckBox", popup.GetChildSceneObject("ImagePrivateGame"))->SetChecked(true, false);
    Touch(popup, "ButtonCreate");
    ASSERT_TRUE(IsAtTheTable());
    sandbox::MatchRoom* const match = MyMatch();
    ASSERT_TRUE(match);
    WriteToTheFriend();
    ASSERT_EQ(MyMatch(), match);
    test_support::OtherPlayer bruno(game, "bruno", {{"kwMatch", code}});
    bruno.Send("room.inviteresponse", {{"inviter", Me().nickname}, {"response", true}});
    ASSERT_TRUE(match->HasSeatOf(*game.server.People().Find(bruno.Account())));
    bruno.SendToRoom("game.clientReady", {{"id", bruno.Account()}});
    EXPECT_TRUE(game.Until([&] { return match->TheMatch().Current().state != sandbox::rules::State::NewGame; }));
}

/// Also when it was the link that started the game.
TEST_F(GamesSharedByALink, AskThePlayerFirst) {
    game.server.Options().botDelay = std::chrono::hours(1);
    test_support::OtherPlayer bruno(game);
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(9'000)}});
    IToasts::SetCurrent(&toasts);
    FollowLinkOf(bruno);
    Enter();
    ASSERT_TRUE(game.Until([&] { return !toasts.question.empty(); }));
    EXPECT_THAT(toasts.question, HasSubstr("9,000"));
    EXPECT_FALSE(MyMatch());
    toasts.answer(false);

    const auto accept = [&] {
        toasts.question.clear();
        FollowLinkOf(bruno);
        ASSERT_TRUE(game.Until([&] { return !toasts.question.empty(); }, 30));
        toasts.answer(true);
    };
    const std::int64_t coins = std::exchange(Me().coins, 8'999);
    accept();
    game.Run(3);
    EXPECT_FALSE(MyMatch());
    EXPECT_THAT(toasts.news, testing::Not(HasSubstr("can’t be joined"))) << "it can, for more coins";
    Me().coins = coins;
    game.Run(1);
    accept();
    ASSERT_TRUE(IsAtTheTable());
    EXPECT_TRUE(MyMatch()->FindPlayer(bruno.Account()));
}

/// Presents and pages that the lobby begins with would cover the question. They come when its time is up.
TEST_F(GamesSharedByALink, AskBeforeAnythingComesUnasked) {
    test_support::OtherPlayer bruno(game);
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    FollowLinkOf(bruno);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    IPopups::Current().Open({.popup = "PopupMatchListing", .moment = ScreenMoment::InLobby});
    const auto isCovered = [] { return IPopups::Current().IsOpen("PopupMatchListing"); };
    ASSERT_TRUE(game.Until([] { return IToasts::Current().IsAsking(); }));
    EXPECT_FALSE(game.Until(isCovered, 15));
    EXPECT_TRUE(game.Until(isCovered, 10));
}

TEST_F(GamesSharedByALink, AskInTheOlderLobbyToo) {
    test_support::OtherPlayer bruno(game);
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    FollowLinkOf(bruno);
    game.ChooseOlderLobby();
    game.Start();
    IToasts::SetCurrent(&toasts);
    ASSERT_TRUE(game.Until([this] { return !toasts.question.empty(); }, 30));
    EXPECT_TRUE(game.IsIn("OlderLobbyScene"));
    toasts.answer(true);
    EXPECT_TRUE(IsAtTheTable());
}

/// Who is on the way to a table says no at once, and isn't asked when the match is over.
TEST_F(GamesSharedByALink, DontAskWhoeverGoesToATable) {
    Enter();
    test_support::OtherPlayer bruno(game);
    test_support::StartedGame::SitDown();
    ASSERT_TRUE(game.Until([] { return Traveler::IsTraveling(); }));
    bruno.Send("room.invite", {{"invitees", std::vector{Me().nickname}}});
    ASSERT_TRUE(IsAtTheTable());
    sandbox::MatchRoom& match = *MyMatch();
    ASSERT_TRUE(game.Until([&] { return match.TheMatch().Current().state != sandbox::rules::State::NewGame; }));
    match.LetBotLeave();
    ASSERT_TRUE(game.Press("Lobby", 60));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }));
    game.Run(3);
    EXPECT_EQ(toasts.question, "");
}

/// Nobody knows whether they still want to play.
TEST_F(GamesSharedByALink, AskOnceMoreAfterAMinuteInAnotherProgram) {
    test_support::OtherPlayer bruno(game);
    Enter();
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    FollowLinkOf(bruno);
    for (const bool wasAway : {false, true}) {
        SCOPED_TRACE(wasAway);
        if (wasAway) WriteToTheFriend();
        ASSERT_TRUE(game.Until([&] { return !toasts.question.empty(); }, 30));
        EXPECT_FALSE(MyMatch());
        toasts.question.clear();
        toasts.answer(true);
        ASSERT_TRUE(IsAtTheTable());
        EXPECT_TRUE(MyMatch()->FindPlayer(bruno.Account()));
    }
}

/// Two friends may each have made a private table for the other, where nobody else comes. Their stakes come along.
TEST_F(GamesSharedByALink, AskWhoeverWaitsAtAPrivateTable) {
    test_support::OtherPlayer bruno(game);
    Enter();
    Me().coins = 500;
    game.Run(1);
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    for (const bool isByLink : {false, true}) {
        SCOPED_TRACE(isByLink);
        GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = 500, .isPrivate = true});
        ASSERT_TRUE(game.Until([this] { return MyMatch() && MyMatch()->Bet() == 500; }, 30));
        ASSERT_TRUE(IsAtTheTable());
        toasts.question.clear();
        if (isByLink)
            FollowLinkOf(bruno);
        else
            bruno.Send("room.invite", {{"invitees", std::vector{Me().nickname}}});
        ASSERT_TRUE(game.Until([&] { return !toasts.question.empty(); }, 30));
        toasts.answer(true);
        ASSERT_TRUE(game.Until([&] { return MyMatch() && MyMatch()->FindPlayer(bruno.Account()); }, 30));
        ASSERT_TRUE(IsAtTheTable());
        toasts.question.clear();
        bruno.Send("room.invite", {{"invitees", std::vector{Me().nickname}}});
        EXPECT_FALSE(game.Until([&] { return !toasts.question.empty(); }, 1)) << "they sit together";
    }
}

/// Each waits at a private table, and goes to the other's. The match may begin before the second answer is refused.
TEST_F(GamesSharedByALink, BringTwoTogetherWhoBothAgree) {
    test_support::OtherPlayer bruno(game);
    Enter();
    for (const bool hasBegun : {false, true}) {
        SCOPED_TRACE(hasBegun);
        GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = 500, .isPrivate = true});
        ASSERT_TRUE(game.Until([this] { return MyMatch() && !MyMatch()->IsRunning(); }, 30));
        ASSERT_TRUE(IsAtTheTable());
        toasts.question.clear();
        const GameServerObject me{{"invitees", std::vector{Me().nickname}}};
        bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
        bruno.Send("room.invite", me);
        GameClient::Get()->Rooms().RequestInviteToTable({"bruno"});
        ASSERT_TRUE(game.Until([&] { return !toasts.question.empty(); }));
        game.Run(1);
        toasts.answer(true);
        bruno.Send("room.inviteresponse", {{"inviter", Me().nickname}, {"response", true}});
        if (hasBegun) bruno.SendToRoom("game.clientReady", {{"id", bruno.Account()}});
        game.Run(5);
        EXPECT_TRUE(MyMatch()->FindPlayer(bruno.Account()));
        EXPECT_EQ(MyMatch()->IsRunning(), hasBegun);
        EXPECT_TRUE(IsAtTheTable());
        EXPECT_EQ(toasts.news, "");
    }
}

/// The friend is in the lobby by then, as the player is. They don't sit at one table there.
TEST_F(GamesSharedByALink, LeadNowhereWhenBothHaveGoneBackToTheLobby) {
    test_support::OtherPlayer bruno(game);
    Enter();
    GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = 500, .isPrivate = true});
    ASSERT_TRUE(game.Until([this] { return MyMatch() != nullptr; }, 30));
    ASSERT_TRUE(IsAtTheTable());
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    bruno.Send("room.invite", {{"invitees", std::vector{Me().nickname}}});
    ASSERT_TRUE(game.Until([&] { return !toasts.question.empty(); }));
    bruno.Send("room.lobby", {});
    GameClient::Get()->RequestExitRoom(true);
    const auto trip = GameClient::Get()->Rooms().RequestInviteResponse("bruno", true);
    ASSERT_TRUE(game.Until([&] { return trip.IsDone(); }));
    EXPECT_EQ(trip.Result().end, RoomTrip::End::Refused);
}

TEST_F(GamesSharedByALink, SayWhenNobodyWaitsThere) {
    IToasts::SetCurrent(&toasts);
    game.app->Get<engine::OpenedLinks>().Open("https://game.example/join?kwMatch=1234");
    Enter();
    EXPECT_TRUE(game.Until([this] { return !toasts.news.empty(); })) << "it has started the game";
    toasts.news.clear();
    test_support::OtherPlayer bruno(game);
    const sandbox::Account& friendly = *game.server.People().Find(bruno.Account());
    const auto isTold = [&](const std::string& code, const std::string& text) {
        game.app->Get<engine::OpenedLinks>().Open("https://game.example/join?kwMatch=" + code);
        return game.Until([&] { return toasts.news == text; }, 30);
    };
    EXPECT_TRUE(isTold("12345", "This game can’t be joined any more.")) << toasts.news;
    EXPECT_TRUE(isTold(game.server.CodeFor(friendly),
                       "bruno is still setting up the game. You’ll be invited as soon "
                       "as it’s ready."))
        << toasts.news;
    bruno.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(100)}});
    EXPECT_TRUE(game.Until([&] { return !toasts.question.empty(); }));
    toasts.answer(false);
    toasts.question.clear();
    game.backend.Friends().Ties().Block(bruno.Account(), Me().id, 0);
    EXPECT_TRUE(isTold(game.server.CodeFor(friendly), "This game can’t be joined any more.")) << toasts.news;
    EXPECT_EQ(toasts.question, "") << "bruno has blocked the player";
}

/// With a finger, at newer and older tables. The stake comes along from one private table to the other.
TEST(PrivateTables, CostWhoeverWaitsAtAnotherTheDifference) {
    struct Case {
        std::int64_t stake, coins;
        bool isEnough;
    };
    for (const bool isOlder : {false, true}) {
        test_support::DrawnGame game{360, 640, "en-GB"};
        if (isOlder) game.ChooseOlderTable();
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
        test_support::OtherPlayer bruno(game);
        sandbox::Account& me = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
        for (const auto& [stake, coins, isEnough] :
             {Case{400, 0, true}, Case{500, 0, true}, Case{501, 1, true}, Case{501, 0, false}}) {
            SCOPED_TRACE(testing::Message() << "older: " << isOlder << ", " << stake << " with " << coins);
            me.coins = 5'000;
            game.Run(1);
            GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = 500, .isPrivate = true});
            const auto match = [&] { return game.server.FindMatch(me); };
            ASSERT_TRUE(game.Until([&] { return match() && match()->Host() == &me && !Traveler::IsTraveling(); }, 30));
            me.coins = coins;
            game.Run(1);
            const GameServerObject table{{"numUsers", 2}, {"coinsl", stake}, {"private", true}};
            bruno.Send("room.new", table);
            bruno.Send("room.invite", {{"invitees", std::vector{me.nickname}}});
            const auto question = [&] { return game.app->Scenes().FindObject("LayoutDecision/ButtonAccept"); };
            ASSERT_TRUE(game.Until([&] { return question() != nullptr; }));
            game.Run(1);
            game.Touch(*question());
            game.Run(5);
            EXPECT_EQ(match()->FindPlayer(bruno.Account()).has_value(), isEnough);
            EXPECT_EQ(me.coins + me.stake, 500 + coins);
        }
    }
}

}  // namespace
}  // namespace KestrowLib
