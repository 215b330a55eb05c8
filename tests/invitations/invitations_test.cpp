#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/accounts/social_ports.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/invitations/popup_invite_friends.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/online/rating/in_app_rating_provider.h"
#include "client/features/rewards/daily/popup_daily_gift.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/shell/travel/traveler.h"
#include "engine/ports/system_port.h"
#include "engine/render/text_renderer.h"
#include "sandbox/community/friends.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::Task;
using IOC::ActiveContainer;
using testing::ElementsAre;

/// Has so many people, and refuses some invitations.
struct Network : IFacebookService {
    Task<SocialResult> AppRequest(std::string, std::vector<std::string> to) override {
        sizes.push_back(to.size());
        last = to.back();
        const bool isRefused = int(sizes.size()) == refused;
        std::string ids;
        for (const std::string& id : to) ids += (ids.empty() ? "" : ",") + id;
        return Task<SocialResult>::Done(isRefused ? SocialResult{"no", {}}
                                                  : SocialResult{{}, "{\"to\":\"" + ids + "\"}"});
    }
    Task<SocialResult> ShareLink(std::string, std::string, std::string, std::string) override { return Nothing(); }
    Task<SocialResult> FeedShare(std::string, std::string, std::string, std::string, std::string, std::string,
                                 std::string) override {
        return Nothing();
    }
    Task<SocialResult> API(std::string, HttpMethod, engine::Table) override {
        if (!answer.empty()) return Task<SocialResult>::Done(SocialResult{{}, answer});
        std::string list;
        for (int i = 0; i < people; ++i)
            list += std::string(i ? "," : "") + R"({"id":")" + std::to_string(i) + R"(","name":"somebody"})";
        return Task<SocialResult>::Done(SocialResult{{}, "{\"data\":[" + list + "]}"});
    }

    static Task<SocialResult> Nothing() { return Task<SocialResult>::Done(SocialResult()); }

    int people = 0, refused = 0;
    std::vector<std::size_t> sizes;
    std::string last;
    std::string answer;  ///< in place of the people
};

struct InvitationsTest : testing::Test {
    InvitationsTest() {
        const auto usual = test_support::StandIns::inject;
        test_support::StandIns::inject = [this, usual] {
            usual();
            ActiveContainer::Inject<IFacebookService>(network);
        };
        game.ChangeProjectSettings("com.kestrow.rudivirod", "org.example.game", "ProjectSettingsRuntimeAsset.json");
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        GameClient::Get()->OnFriendsInvited.AddListener({game, [this](int count) { invited = count; }});
    }
    test_support::StartedGame game;
    std::shared_ptr<Network> network = std::make_shared<Network>();
    int invited = 0;
};

struct Desk : engine::SystemPort {
    bool OpenUrl(const std::string& url) override {
        opened = url;
        return true;
    }
    void Share(const Shared& content) override { shared = content.text; }
    std::string opened, shared;
};

/// Also those who know nobody in the social network have a way to call friends. Several may read the link, some of them
/// only after the servers have been started anew.
TEST_F(InvitationsTest, GoOutAsALinkThatMakesFriends) {
    const auto desk = std::make_shared<Desk>();
    const auto former = engine::SystemPort::SetCurrent(desk);
    game.backend.Faults().Set("*/friend/link/*", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    ASSERT_TRUE(Doors::Current().Open("invite"));
    const auto isOpen = [] { return IPopups::Current().IsOpen("PopupSmartInvites"); };
    ASSERT_TRUE(game.Until(isOpen));
    game.Run(1);
    ASSERT_TRUE(game.Tap("invite_link"));
    game.Run(1);
    EXPECT_EQ(desk->shared, "");
    ASSERT_TRUE(isOpen()) << "for another try";
    ASSERT_TRUE(game.Tap("invite_link"));
    ASSERT_TRUE(game.Until([&] { return !isOpen(); }));
    engine::SystemPort::SetCurrent(former);
    const std::string uid = desk->shared.substr(desk->shared.rfind('=') + 1);
    const std::int64_t me = IGameClient::Current().GetPlayerKestrowId();
    const auto accountOf = [this](const char* who) { return game.backend.Players().Find(who).account; };
    const std::int64_t other = accountOf("somebody else");
    EXPECT_EQ(game.backend.Friends().Ties().UseLink(uid, other), me);
    EXPECT_EQ(game.backend.Friends().Ties().UseLink(uid, other), me) << "who opens it again hears of nothing wrong";
    game.backend.Friends().Ties().Part(me, other);
    game.backend.Friends().Ties().Save();
    sandbox::Friendships later(game.backend.Players());
    EXPECT_EQ(later.UseLink(uid, accountOf("a third")), me);
    EXPECT_EQ(later.UseLink(uid, other), 0) << "nobody comes back whom the player has removed";
    later.Ask(other, me, 0);
    later.AnswerRequest(other, me, true);
    later.Part(other, me);
    EXPECT_EQ(later.UseLink(uid, other), me) << "but whoever has left by themselves";
    later.Part(me, other);
    later.Ask(me, other, 0);
    EXPECT_EQ(later.UseLink(uid, other), me) << "and whom the player has asked to";
    later.Part(me, other);
    later.Ask(me, other, 0);
    later.AnswerRequest(me, other, false);
    EXPECT_EQ(later.UseLink(uid, other), 0) << "unless that was taken back";
}

/// In groups, one after the other, also to players who don't wait for them. One that is refused stops nothing, and
/// doesn't count.
TEST_F(InvitationsTest, GoOutInGroups) {
    network->people = 120;
    network->refused = 2;
    for (const bool isClosed : {false, true}) {
        network->sizes.clear();
        invited = 0;
        IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true});
        if (!isClosed) {
            ASSERT_TRUE(game.Until([this] { return !game.player->question.empty(); }));
            game.player->Answer(0);  // the network may tell who they are
        }
        ASSERT_TRUE(game.Press("InviteChosen"));
        if (isClosed) IPopups::Current().Close("PopupInviteFriends");
        const auto isOpen = [] { return IPopups::Current().IsOpen("PopupInviteFriends"); };
        ASSERT_TRUE(game.Until([&] { return !isClosed || !isOpen(); }));
        EXPECT_TRUE(game.Until(
            [&] {
                if (Node::FindPopup<PopupError>()) Node::ClosePopup<PopupError>();  // what became of each group is read
                return invited > 0 && !isOpen();
            },
            30));
        EXPECT_THAT(network->sizes, ElementsAre(50, 50, 20));
        EXPECT_EQ(network->last, "119");
        EXPECT_EQ(invited, 70);
    }
}

/// Whoever plays next on this device knows nothing of them.
TEST_F(InvitationsTest, EndWithTheirPlayer) {
    network->people = 120;
    IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true});
    ASSERT_TRUE(game.Until([this] { return !game.player->question.empty(); }));
    game.player->Answer(0);
    ASSERT_TRUE(game.Press("InviteChosen"));
    ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupError>(); }));
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene") && !Traveler::IsTraveling(); }));
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToLobby());
    game.Run(1);
    EXPECT_THAT(network->sizes, ElementsAre(50));
    EXPECT_EQ(invited, 0);
}

/// Then the player may choose another way.
TEST_F(InvitationsTest, AreOverWithoutAnybodyChosen) {
    network->people = 3;
    const auto isOpen = [](const char* popup) { return [popup] { return IPopups::Current().IsOpen(popup); }; };
    ASSERT_TRUE(Doors::Current().Open("invite"));
    ASSERT_TRUE(game.Until(isOpen("PopupSmartInvites")));
    game.Run(1);
    for (const bool isAnybodyChosen : {false, true}) {
        IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true});
        if (!isAnybodyChosen) {
            ASSERT_TRUE(game.Until([this] { return !game.player->question.empty(); }));
            game.player->Answer(0);
            ASSERT_TRUE(game.Press("All"));
        }
        ASSERT_TRUE(game.Press("InviteChosen"));
        ASSERT_TRUE(game.Until([&] {
            if (Node::FindPopup<PopupError>()) Node::ClosePopup<PopupError>();
            return !isOpen("PopupInviteFriends")();
        }));
        game.Run(1);
        EXPECT_EQ(isOpen("PopupSmartInvites")(), !isAnybodyChosen);
        EXPECT_EQ(invited, isAnybodyChosen ? 3 : 0);
    }
}

TEST_F(InvitationsTest, TellHowManyFriendsPlay) {
    const auto playing = [this] {
        const auto* const label = game.app->Scenes().FindObject("Playing");
        return label ? label->Get<engine::TextRenderer>()->Text() : "";
    };
    IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true});
    ASSERT_TRUE(game.Until([this] { return !game.player->question.empty(); }));
    FriendListManager::Get().AddFriends({{.Id = 100}, {.Id = 101}});  // the list may come later than the window
    game.player->Answer(0);
    EXPECT_TRUE(game.Until([&] { return playing() == "Friends in the game: 2"; })) << playing();
}

TEST_F(InvitationsTest, SayWhenNobodyCanBeFound) {
    const auto said = [this] {
        const auto* const label = game.app->Scenes().FindObject("Notice");
        return label && label->IsActive() ? label->Get<LocalizedLabel>()->GetLocalKey() : "";
    };
    const std::pair<const char*, const char*> cases[] = {{R"({"data":{"id":"1"}})", "LoadingFriendsError"},
                                                         {"nonsense", "LoadingFriendsError"},
                                                         {R"({"data":[]})", "NoInvitableFriends"}};
    for (const auto& [answer, key] : cases) {
        network->answer = answer;
        IPopups::Current().Open({.popup = "PopupInviteFriends", .unique = true});
        EXPECT_TRUE(game.Until([&] {
            if (!game.player->question.empty()) game.player->Answer(0);
            return said() == std::string("PopupInviteFriends.") + key;
        })) << answer;
        IPopups::Current().Close("PopupInviteFriends");
        ASSERT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("PopupInviteFriends"); }));
    }
}

/// Where the server asks for invitations. The gift comes also to those who have closed its popup meanwhile.
TEST_F(InvitationsTest, BringTheGiftOfTheDay) {
    network->people = 60;
    game.Run(2);  // it asks for what there is by itself
    auto& account = *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    const engine::GameServerObject gift{
        {"id", std::int32_t(2)}, {"t", std::int32_t(2)}, {"de", "lobby.coins"}, {"int", std::int32_t(120)}};
    game.server.Tell(
        account, "lobby.haveRewardAction",
        {{"d", "social.dailyGift"}, {"benefits", engine::GameServerArray::Of(gift)}, {"required", std::int32_t(3)}});
    const auto isAsked = [] { return DailyGiftOffer::Current().Required == DailyGiftOffer::RewardType::InviteFriends; };
    ASSERT_TRUE(game.Until(isAsked));
    const std::int64_t coins = account.coins;
    ASSERT_TRUE(Doors::Current().Open("dailyGift"));
    game.Run(1);
    ASSERT_TRUE(game.Tap("Choice1"));
    ASSERT_TRUE(game.Until([this] { return !game.player->question.empty(); }));
    game.player->Answer(0);  // the network may tell who they are
    ASSERT_TRUE(game.Until([] { return Node::FindPopup<PopupError>(); }));
    EXPECT_THAT(network->sizes, ElementsAre(50)) << "the player reads what became of them";
    Node::ClosePopup<PopupDailyGift>();
    ASSERT_TRUE(game.Until(
        [&] {
            if (Node::FindPopup<PopupError>()) Node::ClosePopup<PopupError>();
            return account.coins != coins;
        },
        10));
    EXPECT_THAT(network->sizes, ElementsAre(50, 10));
    EXPECT_EQ(account.coins, coins + 120);
}

/// People from the lobby stand in for friends where there are too few.
TEST_F(InvitationsTest, WelcomeNewPlayersWithFivePeople) {
    game.server.Add("lobby.listUsers", [](sandbox::Account&, const auto&) {
        engine::GameServerArray users;
        for (int i = 0; i < 7; ++i)
            users.Add(
                engine::GameServerArray::Of(0, "user " + std::to_string(i), 0, 0, 0, 0, 70 + i, 0, std::uint8_t(i)));
        return std::optional(engine::GameServerObject{{"ud", users}});
    });
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().IsListKnown(); }));
    const auto text = [this](const char* label) {
        const auto* const row = game.app->Scenes().FindObject("Friend1");
        return row && row->IsActiveInHierarchy() ? row->FindChild(label)->Get<engine::TextRenderer>()->Text() : "none";
    };
    for (const int friends : {4, 5}) {
        std::vector<FriendExtract> list;
        for (int i = 0; i < friends; ++i) list.push_back({.Id = 100 + i, .Nickname = "friend"});
        FriendListManager::Get().AddFriends(list);
        IPopups::Current().Open({.popup = "PopupWelcome"});
        EXPECT_TRUE(game.Until([&] { return text("Name") == (friends < 5 ? "user 0" : "friend"); }));
        EXPECT_EQ(text("Star/Level"), friends < 5 ? "0" : "");
        EXPECT_EQ(GameClient::Get()->Player().Friends.size(), std::size_t(friends)) << "strangers don't become friends";
        IPopups::Current().Close("PopupWelcome");
        ASSERT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("PopupWelcome"); }));
    }
}

struct Reviews : Services::Rating::IReviewManager {
    Task<std::string> RequestReviewFlow() override {
        ++requests;
        return ticket.Task();
    }
    Task<> LaunchReviewFlow(std::string) override {
        ++launches;
        return Task<>::Done();
    }
    int requests = 0, launches = 0;
    engine::CompletionSource<std::string> ticket;
};

/// Where the store has no dialog for it, its page of this very game opens.
TEST_F(InvitationsTest, AskForOneRatingAtATime) {
    const auto reviews = std::make_shared<Reviews>();
    ActiveContainer::Inject<Services::Rating::IReviewManager>(reviews);
    auto& provider = test_support::StartedGame::Get<Services::Rating::IInAppRatingProvider>();
    provider.OpenInAppRatingPopup();
    provider.OpenInAppRatingPopup();
    EXPECT_EQ(reviews->requests, 1);
    reviews->ticket.Complete(std::string("ticket"));
    EXPECT_TRUE(game.Until([&] { return reviews->launches == 1; }));
    reviews->ticket = {};
    provider.OpenInAppRatingPopup();
    EXPECT_EQ(reviews->requests, 2);
    const auto desk = std::make_shared<Desk>();
    const auto former = engine::SystemPort::SetCurrent(desk);
    reviews->ticket.Fail(std::make_exception_ptr(engine::EngineException("no reviews here")));
    EXPECT_TRUE(game.Until([&] { return desk->opened.starts_with("market://details?id=org.example.game"); }));
    engine::SystemPort::SetCurrent(former);
}

}  // namespace
}  // namespace KestrowLib
