#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/features/older_lobby/lobby_buttons.h"
#include "client/features/rooms/popup_game_duel.h"
#include "client/features/rooms/popup_waiting_users.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/menus/menu_option_widget.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_loading.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/scenes/loading_screen_manager.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/scenes/scene_bounds.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/scene/scene_reader.h"
#include "tests/support/sounds.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using test_support::IsHeard;
using testing::ElementsAre;
using testing::IsEmpty;

class OlderScenes : public testing::Test, public virtual engine::Tracked {
protected:
    /// The server's settings choose the scene of the lobby.
    OlderScenes() {
        game.ChooseOlderLobby();
        game.Start();
        EXPECT_TRUE(ComesToLobby());
    }

    bool ComesToLobby() {
        return game.Until(
            [this] { return game.IsIn("OlderLobbyScene") && game.IsConnected() && !Traveler::IsTraveling(); });
    }
    void Run(double seconds) { game.Run(seconds); }
    engine::MultiplayerServer& Network() { return game.server.Network(); }
    engine::GameServerUserPtr Me() { return Network().FindUser(IGameClient::Current().MySelf()->name); }
    void Tell(const std::string& command, const GameServerObject& params) {
        Network().Send(*Me(), command, params);
        Run(0.2);
    }

    test_support::StartedGame game;
};

TEST_F(OlderScenes, HaveTheMenuOfTheServerAndShowToasts) {
    auto& button = *CurrentScene::Get()->Host().Object().GetAllInTree<LobbyMenuMetroButton>().at(0);
    button.OnTouched(button);
    Run(1);
    ASSERT_TRUE(Node::FindPopup<PopupMenuOptions>());
    EXPECT_EQ(Children::GetAllRecursive<MenuOptionWidget>(Node::FindPopup<PopupMenuOptions>()->Object()).size(), 12u);
    button.OnTouched(button);
    Run(1);
    EXPECT_FALSE(Node::FindPopup<PopupMenuOptions>());

    IToasts::Current().FireInfoToast("News", "");
    Run(0.5);
    EXPECT_EQ(Children::GetAll<WidgetToast>(ToastManager::Instance()->Object()).size(), 1u);
}

TEST_F(OlderScenes, GreetThePlayerOnceTheyHaveArrived) {
    EXPECT_TRUE(game.Until([] { return IsHeard("welcome"); }, 1));
}

TEST_F(OlderScenes, TakeThePlaceOfTheLobbyAndLeadToTheSameMatch) {
    EXPECT_EQ(CurrentScene::Get()->GetSceneName(), "lobby");
    const auto* const players = Node::GetWidget<engine::TextRenderer>("LabelNumPlayers");
    EXPECT_TRUE(game.Until([&] { return players->Text() == "1"; }, 70)) << "with the next sign of life";
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }));
    IGameController::Current().OnReceivedLobbyPong(3, 7, 0);
    game.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(true);
    EXPECT_TRUE(ComesToLobby());
    EXPECT_EQ(Node::GetWidget<engine::TextRenderer>("LabelNumPlayers")->Text(), "7") << "what was told at the table";
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(OlderScenes, GiveCoinsOnceThePlayerHasReadWhatFor) {
    UserVariables& player = *IGameClient::Current().PlayerVariables();
    const std::int64_t coins = player.Coins;
    const GameServerObject present{{"t", "login.extraCoins"}, {"x", std::vector<std::string>{"A present!", "500"}}};
    Tell("lobby.window", present);
    EXPECT_EQ(player.Coins, coins - 500) << "the server has counted them already";
    Run(1);
    Tell("lobby.window", present);
    EXPECT_EQ(player.Coins, coins - 500) << "nobody reads of it a second time";
    PopupSystem* const popup = Node::FindPopup<PopupSystem>();
    ASSERT_TRUE(popup);
    popup->Close();
    Run(1);
    EXPECT_EQ(player.Coins, coins);
}

TEST_F(OlderScenes, RefuseTouchesWhileTheyAreBlocked) {
    auto& scene = *CurrentScene::Get();
    EXPECT_FALSE(scene.IsInputBlocked());
    scene.BlockInput(1);
    scene.BlockInput(0.2f);
    Run(0.5);
    EXPECT_TRUE(scene.IsInputBlocked()) << "the longer one counts";
    Run(0.6);
    scene.BlockInputMutex();
    EXPECT_TRUE(scene.IsInputBlocked());
    scene.UnblockInputMutex();
    EXPECT_FALSE(scene.IsInputBlocked());
}

TEST_F(OlderScenes, ShakeAndComeToRest) {
    auto& scene = dynamic_cast<SpriteScene&>(*CurrentScene::Get());
    const auto position = [] { return engine::Camera::Main()->Transform().Position(); };
    const engine::Vec3 rest = position();
    scene.PlayCameraShake(0.5f, 20);
    Run(0.2);
    EXPECT_NE(position(), rest);
    Run(0.5);
    EXPECT_EQ(position(), rest);
}

TEST_F(OlderScenes, MeasureWhatIsSeenOfThem) {
    UI::SceneBounds& bounds = engine::SceneObject::Create("Bounds").Add<UI::SceneBounds>();
    const engine::Vec2 whole = bounds.GetBounds().size.Xy();
    EXPECT_GT(whole.x, 0);
    bounds.VerticalMargin = {10, 20};
    bounds.HorizontalMargin = {30, 40};
    EXPECT_EQ(bounds.GetBounds().size.Xy(), whole - engine::Vec2(70, 30));
    EXPECT_EQ(bounds.GetBounds().center.Xy(), engine::Vec2(5, 5));
}

TEST_F(OlderScenes, KeepALoadingScreenForWhoeverWantsOne) {
    test_support::WriteFile(game.app.folder / "assets/older_loading.json", R"({"objects": [{"name": "Loading",
        "components": [{"class": "LoadingSreenManager"}], "children": [
        {"name": "LoadingScreen", "components": [{"class": "SpriteRenderer"}]},
        {"name": "LoadingTips", "components": [{"class": "TextRenderer"}]},
        {"name": "LoadingProgress", "components": [{"class": "KestrowLib.ProgressBar"}]},
        {"name": "LoadingProgressLabel", "components": [{"class": "TextRenderer"}]}]}]})");
    const auto original = engine::LoadTemplate("older_loading");
    auto& screen = *IOC::ActiveContainer::Instantiate(original.get()).Get<LoadingSreenManager>();
    const auto text = [&](const char* name) {
        return Children::Get<engine::TextRenderer>(screen.Object(), name)->Text();
    };
    Run(0.1);
    EXPECT_FALSE(screen.Object().IsActive());
    std::vector<bool> shown;
    const engine::Delegate<void(bool)> onShown(*this, [&](bool success) { shown.push_back(success); });
    screen.Show(true, onShown, false);
    EXPECT_THAT(shown, ElementsAre(false)) << "nobody has said what it shows";
    screen.SetLoadingScreen({.CollectionName = "loading"});
    screen.Show(true, onShown, true);
    Run(1);
    EXPECT_THAT(shown, ElementsAre(false, true));
    EXPECT_TRUE(screen.Object().IsActive());
    EXPECT_FALSE(text("LoadingTips").empty());
    screen.UpdateProgress(1.7f);
    EXPECT_THAT(text("LoadingProgressLabel"), testing::HasSubstr("100"));
    EXPECT_EQ(Children::Get<ProgressBar>(screen.Object(), "LoadingProgress")->Progress(), 1);

    // Pictures of the content server come again, and never once the wait is over.
    const auto shows = [&] {
        Run(1);
        return screen.Object().IsActive();
    };
    screen.SetLoadingScreen({.RemoteSpriteResource = "campaigns/pawn"});
    for (int time = 0; time < 2; ++time) {
        screen.Show(false, {}, true);
        EXPECT_FALSE(shows());
        screen.Show(true, {}, false);
        EXPECT_TRUE(shows());
    }
    screen.Show(false, {}, false);
    screen.Show(true, {}, false);
    screen.Show(false, {}, false);
    EXPECT_FALSE(shows());
    screen.SetLoadingScreen({.CollectionName = "loading"});
    screen.Show(true, {}, false);

    Traveler::TravelToScene(TravelConfig::Default("RecoverLobbyHelper"));
    ASSERT_TRUE(game.Until([&] { return !game.IsIn("OlderLobbyScene"); }));
    ASSERT_TRUE(ComesToLobby());
    Run(1);
    EXPECT_FALSE(screen.Object().IsActive()) << "the player has arrived";
}

TEST(TravelPopup, StaysWhileScenesChangeWhereTheGameHasNoLoadingScreen) {
    test_support::StartedGame game;
    const std::string file = game.app.folder / "assets/settings/project.json";
    std::string settings = test_support::ReadFile(file);
    const std::string flag = R"("use_custom_loading": true)";
    settings.replace(settings.find(flag), flag.size(), R"("use_custom_loading": false)");
    test_support::WriteFile(file, settings);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return !game.IsIn("LobbyScene"); }));
    EXPECT_TRUE(Node::FindPopup<PopupLoading>());
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); }));
    EXPECT_FALSE(Node::FindPopup<PopupLoading>());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

// A table

class Seat : public Node, public IPlayerBox {
public:
    static void Describe(engine::ClassBuilder<Seat>& type) { type.Base<Node>(); }
    void Init(GameScene*) override {}
    void UpdatePlayerStatusInfo(const PlayerStatusDataWrapper& player) override { name = player.NickName; }
    void UpdateUserVariables(const UserVariables&, bool, int) override {}
    const UserVariables& UserVars() const override { return variables; }
    void SetTablePosition(int to) override { position = to; }
    void StartCountdown(bool) override { isCounting = true; }
    void StopCountdown(bool) override { isCounting = false; }

    std::string name;
    UserVariables variables;
    int position = -1;
    bool isCounting = false;
};

class OlderTable : public GameScene {
public:
    static void Describe(engine::ClassBuilder<OlderTable>& type) { type.Base<GameScene>(); }
    using GameScene::InitGame, GameScene::PerformTurn, GameScene::RestartCounter, GameScene::StartGame;
    void OnClientTurnTimeEnd() override { ++turnsEnded; }
    void SetTurn(int seat) { currentTurn_ = std::uint8_t(seat); }
    int turnsEnded = 0;
};

class OlderTables : public OlderScenes {
protected:
    OlderTables() {
        engine::TypeRegistry::Instance().Add<Seat, OlderTable>();
        std::string seats;
        for (const char* seat : {"Seat0", "Seat1", "Seat2", "Seat3"})
            seats += std::string(R"(, {"name": ")") + seat + R"(", "components": [{"class": "Seat"}]})";
        test_support::WriteFile(game.app.folder / "assets/older_table.json", R"({"objects": [{"name": "Table",
            "components": [{"class": "OlderTable", "playerBoxesGo": ["Seat0", "Seat1", "Seat2", "Seat3"]}],
            "children": [{"name": "ButtonIncreaseBet", "components": [{"class": "KestrowLib.Button"}]})" +
                                                                                 seats + "]}]}");
        const auto original = engine::LoadTemplate("older_table");
        table = IOC::ActiveContainer::Instantiate(original.get()).Get<OlderTable>();
        Run(0.1);
        table->InitGame(4);
    }

    Seat& At(int seat) { return *table->GetChildWidget<Seat>("Seat" + std::to_string(seat)); }
    /// Others come to the table; seat 1 is the player's.
    void SitDown(int players) {
        const engine::GameServerRoomPtr room =
            Network().FindRoom(game.Get<IGameServerClient>().GetLastJoinedRoom()->name);
        GameServerArray seats;
        for (int seat = 0; seat < players; ++seat) {
            const bool isMe = seat == 1;
            const auto user = isMe ? Me() : Network().AddBot("bot " + std::to_string(seat));
            if (!isMe) Network().JoinRoom(*user, *room);
            seats.Add(
                GameServerObject{{"playerId", user->id}, {"position", std::uint8_t(seat)}, {"nickname", user->name}});
        }
        Run(0.2);
        Tell("playerStatus", {{"players", seats}});
    }

    OlderTable* table = nullptr;
};

TEST_F(OlderTables, GreetEachTime) {
    for (const bool isFirst : {true, false}) {
        SCOPED_TRACE(isFirst);
        Run(2);
        EXPECT_FALSE(IsHeard("welcome_game"));
        table->PlayWelcome(isFirst);
        EXPECT_TRUE(IsHeard("welcome_game"));
    }
}

TEST_F(OlderTables, PlaceThePlayersAroundTheirOwnSeat) {
    SitDown(2);
    table->StartGame();
    EXPECT_EQ(table->PlayerPosition(), 1);
    EXPECT_EQ(At(0).name, "bot 0");
    EXPECT_EQ(At(1).position, 0);
    EXPECT_EQ(At(0).position, 2) << "two sit face to face";
}

TEST_F(OlderTables, PlaceThreePlayersInTurn) {
    SitDown(3);
    table->StartGame();
    EXPECT_EQ(At(1).position, 0);
    EXPECT_EQ(At(2).position, 1);
    EXPECT_EQ(At(0).position, 2);
}

TEST_F(OlderTables, ShowWhoHasComeUntilTheMatchBeginsAndThenIntroduceThem) {
    SitDown(2);
    Run(1.5);
    auto* const waiting = Node::FindPopup<PopupWaitingUsers>();
    ASSERT_TRUE(waiting);
    const auto* const seats = Children::GetAllRecursive<WaitingUsersPlayerWidget>(waiting->Object()).at(0);
    EXPECT_EQ(seats->GetNumPlayers(), 0) << "nothing is known of them yet";
    for (int seat = 0; seat < 2; ++seat)
        Tell("lobby.userVariables", {{"id", std::int64_t(70 + seat)}, {"i", seat + 50}, {"z", std::to_string(seat)}});
    // Who has gone is no player any more.
    Tell("lobby.userVariables", {{"id", std::int64_t(80)}, {"i", -1}, {"z", "3"}});
    Run(0.3);
    EXPECT_EQ(seats->GetNumPlayers(), 2);

    // A question about an early start is gone as soon as somebody comes or goes; others stay.
    Node::ShowDialog("Mine", "Stays");
    Tell("game.start", {});
    Run(1);
    EXPECT_EQ(Node::FindPopups<PopupGeneric>().size(), 2u);
    Tell("game.startcancel", {});
    Run(1);
    EXPECT_EQ(Node::FindPopups<PopupGeneric>().size(), 1u);

    table->StartGame();
    EXPECT_TRUE(table->IsWaitingForUsers);
    Run(1);
    EXPECT_FALSE(Node::FindPopup<PopupWaitingUsers>());
    EXPECT_TRUE(Node::FindPopup<PopupGameDuelVs2>());
    Run(5);
    EXPECT_FALSE(Node::FindPopup<PopupGameDuelVs2>() || table->IsWaitingForUsers);
}

TEST_F(OlderTables, EndEachTurnOfThePlayerOnce) {
    SitDown(2);
    table->StartGame();
    table->SetTurn(1);
    table->RestartCounter();
    EXPECT_FALSE(At(1).isCounting) << "the players are being introduced";
    Run(2.1);
    EXPECT_TRUE(At(1).isCounting);
    Run(11);
    EXPECT_EQ(table->turnsEnded, 0);
    Run(3);
    EXPECT_EQ(table->turnsEnded, 1);
    table->PerformTurn();
    table->SetTurn(0);
    table->RestartCounter();
    Run(12);
    EXPECT_EQ(table->turnsEnded, 1) << "not the player's turn";
}

TEST_F(OlderTables, AskOnceForEachProposalToRaiseTheBet) {
    struct Players : IToasts, ILobbyClient {
        void AddDecision(const std::string&, float, engine::Delegate<void(bool)> onDecided) override {
            ++questions;
            decide = std::move(onDecided);
        }
        void FireErrorToast(const std::string&, const std::string& message) override { problem = message; }
        void RequestIncreaseBetResponse(bool accepts) override { answers.push_back(accepts); }
        int questions = 0;
        engine::Delegate<void(bool)> decide;
        std::string problem;
        std::vector<bool> answers;
    } players;
    IToasts::SetCurrent(&players);
    ILobbyClient::SetCurrent(&players);
    const auto room = Network().FindRoom(game.Get<IGameServerClient>().GetLastJoinedRoom()->name);
    const auto propose = [&](bool isAllowed, bool isWaiting) {
        Network().SetRoomVariables(
            *room, {{"increaseBet",
                     GameServerObject{{"creator", std::int64_t(77)}, {"allowed", isAllowed}, {"waiting", isWaiting}}}});
        Run(0.2);
    };
    propose(true, true);
    propose(true, true);
    ASSERT_EQ(players.questions, 1);
    EXPECT_TRUE(table->GetChildWidget<Button>("ButtonIncreaseBet")->Disabled());
    players.decide(true);
    EXPECT_THAT(players.answers, ElementsAre(true));
    propose(false, false);
    EXPECT_FALSE(players.problem.empty());
    EXPECT_FALSE(table->GetChildWidget<Button>("ButtonIncreaseBet")->Disabled());
    propose(true, true);
    EXPECT_EQ(players.questions, 2);
}

}  // namespace
}  // namespace KestrowLib
