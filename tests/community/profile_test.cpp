#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/profile/player_face.h"
#include "client/features/community/profile/profile_record.h"
#include "client/features/lobby/doors.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/text_renderer.h"
#include "sandbox/community/friends.h"
#include "tests/chat/other_player.h"
#include "tests/community/community_game.h"
#include "tests/support/drawn_game.h"
#include "tests/support/files.h"
#include "tests/support/read_toasts.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;
using engine::SceneObject;

TEST(ProfileRecord, CountsNoMoreWinsThanMatches) {
    const struct {
        std::vector<std::int32_t> games;
        float rate;
    } cases[] = {{{}, 0}, {{0, 0}, 0}, {{4, 1}, 0.25f}, {{2, 3}, 1}};
    for (const auto& [games, rate] : cases)
        EXPECT_EQ(ProfileRecord::CreateOrEmpty(GameServerObject{{"wg", games}}).WinRate(), rate);
}

class PlayersCard : public test_support::CommunityGame {
protected:
    SceneObject* Card() { return game.app->Scenes().FindObject("Card"); }
    bool IsOpen() const { return IPopups::Current().IsOpen("PopupUserProfile"); }
    bool Open(std::int64_t account) {
        IGameClient::Current().RequestUserProfile(account);
        return Settles(true);
    }
    bool Settles(bool isOpen) {
        const bool isSo = game.Until([&] { return IsOpen() == isOpen && (Card() != nullptr) == isOpen; });
        game.Run(0.5);
        return isSo;
    }
    /// What can be touched on it, by its name.
    std::vector<std::string> Offers() {
        std::vector<std::string> names;
        for (const char* group : {"Actions", "OwnActions"})
            for (const auto& child : Card()->FindChild(group)->Children())
                if (child->IsActiveInHierarchy()) names.push_back(child->Name());
        return names;
    }
    std::string Text(const char* label) {
        return game.app->Scenes().FindObject(label)->Get<engine::TextRenderer>()->Text();
    }
};

TEST_F(PlayersCard, OffersWhatTheTwoAreToOneAnother) {
    Enter();
    auto& ties = game.backend.Friends().Ties();
    const auto newAccount = [this](const char* name) { return game.backend.Players().Find(name).account; };
    const std::int64_t stranger = newAccount("a"), asked = newAccount("b"), asking = newAccount("c");
    ties.Ask(Me(), asked, 1);
    ties.Ask(asking, Me(), 1);
    const std::int64_t ada = Friends().FriendList()[0].Id, bruno = Friends().FriendList()[1].Id;
    const struct {
        std::int64_t account;
        std::vector<std::string> offers;
        const char* request;
    } cases[] = {{asking, {"FriendRequest", "Challenge", "Write", "Block"}, "AcceptFriendRequest"},
                 {ada, {"Challenge", "Write", "Block"}, ""},
                 {bruno, {"Write", "Block"}, ""},
                 {stranger, {"FriendRequest", "Challenge", "Write", "Block"}, "RequestFriend"},
                 {asked, {"FriendRequest", "Challenge", "Write", "Block"}, "CancelRequestedFriend"},
                 {Me(), {"Money", "ChangeAvatar", "ChangeNick", "Connect"}, ""}};
    for (const auto& [account, offers, request] : cases) {
        ASSERT_TRUE(Open(account));
        EXPECT_EQ(Offers(), offers) << account;
        if (*request)
            EXPECT_EQ(game.app->Scenes()
                          .FindObject("FriendRequest")
                          ->FindChild("Label")
                          ->Get<LocalizedLabel>()
                          ->GetLocalKey(),
                      std::string("PopupUserProfile.") + request);
        if (account == Me())
            EXPECT_EQ(Card()->FindChild("Info/Names/Name")->Get<engine::TextRenderer>()->Text(),
                      game.server.People().Find(Me())->nickname)
                << "guests have no other name";
        IPopups::Current().Close("PopupUserProfile");
        ASSERT_TRUE(Settles(false));
    }
}

TEST_F(PlayersCard, NamesThePlayer) {
    Enter();
    const std::int64_t stranger = game.backend.Players().Find("a").account;
    const struct {
        std::int64_t account;
        const char* realName;
        const char* name;
        const char* nickname;  ///< none: it isn't seen
    } cases[] = {{Me(), "Ana Sol", "Ana Sol", "(ana)"}, {Me(), "", "ana", ""}, {stranger, "Ana Sol", "ana", ""}};
    for (const auto& [account, realName, name, nickname] : cases) {
        const engine::Table data{{"id", account}, {"n", "ana"}, {"realName", realName}};
        ASSERT_TRUE(IPopups::Current().Open({.popup = "PopupUserProfile", .data = data}));
        ASSERT_TRUE(Settles(true));
        const SceneObject& names = *Card()->FindChild("Info/Names");
        EXPECT_EQ(names.FindChild("Name")->Get<engine::TextRenderer>()->Text(), name);
        const SceneObject& second = *names.FindChild("Nickname");
        EXPECT_EQ(second.IsActive() ? second.Get<engine::TextRenderer>()->Text() : "", nickname);
        IPopups::Current().Close("PopupUserProfile");
        ASSERT_TRUE(Settles(false));
    }
}

TEST_F(PlayersCard, KeepsWhatAGuestHas) {
    Enter();
    ASSERT_TRUE(Open(Me()));
    ASSERT_TRUE(game.Tap("Connect"));
    ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupSystem>() != nullptr; }));
    const ILocales& texts = ILocales::Current();
    const PopupSystem& advice = *Node::FindPopup<PopupSystem>();
    EXPECT_EQ(advice.GetChildLabel("LabelText")->Text(), texts.Get("GuestLogin.Advice"));
    game.Run(1);
    test_support::ReadToasts toasts;
    Button& accept = *advice.GetChildButton("ButtonFacebook");
    accept.OnTouched(accept);
    ASSERT_TRUE(game.Until([&] {
        if (!game.player->question.empty()) game.player->Answer(0);
        return !toasts.news.empty();
    }));
    EXPECT_THAT(toasts.news, testing::ElementsAre(testing::EndsWith(texts.Get("GuestLogin.Linked"))));
}

TEST_F(PlayersCard, AsksForFriendshipAndGoes) {
    Enter();
    const std::int64_t stranger = game.backend.Players().Find("a").account;
    ASSERT_TRUE(Open(stranger));
    ASSERT_TRUE(game.Tap("FriendRequest"));
    EXPECT_TRUE(Settles(false));
    EXPECT_TRUE(game.Until([] { return Friends().SentRequestList().size() == 1; }));
}

TEST_F(PlayersCard, BlocksAndUnblocksWhileItStays) {
    Enter();
    const std::int64_t ada = Friends().FriendList()[0].Id;
    ASSERT_TRUE(Open(ada));
    game.backend.Faults().Set("*/banned/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500}, 1);
    ASSERT_TRUE(game.Tap("Block"));
    game.Run(2);
    EXPECT_EQ(Offers()[0], "Challenge") << "nobody is blocked";
    ASSERT_TRUE(game.Tap("Block"));
    EXPECT_TRUE(game.Until([ada] { return Friends().IsBlocked(ada); }));
    ASSERT_TRUE(game.Tap("Block"));
    EXPECT_TRUE(game.Until([ada] { return !Friends().IsBlocked(ada); }));
    EXPECT_EQ(Offers()[0], "FriendRequest") << "whoever was blocked is no friend any more";
}

/// The server tells of others, too, while it is open.
TEST_F(PlayersCard, ShowsTheLevelOfItsPlayerOnly) {
    Enter();
    const auto tellMyLevel = [this] {
        const std::vector<std::int64_t> progress{0, 3, 33};
        game.server.Tell(*game.server.People().Find(Me()), "lobby.userVariables", {{"id", Me()}, {"p", progress}});
        game.Run(1);
    };
    ASSERT_TRUE(Open(Friends().FriendList()[0].Id));
    EXPECT_EQ(Text("Percent"), "64%");
    tellMyLevel();
    EXPECT_EQ(Text("Percent"), "64%");
    IPopups::Current().Close("PopupUserProfile");
    ASSERT_TRUE(Settles(false));
    ASSERT_TRUE(Open(Me()));
    tellMyLevel();
    EXPECT_EQ(Text("Percent"), "33%");
}

TEST_F(PlayersCard, SaysWhenItDoesntCome) {
    Enter();
    test_support::ReadToasts toasts;
    bool isLost = true;
    game.server.Network().faults.delay = [&](const auto&, const std::string& command) {
        return isLost && command == "lobby.profile" ? std::nullopt : std::optional(std::chrono::milliseconds(0));
    };
    const std::int64_t friendly = Friends().FriendList()[0].Id;
    IGameClient::Current().RequestUserProfile(friendly);
    game.Run(6);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(std::exchange(toasts.said, ""), ILocales::Current().Get("Inventory.Refused.Message"));
    isLost = false;
    EXPECT_TRUE(Open(friendly));
    game.Run(6);
    EXPECT_EQ(toasts.said, "");
}

/// The list of blocked players may come later than the card.
TEST_F(PlayersCard, KnowsWhoWasBlockedLongAgo) {
    game.backend.Faults().Set("*/friend/banned", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    Enter();
    const std::int64_t stranger = game.backend.Players().Find("a").account;
    game.backend.Friends().Ties().Block(Me(), stranger, 1);
    ASSERT_TRUE(Open(stranger));
    EXPECT_EQ(Offers(), (std::vector<std::string>{"Challenge", "Write", "Block"}));
}

TEST_F(PlayersCard, OffersNoFriendshipToFriendsOnceTheyAreKnown) {
    game.backend.Faults().Set("*/user/friend", {.kind = sandbox::CallMishap::Kind::Dropped});
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
    const auto& friends = game.backend.Friends().Ties().FriendsOf(Me());
    ASSERT_TRUE(game.Until([&] { return !friends.empty(); }));
    const std::int64_t bruno = std::next(friends.begin())->first;
    ASSERT_TRUE(Open(bruno));
    EXPECT_EQ(Offers()[0], "FriendRequest") << "nobody knows yet";
    game.backend.Faults().Clear();
    ASSERT_TRUE(game.Until([] { return Friends().IsListKnown(); }, 70));
    EXPECT_EQ(Offers(), (std::vector<std::string>{"Write", "Block"})) << "he isn't here";
}

TEST_F(PlayersCard, OpensByTheFaceOfAnOpponent) {
    Enter();
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
    const auto isOpponents = [](const PlayerFace* face) {
        const auto* const picture = face->Object().GetAllInTree<AvatarRemoteImage>().front();
        return face->IsRunning() && picture->UserId() > 0 && picture->UserId() != Me();
    };
    PlayerFace* opponent = nullptr;
    ASSERT_TRUE(game.Until([&] {
        const auto faces = game.app->Scenes().FindAll<PlayerFace>();
        const auto found = std::ranges::find_if(faces, isOpponents);
        opponent = found == faces.end() ? nullptr : *found;
        return opponent != nullptr;
    }));
    opponent->Get<Kestrow::SDK::UI::Button>()->Click();
    ASSERT_TRUE(Settles(true));
    ASSERT_TRUE(game.Tap("FriendRequest"));
    EXPECT_TRUE(game.Until([] { return Friends().FriendList().size() == 3; }))
        << "who plays here likes to have friends";
    const auto isPlaying = [] { return std::ranges::any_of(Friends().FriendList(), &FriendExtract::IsPlaying); };
    EXPECT_TRUE(isPlaying());
    game.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(false);
    EXPECT_TRUE(game.Until([&] { return !isPlaying(); })) << "after the match";
}

/// Nobody sits at that table any more, and the servers have been started anew since, for fewer friends.
TEST(OpponentsOfThePast, AreWhoTheyWere) {
    const test_support::TemporaryFolder folder;
    std::vector<sandbox::Account> opponents;
    for (const bool isLater : {false, true}) {
        test_support::StartedGame game(true, {.playersFile = folder / "players.json"});
        game.server.Options().friendsOfAll = isLater ? 2 : 12;
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        const FriendListManager& friends = FriendListManager::Get();
        if (!isLater) {
            game.SitDown("FOUR");
            const auto& own = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
            const auto sitThere = [&] {
                const auto* const match = game.server.FindMatch(own);
                if (match) opponents = match->Bots();
                return opponents.size() == 3;
            };
            ASSERT_TRUE(game.Until(sitThere, 60));
            FriendListManager::Get().SendFriendRequest(opponents[0].id);
        }
        ASSERT_TRUE(game.Until([&] { return friends.FindFriend(opponents[0].id) != nullptr; }, 20));
        EXPECT_EQ(friends.FindFriend(opponents[0].id)->Nickname, opponents[0].nickname);
        if (!isLater) continue;
        EXPECT_EQ(friends.FriendList().size(), 12u + 1u);
        for (const FriendExtract& each : friends.FriendList()) EXPECT_NE(each.Nickname, "") << each.Id;
        IGameClient::Current().RequestUserProfile(opponents[1].id);
        ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupUserProfile"); }));
        const auto* const name = game.app->Scenes().FindObject("Card/Info/Names/Name");
        EXPECT_EQ(name->Get<engine::TextRenderer>()->Text(), opponents[1].nickname) << "the list of matches names them";
    }
}

TEST(FriendsFromTheRanking, KeepTheirNames) {
    const test_support::TemporaryFolder folder;
    std::int64_t wanda = 0;
    for (const bool isLater : {false, true}) {
        test_support::StartedGame game(true, {.playersFile = folder / "players.json"});
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        if (!isLater) {
            Doors::Current().Open("ranking");
            const auto isInList = [&] {
                for (const UserRank& each : RankingManager::Current().Data().Ranking)
                    if (each.Nickname == "Wanda") wanda = each.IdUser;
                return wanda != 0;
            };
            ASSERT_TRUE(game.Until(isInList));
            FriendListManager::Get().SendFriendRequest(wanda);
        }
        const auto friendly = [&] { return FriendListManager::Get().FindFriend(wanda); };
        ASSERT_TRUE(game.Until([&] { return friendly() != nullptr; }, 20));
        EXPECT_EQ(friendly()->Nickname, "Wanda") << "though nobody has looked at the ranking since";
    }
}

TEST(PlayersCardOnAScreen, OpensByAFaceInANoticeAndInATalk) {
    test_support::DrawnGame game(360, 640, "en-GB");
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    test_support::OtherPlayer bruno(game);
    const auto isOpen = [] { return IPopups::Current().IsOpen("PopupUserProfile"); };
    IToasts::Current().AddFriend(bruno.Account(), "Bruno", 20);
    const auto notice = [&] { return game.app->Scenes().FindObject("LayoutFriend"); };
    ASSERT_TRUE(game.Until([&] { return notice() && notice()->IsActiveInHierarchy(); }));
    game.Run(1);
    game.Touch(*notice()->FindChild("SpriteRemoteUserAvatar"));
    EXPECT_TRUE(game.Until(isOpen));
    IPopups::Current().Close("PopupUserProfile");
    ASSERT_TRUE(game.Until([&] { return !isOpen(); }));

    Doors::Current().Open("chat");
    game.Run(1);
    bruno.Say("Hello");
    AvatarRemoteSprite* face = nullptr;
    const auto hasCome = [&] {
        for (AvatarRemoteSprite* each : game.app->Scenes().FindAll<AvatarRemoteSprite>())
            if (each->IsActiveInHierarchy() && !each->Get<engine::Renderer>()->IsEnabled()) face = each;
        return face != nullptr;
    };
    ASSERT_TRUE(game.Until(hasCome)) << "its picture hides what it lies on";
    game.Touch(face->Object());
    EXPECT_TRUE(game.Until(isOpen));
}

}  // namespace
}  // namespace KestrowLib
