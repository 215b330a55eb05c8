#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/features/game_client/game_client.h"
#include "client/features/minigames/records/api.h"
#include "client/features/older_lobby/new_lobby_widget.h"
#include "client/features/rooms/match_listing.h"
#include "client/features/rooms/popup_create_game.h"
#include "client/features/rooms/popup_increase_bet.h"
#include "client/features/rooms/popup_invite_to_table.h"
#include "client/features/rooms/popup_play_now.h"
#include "client/features/rooms/popup_waiting_users.h"
#include "client/features/rooms/stake_ladder.h"
#include "client/features/rooms/waiting_seats.h"
#include "client/screens/legacy_ui/scenes/base_game_scene.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/servers/settings/server/game_modes_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "engine/net/multiplayer_client.h"
#include "engine/ports/system_port.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_reader.h"
#include "tests/support/drawn_game.h"
#include "tests/support/older_table.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(StakeLadder, ClimbsFasterFurtherUp) {
    using StakeLadder::Build;
    struct Case {
        std::int64_t least, coins;
        std::size_t count;
        std::int64_t last;
    };
    for (const Case& c : {Case{6000, 0, 2, 12'000}, Case{6000, 11'999, 2, 12'000}, Case{6000, 600'000, 60, 600'000},
                          Case{6000, 1'000'000, 93, 996'000}, Case{6000, 26'760'001, 100, 26'760'001},
                          Case{6000, 100'000'007, 100, 100'000'007}, Case{6000, 900'000'000, 100, 500'000'000}}) {
        const auto stakes = Build(c.least, c.coins);
        EXPECT_EQ(stakes.size(), c.count) << c.coins;
        EXPECT_EQ(stakes.back(), c.last);
        EXPECT_EQ(stakes.front(), c.least);
    }
    const auto choice = [](std::int64_t coins) {
        const auto stakes = Build(6000, coins);
        return stakes[StakeLadder::FirstChoice(stakes, 6000, coins, 30)];
    };
    EXPECT_EQ(choice(1'000'000), 300'000);
    EXPECT_EQ(choice(100'000'000), 100'000'000) << "nothing lies between the last step and everything";
    EXPECT_EQ(choice(2'000'000'000), 500'000'000) << "not the least one";
    EXPECT_EQ(choice(1000), 6000);
}

class Rooms : public testing::Test, public virtual engine::Tracked {
protected:
    Rooms() {
        game.server.Options().openGames = 2;
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        Run(3);
    }
    void Run(double seconds) { game.Run(seconds); }
    template <class T>
    T& Open(const std::string& name, const engine::Table& data = {}) {
        IPopups::Current().Open({.popup = name, .data = data, .unique = true});
        EXPECT_TRUE(game.Until([] { return Node::FindPopup<T>() && !Node::FindPopup<T>()->IsOpening(); }));
        return *Node::FindPopup<T>();
    }
    static void Touch(Button* button) {
        ASSERT_TRUE(button);
        button->OnTouched(*button);
    }
    static void Tick(CheckBox* box) {
        ASSERT_TRUE(box);
        box->ToggleChecked();
        box->OnTouched(*box);
    }
    bool ComesToTheTable() {
        return game.Until([this] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30);
    }
    static CheckBox* OptionBox(const Popup& popup, const char* panel) {
        return popup.GetChildCheckBox("CheckBox", popup.GetChildSceneObject(panel));
    }
    std::vector<WidgetMatchListingRow*> Rows() { return game.app->Scenes().FindAll<WidgetMatchListingRow>(); }
    sandbox::Account& Me() { return *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId()); }

    test_support::StartedGame game;
};

TEST_F(Rooms, ListsWhatEverybodyMayJoin) {
    std::vector<engine::GameServerRoomPtr> rooms;
    const auto add = [&](std::int64_t bet, const GameServerObject& more = {}, bool hasPassword = false) {
        auto room = std::make_shared<engine::GameServerRoom>();
        GameServerObject info{{"bel", bet}};
        for (const auto& [name, value] : more) info.Put(name, value);
        room->name = "$" + std::to_string(bet);
        room->hasPassword = hasPassword;
        room->variables.Put("r", info);
        rooms.push_back(room);
    };
    add(100);
    add(5000, {{"private", true}});
    add(5000, {}, true);
    rooms.push_back(std::make_shared<engine::GameServerRoom>());
    EXPECT_THAT(ListMatches(rooms), IsEmpty()) << "the server lists only what is above 100";
    for (std::int64_t i = 1; i <= 25; ++i) add(100 + i);
    const auto matches = ListMatches(rooms);
    ASSERT_EQ(matches.size(), 20u);
    EXPECT_EQ(matches.front()->R.BetCoins, 125);
    EXPECT_EQ(matches.front()->RoomName(), "125");
    EXPECT_TRUE(matches[0]->IsPairListing && !matches[1]->IsPairListing);
}

TEST_F(Rooms, LeadFromTheListToTheTable) {
    Open<PopupMatchListing>("PopupMatchListing");
    ASSERT_TRUE(game.Until([this] { return Rows().size() == 2; }));
    game.server.Options().openGames = 3;
    EXPECT_TRUE(game.Until([this] { return Rows().size() == 3; }, 8)) << "the list follows the server";

    // After a new login.
    GameClient::Get()->RequestUnsubscribeGroup("game");
    game.server.Options().openGames = 4;
    EXPECT_TRUE(game.Until([this] { return Rows().size() == 4; }, 12));
    Touch(Rows().back()->GetChildButton("ButtonJoin"));
    EXPECT_TRUE(ComesToTheTable());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST(OpenRooms, ComeByThemselvesToWhoeverSawNone) {
    test_support::StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    IPopups::Current().Open({.popup = "PopupMatchListing", .unique = true});
    const auto rows = [&] { return game.app->Scenes().FindAll<WidgetMatchListingRow>().size(); };
    ASSERT_TRUE(game.Until([&] { return game.app->Scenes().FindObject("LayoutNoGames"); }));
    game.server.Options().openGames = 2;
    EXPECT_TRUE(game.Until([&] { return rows() == 2; }, 8));
}

TEST(OpenRooms, AreListedAgainForWhoeverSaysThatTheyAreStillThere) {
    test_support::DrawnGame game(360, 640, "en-GB");
    game.server.Options().openGames = 2;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    IPopups::Current().Open({.popup = "PopupMatchListing", .unique = true});
    ASSERT_TRUE(game.Until([&] { return game.app->Scenes().FindObject("ButtonRefresh"); }, 40));
    game.Touch(*game.app->Scenes().FindObject("ButtonRefresh"));
    EXPECT_FALSE(game.app->Scenes().FindObject("ButtonRefresh"));
    game.server.Options().openGames = 3;
    const auto rows = [&] { return game.app->Scenes().FindAll<WidgetMatchListingRow>().size(); };
    EXPECT_TRUE(game.Until([&] { return rows() == 3; }, 8));
}

/// Who is short learns it before the way there, and where coins can be had.
TEST_F(Rooms, AreJoinedOnlyByThoseWhoHaveTheStake) {
    Me().coins = 10;
    Run(1);
    Open<PopupMatchListing>("PopupMatchListing");
    ASSERT_TRUE(game.Until([this] { return Rows().size() == 2; }));
    Touch(Rows().front()->GetChildButton("ButtonJoin"));
    Run(2);
    EXPECT_FALSE(Node::FindPopup<PopupMatchListing>());
    EXPECT_FALSE(GameClient::Get()->Rooms().IsUnderWay());
    EXPECT_TRUE(game.app->Scenes().FindObject("ShopTab"));
}

TEST_F(Rooms, AreMadeWithWhatIsBoughtForThem) {
    Me().coins = 50'000;
    Run(1);
    ASSERT_TRUE(game.Tap("Ludo"));
    auto& popup = Open<PopupCreateGame>("PopupCreateGame", {{"fast", true}});
    Run(2);
    const auto box = [&](const char* panel) { return OptionBox(popup, panel); };
    const auto total = [&] { return popup.GetChildLabel("LabelTotal")->Text(); };
    Tick(box("ImagePairsGame"));
    EXPECT_TRUE(popup.GetChildCheckBox("CheckBoxPlayers4")->IsChecked()) << "pairs are four";
    Touch(popup.GetChildCheckBox("CheckBoxPlayers2"));
    EXPECT_FALSE(box("ImagePairsGame")->IsChecked());
    Tick(box("ImagePrivateGame"));
    Tick(box("ImageFastGame"));

    const std::int64_t stake = 2'600;  // a modest part of what the player has
    EXPECT_EQ(total(), "You pay 4,400 coins");
    Touch(popup.GetChildButton("ButtonCreate"));
    ASSERT_TRUE(ComesToTheTable());
    const auto* const match = game.server.FindMatch(Me());
    ASSERT_TRUE(match);
    const auto room = match->Room()->variables.GetObject("r");
    EXPECT_TRUE(room.GetBool("private"));
    EXPECT_EQ(room.GetString("mode"), "tandrelLudo");
    EXPECT_EQ(room.GetLong("bel"), stake);
    EXPECT_THAT(Me().options, ElementsAre(2, 4)) << "only the options that were chosen";
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(Rooms, HaveNoSmallerStakeThanTheirRoundsAskFor) {
    Me().coins = 20'700;
    Run(1);
    Settings::DefaultGameServerSettings::Instance()->Options.RoundsGameMinimumBet = 20'600;  // beyond the last step
    auto& popup = Open<PopupCreateGame>("PopupCreateGame", {{"rounds", true}});
    Run(2);
    const auto stake = [&] { return popup.GetChildLabel("LabelBetPrice")->Text(); };
    EXPECT_EQ(stake(), "1,100");
    Tick(OptionBox(popup, "ImageRoundsGame"));
    EXPECT_EQ(stake(), "20,600");
    popup.GetChildWidget<StakeSlider>("Slider")->SetProgress(0);
    EXPECT_EQ(stake(), "20,600");
}

TEST_F(Rooms, AreNotMadeWhenAnOptionCantBeBought) {
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Run(2);
    Me().coins = 10;
    Tick(OptionBox(popup, "ImagePrivateGame"));
    const std::size_t matches = game.server.Matches();
    Touch(popup.GetChildButton("ButtonCreate"));
    Run(7);
    EXPECT_EQ(game.server.Matches(), matches);
    EXPECT_TRUE(game.IsIn("LobbyScene") && Node::FindPopup<PopupCreateGame>());
}

/// The store says it once the player has chosen.
TEST_F(Rooms, AreNotMadePublicWhenNobodySellsPrivateOnes) {
    bool isAnswering = false;
    const auto answer = [&](auto&, const GameServerObject& question) {
        const GameServerObject nothing{{"et", question.GetString("et")}, {"items", engine::GameServerArray()}};
        return isAnswering ? std::optional(nothing) : std::nullopt;
    };
    game.server.Add("store.itemsByEquipmentType", answer);
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Tick(OptionBox(popup, "ImagePrivateGame"));
    Touch(popup.GetChildButton("ButtonCreate"));
    Run(1);
    isAnswering = true;
    Run(20);
    EXPECT_TRUE(game.IsIn("LobbyScene") && Node::FindPopup<PopupCreateGame>());
}

/// Nobody begins a private game before all seats are taken.
TEST_F(Rooms, HaveSeatsForThreeFriends) {
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Run(2);
    CheckBox* const three = popup.GetChildCheckBox("CheckBoxPlayers3");
    ASSERT_TRUE(three && three->Object().IsActiveInHierarchy());
    Tick(three);
    Tick(popup.GetChildCheckBox("CheckBoxPlayers2"));
    EXPECT_FALSE(OptionBox(popup, "ImagePrivateGame")->IsChecked()) << "two needn't pay for it";
    Tick(three);
    Touch(popup.GetChildButton("ButtonCreate"));
    ASSERT_TRUE(ComesToTheTable());
    const sandbox::Table& table = game.server.FindMatch(Me())->TheTable();
    EXPECT_TRUE(table.isPrivate && table.seats == 3);
}

/// The one that isn't known keeps nobody from a game without it, and nothing is paid for a game that can't be made.
TEST_F(Rooms, AreMadeWithTheOptionsThatTheStoreHasToldOf) {
    Me().coins = 50'000;
    Run(1);
    int told = 0;
    game.server.Network().faults.delay = [&](const auto&, const std::string& answer) {
        const bool isLost = answer == "store.itemsByEquipmentType" && ++told > 1;
        return isLost ? std::nullopt : std::optional(std::chrono::milliseconds(0));
    };
    auto& popup = Open<PopupCreateGame>("PopupCreateGame", {{"rounds", true}});
    Run(2);
    for (const char* const panel : {"ImagePrivateGame", "ImagePairsGame", "ImageRoundsGame"})
        Tick(OptionBox(popup, panel));
    Touch(popup.GetChildButton("ButtonCreate"));
    Run(15);
    EXPECT_TRUE(game.IsIn("LobbyScene") && Node::FindPopup<PopupCreateGame>());
    EXPECT_THAT(Me().options, IsEmpty());
    Tick(OptionBox(popup, "ImagePairsGame"));
    Touch(popup.GetChildButton("ButtonCreate"));
    EXPECT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }, 5));
    EXPECT_THAT(Me().options, ElementsAre(2));
}

/// As when the player is led to a tab meanwhile.
TEST_F(Rooms, CoverTheScreenNoLongerThanTheirPopupIsThere) {
    game.server.Add("store.itemsByEquipmentType", [](auto&, auto&) { return std::nullopt; });
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Tick(OptionBox(popup, "ImagePrivateGame"));
    Touch(popup.GetChildButton("ButtonCreate"));
    Run(1);
    EXPECT_TRUE(ILoadingPopup::Current().IsLoadingShown());
    popup.Close();
    Run(1);
    EXPECT_FALSE(ILoadingPopup::Current().IsLoadingShown());
}

/// Else the first option would be paid for, and the room refused.
TEST_F(Rooms, TakeNothingFromWhoCantPayForAllOfIt) {
    Me().coins = 1'050;
    UserVariables& player = *IGameClient::Current().PlayerVariables();
    player.IncrementCurrency(CurrencyType::Coins, 1'050 - player.Coins);
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Run(1);
    Tick(OptionBox(popup, "ImagePrivateGame"));
    Touch(popup.GetChildButton("ButtonCreate"));
    Run(2);
    EXPECT_EQ(Me().coins, 1'050);
    EXPECT_THAT(Me().options, IsEmpty());
    EXPECT_FALSE(Node::FindPopup<PopupCreateGame>());
    EXPECT_TRUE(game.app->Scenes().FindObject("ShopTab")) << "where coins can be had";
}

/// Whoever else buys something meanwhile, and however late the store answers.
TEST_F(Rooms, AreNotPaidForTwice) {
    Me().coins = 50'000;
    Run(1);
    int purchases = 0;
    game.server.Add("store.buy", [&](sandbox::Account&, const GameServerObject&) -> std::optional<GameServerObject> {
        ++purchases;
        return std::nullopt;
    });
    const auto answer = [&](std::int32_t item) {
        game.server.Tell(Me(), "store.buy", {{"id", item}});
        Run(0.5);
    };
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Run(2);
    Tick(OptionBox(popup, "ImagePrivateGame"));
    Touch(popup.GetChildButton("ButtonCreate"));
    Run(0.5);
    answer(99);
    Run(6);
    EXPECT_EQ(purchases, 1);
    EXPECT_TRUE(game.IsIn("LobbyScene")) << "that was another item";
    answer(2);
    Touch(popup.GetChildButton("ButtonCreate"));
    EXPECT_TRUE(ComesToTheTable());
    EXPECT_EQ(purchases, 1);
}

TEST_F(Rooms, TakeNothingForWhatWasBoughtOnAnotherDeviceMeanwhile) {
    Me().coins = 50'000;
    Run(1);
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Run(2);
    Me().options = {2};
    Tick(OptionBox(popup, "ImagePrivateGame"));
    Touch(popup.GetChildButton("ButtonCreate"));
    ASSERT_TRUE(ComesToTheTable());
    EXPECT_EQ(Me().coins + Me().stake, 50'000);
}

/// The answer to the purchase, or the one that says what the player has already.
TEST_F(Rooms, TakeMoneyOnceWhicheverAnswerGetsLost) {
    Me().coins = 50'000;
    Run(1);
    int purchases = 0;
    for (const std::string lost : {"store.buy", "store.inventory"}) {
        bool isLost = false;
        game.server.Network().faults.delay = [&](const auto&, const std::string& answer) {
            purchases += answer == "store.buy";
            const bool isMeant = answer == lost && !std::exchange(isLost, true);
            return isMeant ? std::nullopt : std::optional(std::chrono::milliseconds(0));
        };
        auto& popup = Open<PopupCreateGame>("PopupCreateGame");
        Run(12);
        Tick(OptionBox(popup, "ImagePrivateGame"));
        Touch(popup.GetChildButton("ButtonCreate"));
        ASSERT_TRUE(ComesToTheTable()) << lost;
        GameRequests::RequestExitRoom(true);
        ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }, 30));
        Run(2);
    }
    EXPECT_EQ(purchases, 1);
}

TEST_F(Rooms, HaveWhatThePlayerOwnsUnlessTheyChoseOtherwise) {
    Me().options = {2, 3, 4};
    for (const bool hasChosen : {false, true}) {
        if (hasChosen) Prefs::Set("creategame.players", std::int32_t(2));
        auto& popup = Open<PopupCreateGame>("PopupCreateGame");
        Run(2);
        EXPECT_FALSE(OptionBox(popup, "ImagePrivateGame")->IsChecked());
        for (const char* const panel : {"ImagePairsGame", "ImageFastGame"}) {
            EXPECT_EQ(OptionBox(popup, panel)->IsChecked(), !hasChosen) << panel;
            EXPECT_FALSE(popup.GetChildLabel("LabelPrice", popup.GetChildSceneObject(panel))->Object().IsActive());
        }
        EXPECT_TRUE(popup.GetChildCheckBox(hasChosen ? "CheckBoxPlayers2" : "CheckBoxPlayers4")->IsChecked());
        popup.Close();
        ASSERT_TRUE(game.Until([] { return !Node::FindPopup<PopupCreateGame>(); }));
    }
}

class RoomsForFriends : public Rooms {
protected:
    static constexpr std::int64_t Cleo = 7;

    RoomsForFriends() { GameClient::Get()->Player().AddFriends(std::vector<FriendExtract>()); }

    static void Tell(std::int64_t id, const std::string& name, bool isOnline, std::int32_t otherGame = 0,
                     std::int32_t server = 0) {
        FriendExtract known;
        known.Id = id;
        known.Nickname = known.RealName = name;
        known.IsOnline = isOnline;
        known.VideoGame = GameClient::Get()->IdVideoGame() + otherGame;
        known.Server = server;
        GameClient::Get()->Player().UpdateFriend(known);
    }
    static std::vector<CreateGameFriendWidget*> Offered(const Popup& popup) {
        return Children::GetAllRecursive<CreateGameFriendWidget>(popup.Object());
    }
    static std::vector<std::string> Names(const Popup& popup) {
        std::vector<std::string> names;
        for (const auto* const row : Offered(popup)) names.push_back(row->Data()->nickname);
        return names;
    }
};

TEST_F(RoomsForFriends, OfferThoseWhoAreHereNow) {
    Tell(5, "Ann", true);
    Tell(6, "Ben", false);
    Tell(Cleo, "Cleo", true, 1);
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    EXPECT_THAT(Names(popup), ElementsAre("Ann"));
    Tick(Offered(popup)[0]->GetChildCheckBox("CheckBoxJoin"));
    Tell(6, "Ben", true);
    Run(0.1);
    ASSERT_THAT(Names(popup), ElementsAre("Ann", "Ben"));
    EXPECT_TRUE(Offered(popup)[0]->GetChildCheckBox("CheckBoxJoin")->IsChecked()) << "as before";
    EXPECT_FALSE(Offered(popup)[1]->GetChildCheckBox("CheckBoxJoin")->IsChecked());
    Tell(5, "Ann", false);
    Run(0.1);
    EXPECT_THAT(Names(popup), ElementsAre("Ben"));
}

TEST_F(RoomsForFriends, AreOnTheServerOfTheFriend) {
    using engine::GameServerArray;
    auto& network = game.server.Network();
    network.SetRoomVariables(*network.FindRoom("lobby"),
                             {{"s", GameServerArray::Of(GameServerArray::Of(0, "other.test", 9934, std::int16_t(3)))}});
    ASSERT_TRUE(game.Until([] { return IConnectionStateService::Current().FindHostWithId(3).has_value(); }));
    Tell(5, "Ann", true);
    Tell(6, "Ben", true, 0, 3);
    const auto rows = Offered(Open<PopupCreateGame>("PopupCreateGame"));
    const auto isSeen = [&](std::size_t row, const char* part) {
        return rows[row]->GetChildSceneObject(part)->IsActiveInHierarchy();
    };
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_TRUE(isSeen(0, "CheckBoxJoin") && !isSeen(0, "ButtonAction"));
    EXPECT_TRUE(!isSeen(1, "CheckBoxJoin") && isSeen(1, "ButtonAction")) << "nobody can invite them from here";
    EXPECT_EQ(rows[1]->GetChildLabel("LabelAction")->Text(), "Switch to Server 1");
    bool isAsked = false;
    game.backend.Options().mishap = [&](const sandbox::BackendCall& call) {
        isAsked |= call.query["forceServer"] == engine::Value("3");
        return sandbox::CallMishap();
    };
    Touch(rows[1]->GetChildButton("ButtonAction"));
    EXPECT_TRUE(game.Until([&] { return isAsked; }));
}

TEST_F(RoomsForFriends, WaitForWhomThePlayerHasChallenged) {
    auto& cleo = game.server.People().Add("cleo", "secret");
    cleo.nickname = "Cleo";
    cleo.coins = 50'000;
    const auto other = engine::MultiplayerClientFactory(
                           {.open = game.server.Network().MemoryConnector(), .clock = game.server.Options().clock})
                           .Create();
    const auto comes = [&](const std::function<bool()>& condition) {
        return game.Until([&] {
            other->ProcessEvents();
            return condition();
        });
    };
    other->Connect("sandbox", 1);
    ASSERT_TRUE(comes([&] { return other->IsConnected(); }));
    other->Send(engine::LoginRequest{"cleo", "secret", "Rudivirod", {}});
    ASSERT_TRUE(comes([&] { return other->MySelf() != nullptr; }));

    Tell(5, "Ann", true);
    Tell(Cleo, "Cleo", true);
    auto& popup =
        Open<PopupCreateGame>("PopupCreateGame", {{"friendId", Cleo}, {"nickname", "Cleo"}, {"isFriend", true}});
    EXPECT_THAT(Names(popup), ElementsAre("Cleo"));
    CheckBox& box = *popup.GetChildCheckBox("CheckBoxJoin");
    EXPECT_TRUE(box.IsChecked() && !box.HasInput) << "there is no choice";
    Touch(popup.GetChildButton("ButtonCreate"));
    ASSERT_TRUE(comes([this] { return game.server.FindMatch(Me()) != nullptr; }));
    other->Send(engine::ExtensionRequest{"room.inviteresponse", {{"inviter", Me().nickname}, {"response", true}}});
    EXPECT_TRUE(comes([&] { return game.server.FindMatch(Me())->HasSeatOf(cleo); }));

    ASSERT_TRUE(ComesToTheTable());
    Tell(cleo.id, "Cleo at the table", true);
    EXPECT_THAT(Names(Open<PopupInviteToTable>("PopupInviteToTable")), ElementsAre("Ann", "Cleo"))
        << "without whom sits there already";
}

/// However many there are, with nothing but a finger.
TEST(RoomsForManyFriends, OfferAllWhoAreHere) {
    test_support::DrawnGame game{360, 640, "en-GB"};
    game.server.Options().friendsOfAll = 12;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    IPopups::Current().Open({.popup = "PopupCreateGame", .unique = true});
    game.Run(2);
    const auto& popup = *Node::FindPopup<PopupCreateGame>();
    const auto& list = *popup.GetChildWidget<InvitedFriendList>("VirtualListFriends");
    const auto boxOf = [&](int index) -> CheckBox* {
        for (auto* const row : list.GetListElementViews())
            if (row->GetData() == dynamic_cast<const InvitedFriendProvider&>(*list.GetData()).Get(index))
                return row->GetChildCheckBox("CheckBoxJoin");
        return nullptr;
    };
    const auto touch = [&](const Node& part, float way) {
        game.Picture();  // older widgets take touches where they are seen
        auto& input = game.app->Get<engine::Input>();
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(part.Transform().Position());
        input.Press(0, place);
        for (int step = 1; step <= 5; ++step) {
            game.Run(0.05);
            input.Move(0, place + engine::Vec2{0, way * float(step) / 5});
        }
        input.Release(0, place + engine::Vec2{0, way});
        game.Run(1);
    };
    const int last = list.Count() - 1;
    ASSERT_GT(last, 4);
    EXPECT_FALSE(boxOf(last));
    touch(*boxOf(0), 0);
    touch(*boxOf(1), 60);
    for (int i = 0; i < 20 && list.GetScrollPosition(UITypes::Axis2D::Y) > 0.01f; ++i) touch(list, 60);
    ASSERT_TRUE(boxOf(last));
    touch(*boxOf(last), 0);
    EXPECT_THAT(popup.GetChildWidget<InvitedFriends>("Friends")->Nicknames(), testing::SizeIs(2))
        << "the first and the last one; those on which the list was dragged aren't chosen";
}

class RoomsOfOlderTables : public testing::Test, public virtual engine::Tracked {
protected:
    test_support::StartedGame game;
    test_support::OlderTableScript script{game};
};

TEST_F(RoomsOfOlderTables, AreToldThatWhoPlaysAgainIsReady) {
    ASSERT_TRUE(script.SitDown("TWO"));
    struct AllFeatures : Settings::FeatureService {
        bool IsEnabled(const std::string&) override { return true; }
    };
    IOC::ActiveContainer::Inject<Settings::IFeatureService>(std::make_shared<AllFeatures>());
    int told = 0;
    game.Get<IGameServerClient>().SubscribeToServerEvent(*this, "game.clientReady",
                                                         {*this, [&](const ServerCommand&) { ++told; }});
    script.Run(5);  // the players are introduced
    for (const bool playsAgain : {false, true}) {
        dynamic_cast<BaseGameScene&>(*CurrentScene::Get()).RequestedRepeat = playsAgain;
        told = 0;
        IPopups::Current().Open({.popup = "PopupWaitingUsers", .unique = true});
        script.Run(1);
        EXPECT_EQ(told, playsAgain);
        IPopups::Current().Close("PopupWaitingUsers");
        script.Run(1);
    }
}

TEST_F(RoomsOfOlderTables, FollowWhoComesAlsoWhileThePlayerWantsToLeave) {
    game.server.Options().botDelay = std::chrono::hours(1);
    ASSERT_TRUE(script.SitDown("THREE"));
    script.Run(2);
    game.server.Options().mishap = [](const std::string& command) {
        return command == "room.lobby" ? sandbox::Mishap::Refused : sandbox::Mishap::None;
    };
    Button& leave = *Node::FindPopup<PopupWaitingUsers>()->GetChildButton("ButtonClose");
    leave.OnTouched(leave);
    script.Run(1);
    sandbox::MatchRoom& match =
        *game.server.FindMatch(*game.server.People().Find(GameClient::Get()->GetPlayerKestrowId()));
    match.Seat(game.server.People().Add("cleo", "secret"));
    script.Run(1);
    EXPECT_EQ(game.app->Scenes().FindAll<WaitingUsersPlayerWidget>().at(0)->GetNumPlayers(), 2);
}

TEST_F(RoomsOfOlderTables, ShowWhoSitsFaceToFace) {
    ASSERT_TRUE(script.SitDown("TWO"));
    script.Run(5);
    IPopups::Current().Open({.popup = "PopupWaitingUsers", .data = {{"maxPlayers", 2}}, .unique = true});
    script.Run(1);
    const auto seats = game.app->Scenes().FindAll<WaitingUsersPlayerWidget>();
    ASSERT_EQ(seats.size(), 1u);
    EXPECT_EQ(seats[0]->GetNumPlayers(), 2);
    EXPECT_GT(seats[0]->Transform().LocalPosition().y, 0) << "four seats would touch the lines below";
}

TEST_F(Rooms, AreFoundQuicklyInTheModeThatThePlayerLikes) {
    auto& settings = *Settings::GameModesSettings::Instance();
    settings.AvailableModes.clear();
    for (const auto& [id, name] : {std::pair(3, "classic"), std::pair(7, "pairs")}) {
        Settings::GameModeHash mode;
        mode.Id = id;
        mode.Name = name;
        settings.AvailableModes.push_back(mode);
    }
    auto& manager = game.Get<Settings::IServerSettingsManager>();
    Events::GlobalEventManager::TriggerEvent(SyncCompleteEvent(&manager, SyncSettingsState::CompleteSync, true));
    const auto title = [](const PopupPlayNow& popup) { return popup.GetChildLabel("LabelTitle")->Text(); };
    auto& popup = Open<PopupPlayNow>("PopupPlayNow");
    const std::string first = title(popup);
    Touch(popup.GetChildButton("ButtonGameModePrev"));
    EXPECT_NE(title(popup), first);
    Tick(popup.GetChildCheckBox("checkbox"));
    Touch(popup.GetChildButton("ButtonGameModeNext"));
    EXPECT_EQ(title(popup), first) << "round and round";
    EXPECT_EQ(Prefs::Get(PopupPlayNow::PLAYNOW_KEY, 0), 7) << "the id, not the place in the list";
    Touch(popup.GetChildButton("ButtonCreate"));
    EXPECT_TRUE(ComesToTheTable());
    EXPECT_EQ(Prefs::Get(PopupPlayNow::PLAYNOW_KEY, 0), 3);
    EXPECT_EQ(GameClient::Get()->Modes().CurrentGameModeId(), 3);
}

TEST_F(Rooms, AreRaisedOnlyByThoseWhoHaveTwiceTheStake) {
    struct Table : ILobbyClient {
        void RequestIncreaseBet(std::int64_t coins) override { raises.push_back(coins); }
        std::vector<std::int64_t> raises;
    } table;
    struct Offers : ICampaigns {
        void KnockDecisionPoint(const std::string& name, const engine::Table&, engine::Delegate<void(bool)>) override {
            knocks.push_back(name);
        }
        std::vector<std::string> knocks;
    } offers;
    ILobbyClient::SetCurrent(&table);
    ICampaigns::SetCurrent(&offers);
    UserVariables& player = *IGameClient::Current().PlayerVariables();
    for (const std::int64_t coins : {999, 1000}) {
        player.Coins = coins;
        Touch(Open<PopupIncreaseBet>("PopupIncreaseBet", {{"bel", std::int64_t(500)}}).GetChildButton("AcceptButton"));
        EXPECT_TRUE(game.Until([] { return !Node::FindPopup<PopupIncreaseBet>(); }));
    }
    EXPECT_THAT(table.raises, ElementsAre(500));
    EXPECT_THAT(offers.knocks, ElementsAre("NO_COINS"));
}

TEST_F(Rooms, AreSharedByALinkOfTheBackend) {
    struct Phone : engine::SystemPort {
        void Share(const Shared& shared) override { text = shared.text; }
        std::string text;
    };
    const auto phone = std::make_shared<Phone>();
    const auto real = engine::SystemPort::SetCurrent(phone);
    auto& popup = Open<PopupCreateGame>("PopupCreateGame");
    Touch(popup.GetChildButton("ButtonInviteFriendsNative"));
    EXPECT_TRUE(game.Until([&] { return phone->text.find("/join?kwMatch=") != std::string::npos; })) << phone->text;
    engine::SystemPort::SetCurrent(real);
}

TEST_F(Rooms, HavePresentsBesideThemOnceTheirTimeHasCome) {
    const auto spin = REST::Minigames::Api::PlayMinigame("wheel", 0);  // today's free one
    ASSERT_TRUE(game.Until([&] { return spin.IsDone(); }));
    test_support::WriteFile(game.app.folder / "assets/presents.json", R"({"objects": [{"name": "NewLobbyWidget",
        "components": [{"class": "NewLobbyWidget"}], "children": [
        {"name": "ButtonDailyBonus", "components": [{"class": "KestrowLib.Button"}], "children": [
            {"name": "NextDailyBonusLabel", "components": [{"class": "TextRenderer"}]}]},
        {"name": "DailyBonusImage"}, {"name": "DailyBonusImageDisabled"},
        {"name": "ButtonDailyGift", "components": [{"class": "KestrowLib.Button"}], "children": [
            {"name": "NextDailyGiftLabel", "components": [{"class": "TextRenderer"}]}]}]}]})");
    const auto original = engine::LoadTemplate("presents");
    auto& widget = *IOC::ActiveContainer::Instantiate(original.get()).Get<NewLobbyWidget>();
    Run(0.5);
    EXPECT_TRUE(widget.GetChildButton("ButtonDailyGift")->Disabled());
    const auto* const giftTime = widget.GetChildLabel("NextDailyGiftLabel");
    EXPECT_THAT(giftTime->Text(), testing::AnyOf("20:00:00", "19:59:59"));
    game.backend.Faults().Set("*/extrabonus", {.kind = sandbox::CallMishap::Kind::Refused, .status = 503}, 1);
    widget.CheckForDailyGift();
    Run(3);
    EXPECT_LT(giftTime->Text(), "19:59:59") << "time goes on, whatever the backend says";
    game.app.errors.clear();

    const auto tell = [&](std::int64_t secondsFromNow) {
        game.server.Tell(Me(), "lobby.dailybonus", {{"ncc", game.server.Options().UnixTime() + secondsFromNow * 1000}});
        Run(0.5);
    };
    const auto* const button = widget.GetChildButton("ButtonDailyBonus");
    const auto* const time = widget.GetChildLabel("NextDailyBonusLabel");
    tell(26 * 3600 + 30);
    EXPECT_TRUE(button->Disabled());
    EXPECT_THAT(time->Text(), testing::StartsWith("26:00:")) << "all hours, not those of the last day";
    EXPECT_FALSE(widget.GetChildSceneObject("DailyBonusImage")->IsActive());
    tell(-1);
    EXPECT_FALSE(button->Disabled());
    EXPECT_EQ(time->Text(), "");
    EXPECT_TRUE(widget.GetChildSceneObject("DailyBonusImage")->IsActive());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

}  // namespace
}  // namespace KestrowLib
