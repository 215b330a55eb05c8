#include "client/features/game_client/game_client.h"

#include <gmock/gmock.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_missions.h"
#include "client/features/game_client/lobby_mode.h"
#include "client/features/game_client/zuruvev_game_client.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/game_modes_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/travel/traveler.h"
#include "tests/goods/pretend_backend.h"
#include "tests/support/services.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using End = RoomTrip::End;
using TandrelRudivirod::Domain::ILobbyMode;
using Texts = std::vector<std::string>;

TEST(GameRequests, SayOnlyWhatThereIsToSay) {
    using namespace GameRequests;
    const std::int64_t account = 7;
    const std::pair<GameServerObject, GameServerObject> cases[] = {
        {GameRequests::RequestBasicVariables.Params(account), {{"id", account}}},
        {GameRequests::RequestUserProfile.Params(account, ""), {{"id", account}, {"zone", ""}}},
        {GameRequests::RequestUserPayments.Params(0, 1), {{"firstResult", 0}, {"maxResults", 1}}},
        {RequestTournamentInfo.Params(), {}},
        {RequestOpenInventory.Params("pets", 0, 20), {{"equipmentTypeInventory", "pets"}, {"maxResults", 20}}},
        {RoomRequests::GetNewRoomParams({.isPrivate = false, .gameMode = "classic"}),
         {{"private", false}, {"guest", true}, {"gameMode", "classic"}}},
        {RoomRequests::GetNewRoomParams({.numUsers = 4, .coins = 100'000'007, .invitees = {"Ada"}}),
         {{"numUsers", 4}, {"coinsl", std::int64_t(100'000'007)}, {"guest", true}, {"invitees", Texts{"Ada"}}}},
    };
    for (const auto& [made, expected] : cases) EXPECT_EQ(made, expected) << made.Dump();
}

TEST(Player, HoldsNewsBackUntilTheLastAnimationHasEnded) {
    Player player;
    struct Listener : virtual engine::Tracked {
    } owner;
    std::vector<std::pair<bool, bool>> told;
    player.UserVariables.OnValuesChanged.AddListener(
        {owner, [&](const UserVariables&, bool animate, bool particles) { told.emplace_back(animate, particles); }});
    player.DisableNotifications();
    player.DisableNotifications();
    player.EnableNotifications(false, true, true);
    EXPECT_FALSE(player.NotifyVariablesUpdated());
    EXPECT_TRUE(told.empty());
    player.EnableNotifications(false, false, true);
    EXPECT_THAT(told, testing::ElementsAre(std::pair(false, true)));
    for (int i = 0; i < 3; ++i) player.DisableNotifications();
    player.EnableNotifications(true, true, false);
    EXPECT_TRUE(player.NotifyVariablesUpdated());
}

class GameClientTest : public testing::Test, public virtual engine::Tracked {
protected:
    void Enter() {
        game_.Start();
        ASSERT_TRUE(game_.ComesToLobby());
        ASSERT_TRUE(game_.Until([] { return !Traveler::IsTraveling(); }));
    }
    static GameClient& Client() { return *GameClient::Get(); }
    RoomTrip EndOf(const RoomRequests::Trip& trip) {
        EXPECT_TRUE(game_.Until([&] { return trip.IsDone(); }, 12));
        return trip.IsDone() ? trip.Result() : RoomTrip{};
    }
    void Tell(const std::string& command, const GameServerObject& params) {
        auto& network = game_.server.Network();
        network.Send(*network.FindUser(Client().MySelf()->name), command, params);
        game_.Run(0.2);
    }

    test_support::StartedGame game_;
};

TEST_F(GameClientTest, TakesThePlayerToATableOrBackToWhereTheyWere) {
    Enter();
    const TandrelRudivirod::Domain::Requests::PlayGameRequestData table{"TWO"};
    const std::pair<sandbox::Mishap, End> failures[] = {{sandbox::Mishap::Refused, End::Refused},
                                                        {sandbox::Mishap::Ignored, End::NoAnswer},
                                                        {sandbox::Mishap::TableIsGone, End::InLobby}};
    for (const auto& [mishap, end] : failures) {
        game_.server.Options().mishap = [mishap = mishap](const std::string& command) {
            return command == "room.play" ? mishap : sandbox::Mishap::None;
        };
        const auto trip = Client().Rooms().PlayAtTable(table);
        EXPECT_TRUE(Traveler::IsTraveling()) << "the screen is covered";
        EXPECT_EQ(EndOf(Client().Rooms().RequestPlayNow()).end, End::NotSent) << "one at a time";
        EXPECT_EQ(EndOf(trip).end, end);
        EXPECT_FALSE(Traveler::IsTraveling()) << int(mishap);
        EXPECT_TRUE(game_.IsIn("LobbyScene"));
    }
    game_.server.Options().mishap = {};
    EXPECT_TRUE(EndOf(Client().Rooms().RequestPlayNow()).IsInMatch());
    EXPECT_TRUE(game_.Until([this] { return game_.IsIn("GameScene") && !Traveler::IsTraveling(); }, 30));
}

/// Without its lobby the game is no game.
TEST_F(GameClientTest, WaitsForMissionsOnlySoLong) {
    struct Silent : IMissions {
        engine::Task<> RequestAllUserMissions() override { return never.Task(); }
        engine::CompletionSource<> never;
    } missions;
    game_.Start();
    ASSERT_TRUE(game_.Until([] { return GameClient::Get() != nullptr; }));
    IMissions::SetCurrent(&missions);
    dynamic_cast<TandrelRudivirod::Application::ZuruvevGameClient&>(Client()).RequestMissions();
    ASSERT_TRUE(game_.Until([] { return Client().MySelf() != nullptr; }, 30));
    EXPECT_FALSE(game_.Until([this] { return game_.IsIn("LobbyScene"); }, 8));
    EXPECT_TRUE(game_.ComesToLobby());
}

TEST_F(GameClientTest, KeepsTheChosenModeAsLongAsItIsOffered) {
    Enter();
    auto& settings = *Settings::GameModesSettings::Instance();
    const auto offer = [&](std::vector<std::pair<int, std::string>> modes, int defaultId) {
        settings.AvailableModes.clear();
        for (const auto& [id, name] : modes) {
            Settings::GameModeHash mode;
            mode.Id = id;
            mode.Name = name;
            settings.AvailableModes.push_back(mode);
        }
        Settings::DefaultGameModeHash usual;
        usual.Locale = "en_GB";
        usual.GameModeId = defaultId;
        settings.DefaultMode = {usual};
        auto& manager = test_support::StartedGame::Get<Settings::IServerSettingsManager>();
        Events::GlobalEventManager::TriggerEvent(SyncCompleteEvent(&manager, SyncSettingsState::CompleteSync, true));
    };
    GameModes& modes = Client().Modes();
    offer({{5, "fast"}, {2, "classic"}}, 2);
    ASSERT_EQ(modes.All().size(), 2u);
    EXPECT_EQ(modes.All()[0]->Name, "classic") << "by their ids";
    EXPECT_EQ(modes.All()[0]->AllowedNumPlayers, (std::vector<std::int32_t>{2, 4}));
    EXPECT_EQ(modes.LastGameMode()->Id, 2);
    EXPECT_FALSE(Prefs::HasKey("lastmode")) << "the default is no choice";
    modes.SetCurrentGameModeId(5);
    EXPECT_EQ(modes.LastGameMode()->Name, "fast");
    offer({{2, "classic"}}, 2);
    EXPECT_EQ(modes.LastGameMode()->Name, "classic");
    EXPECT_EQ(Prefs::Get("lastmode", 0), 2);
    offer({{3, "new"}}, 2);
    EXPECT_FALSE(modes.LastGameMode());
}

TEST_F(GameClientTest, TellsTheLobbyOfPaymentsOnceAndOnlyOfThePlayersOwn) {
    Enter();
    auto& lobby = test_support::StartedGame::Get<ILobbyMode>();
    Texts told;
    lobby.LevelUpReceived.AddListener({*this, [&](const GameServerObject&) { told.push_back("level"); }});
    lobby.CurrencyPacksReceived.AddListener({*this, [&](const GameServerObject&) { told.push_back("packs"); }});
    lobby.PaymentReceived.AddListener({*this, [&](const GameServerObject&) { told.push_back("payment"); }});
    Tell("lobby.levelUp", {{"ben", GameServerArray()}});
    Tell("currency.packs", {{"cp", GameServerArray()}});
    Tell("currency.packs", {{"cp", GameServerArray()}, {"zone", "popup"}});
    Tell("currency.userPayments", {{"payments", GameServerArray()}});
    Tell("currency.userPayments", {{"payments", GameServerArray::Of(GameServerObject{{"id", 1}})}});
    EXPECT_EQ(told, (Texts{"level", "packs", "payment"}));
}

TEST_F(GameClientTest, TellsSupportTheVersionThatTheStoreShows) {
    game_.Start();
    ASSERT_TRUE(game_.Until([] { return GameClient::Get() != nullptr; }));
    EXPECT_THAT(GameController::Instance()->GetDeviceInfo(),
                testing::ContainsRegex("\n - Version: v[0-9]+[.][0-9]+[.][0-9]+ \\[[0-9]+\\]\n"));
}

TEST_F(GameClientTest, HearsHowManyPresentsWait) {
    Enter();
    std::vector<int> counts;
    GameController::Instance()->OnGiftsCounted.AddListener({*this, [&](int count) { counts.push_back(count); }});
    Tell("lobby.pong", {{"u", 9}, {"r", 2}, {"cg", 3}});
    Tell("lobby.pong", {{"u", 9}, {"r", 2}});
    EXPECT_THAT(counts, testing::ElementsAre(3, 0));
}

TEST_F(GameClientTest, KnowsTheOtherServersOfTheLobby) {
    Enter();
    auto& network = game_.server.Network();
    const auto host = [](const char* name, std::int32_t port, std::int16_t id) {
        return GameServerArray::Of(0, name, port, id);
    };
    const auto hosts = GameServerArray::Of(host("h1", 9933, 1), host("h2", 9933, -1), 5, host("h3", 9934, 3));
    network.SetRoomVariables(*network.FindRoom("lobby"), {{"s", hosts}});
    auto& connection = IConnectionStateService::Current();
    ASSERT_TRUE(game_.Until([&] { return connection.GetAvailableHosts().size() == 2; }));
    EXPECT_EQ(connection.FindHostWithId(3)->Name, "Server 4");
    EXPECT_FALSE(connection.FindHostWithId(2));
    EXPECT_EQ(connection.GetNextAvailableHost()->Id, 1) << "the player's own isn't in the list";
}

}  // namespace
}  // namespace KestrowLib
