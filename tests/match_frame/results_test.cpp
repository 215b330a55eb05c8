#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_private_chats.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/game_client/game_client.h"
#include "client/match/frame/results/end_game_popup.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "engine/input/screen_keyboard.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::Models::MatchBonus;
using Domain::Models::MatchResult;
using Kestrow::SDK::Views::IUIViewService;
using testing::ElementsAre;
using testing::IsEmpty;
using Currency = EndGameReward::ParsedCurrency;

/// Somebody at a table of the whole game.
class Results : public testing::Test {
protected:
    Results() {
        game.server.Options().mishap = [this](const std::string& command) {
            return command == "room.lobby" && refusedExits-- > 0 ? sandbox::Mishap::Refused : sandbox::Mishap::None;
        };
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
    }
    void SitDown(const char* table) {
        game.SitDown(table);
        ASSERT_TRUE(game.Until([&] { return Seats().size() == seats; }));
        ASSERT_TRUE(game.Until([&] { return game.app->Scenes().Find("match") != nullptr; }));
    }
    std::vector<KestrowLib::PlayerStatusDataWrapper> Seats() {
        const auto status = game.Get<Domain::Providers::IPlayerStatusProvider>().Status();
        return status ? status->Players : std::vector<KestrowLib::PlayerStatusDataWrapper>();
    }
    std::int64_t Own() { return game.Get<Kestrow::SDK::GameFramework::Gameplay::IGameService>().GetPlayerKestrowId(); }

    /// At the server, once it is on.
    sandbox::MatchRoom& StartedMatch() {
        if (const std::int64_t own = Own()) account = own;
        sandbox::MatchRoom& match = *game.server.FindMatch(*game.server.People().Find(account));
        EXPECT_TRUE(game.Until([&] { return match.TheMatch().Current().state != sandbox::rules::State::NewGame; }));
        game.Run(1);
        return match;
    }
    void LetOpponentLeave() { StartedMatch().LetBotLeave(); }
    /// For longer than the server keeps the session.
    void LoseLine(double seconds) {
        auto& network = game.server.Network();
        network.faults.refusesConnections = true;
        network.Cut(*network.FindUser(KestrowLib::IGameClient::Current().MySelf()->name));
        game.Run(seconds);
        network.faults.refusesConnections = false;
    }

    /// As the server would.
    void TellWinners(const std::vector<std::int64_t>& accounts) {
        engine::GameServerArray results;
        for (const std::int64_t account : accounts)
            results.Add(engine::GameServerObject{{"idUser", account}, {"isWinner", account == accounts.front()}});
        Publish(Domain::Signals::WinnersReceivedSignal{.MatchResults = results});
    }
    template <class Signal>
    void Publish(const Signal& signal) {
        game.Get<ISignalBus>().Publish(signal);
    }
    int Shown() { return game.Get<IUIViewService>().GetActiveViewsCountOfType<EndGamePopup>(); }

    /// Without waiting for a match to end.
    void Open(const MatchResult& local, const std::vector<EndGameReward>& rewards,
              const std::vector<MatchResult>& others = {}, std::optional<MatchResult> partner = {}) {
        auto& views = game.Get<IUIViewService>();
        std::vector<MatchResult> all = others;
        all.insert(all.begin(), local);
        const auto request = views.CreateViewRequest<EndGamePopup>();
        request->AddViewParameter("localResult", local)
            .AddViewParameter("matchResults", all)
            .AddViewParameter("partnerResult", partner)
            .AddViewParameter("rewards", rewards)
            .AddViewParameter("team", partner ? EndGamePopUpHandler::Teams::A : EndGamePopUpHandler::Teams::None);
        request->Execute(views);
        ASSERT_TRUE(game.Until([&] { return Shown() == 1; }));
    }
    void Close() {
        game.Get<IUIViewService>().CloseView<EndGamePopup>();
        ASSERT_TRUE(game.Until([&] { return !game.app->Scenes().Find("EndGamePopup"); }));
    }
    engine::SceneObject& Part(const std::string& path) {
        return *game.app->Scenes().Find("EndGamePopup")->Find("Root/Ground/View/" + path);
    }
    bool CanLeave() {
        return game.Until([this] { return Part("Lobby").Get<Kestrow::SDK::UI::Button>()->IsInteractable(); });
    }
    /// What the children of a row show under this name, of those that are on.
    std::vector<std::string> Texts(const std::string& row, const char* label) {
        std::vector<std::string> texts;
        if (!Part(row).IsActiveInHierarchy()) return texts;
        for (const auto& child : Part(row).Children())
            if (child->IsActive()) texts.push_back(child->FindChild(label)->Get<engine::TextRenderer>()->Text());
        return texts;
    }

    static MatchResult Result(std::int64_t account, bool isWinner) {
        MatchResult result;
        result.IdUser = account;
        result.IsWinner = isWinner;
        return result;
    }
    static EndGameReward Reward(Currency currency, std::int64_t amount, std::int64_t added = 0,
                                const std::string& bonus = "") {
        std::vector<MatchBonus> bonuses(bonus.empty() ? 0 : 1);
        for (MatchBonus& each : bonuses) each.Id = bonus;
        return {amount, double(amount + added), currency, std::make_shared<const std::vector<MatchBonus>>(bonuses)};
    }

    test_support::StartedGame game;
    std::size_t seats = 2;
    int refusedExits = 0;
    std::int64_t account = 0;
};

/// In between nobody is there, who owns nothing.
TEST_F(Results, StayAsTheyAreWhileTheGameLogsInAnew) {
    SitDown("TWO");
    Open(Result(Own(), true), {});
    game.Run(5);
    const auto numbers = [this] {
        std::vector<std::string> all;
        for (const auto* const text :
             game.app->Scenes().Find("EndGamePopup")->Find("Root")->GetAllInTree<engine::TextRenderer>())
            all.push_back(text->Text());
        return all;
    };
    const auto before = numbers();
    bool hasChanged = false;
    int logins = 0;
    KestrowLib::ConnectionEvents::OnReloginComplete.AddListener({game, [&] { ++logins; }});
    KestrowLib::ConnectionHelpers::ReloginToGameServer();
    game.Until([&] { return hasChanged |= numbers() != before; }, 4);
    EXPECT_EQ(logins, 1);
    EXPECT_FALSE(hasChanged);
}

TEST_F(Results, ComeOnceAndLeadToTheLobby) {
    SitDown("TWO");
    const std::vector<std::int64_t> accounts{Own(), Seats().back().KestrowId};
    TellWinners({accounts.back()});  // another list without the player
    game.Run(2);
    EXPECT_EQ(Shown(), 0) << "the board still shows the last move";
    TellWinners(accounts);
    Publish(Domain::Signals::Game::FinishedGameSignal());
    EXPECT_TRUE(game.Until([&] { return Shown() == 1; }, 1));
    TellWinners(accounts);
    game.Run(2);
    EXPECT_EQ(Shown(), 1);

    refusedExits = 1;
    EXPECT_TRUE(game.Tap("Lobby"));
    EXPECT_FALSE(game.Tap("Lobby")) << "the server is being asked";
    EXPECT_TRUE(CanLeave()) << "it refused";
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    EXPECT_TRUE(game.ComesToLobby());
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(Results, ComeAfterTheLastPawn) {
    SitDown("TWO");
    ASSERT_TRUE(game.Until([&] { return !game.app->Scenes().Find("MatchmakingPopup"); }));
    const int pawns = game.Get<Domain::Providers::IBoardProvider>().Board()->PawnsPerZone;
    for (int i = 0; i < pawns; ++i) Publish(Domain::Signals::Game::GoalReachedSignal{.PawnZone = 0});
    TellWinners({Own()});
    game.Run(0.9);
    EXPECT_EQ(Shown(), 0) << "there is something to see first";
    EXPECT_TRUE(game.Until([&] { return Shown() == 1; }, 1));
}

TEST_F(Results, DontKeepWhoHasNoneOrHasLeft) {
    SitDown("TWO");
    TellWinners({Seats().back().KestrowId});
    Publish(Domain::Signals::Game::FinishedGameSignal());
    EXPECT_TRUE(game.ComesToLobby()) << "the server doesn't name the player";

    SitDown("TWO");
    TellWinners({Own()});
    game.Get<Domain::Requests::IExitGameRequest>().SendAsync(false);
    EXPECT_TRUE(game.ComesToLobby());
    game.Run(12);
    EXPECT_EQ(Shown(), 0) << "nothing lies over the lobby";
}

TEST_F(Results, ComeAtOnceWhenTheOpponentLeaves) {
    SitDown("TWO");
    LetOpponentLeave();
    ASSERT_TRUE(game.Until([&] { return Shown() == 1; }, 2));
    EXPECT_TRUE(Part("Win").IsActive());
    const auto balance = [&] { return Part("Balance/Amount").Get<engine::TextRenderer>()->Text(); };
    EXPECT_EQ(balance(), "9,900") << "the stake is paid";
    EXPECT_TRUE(game.Until([&] { return balance() == "10,100"; }, 5)) << "the prize has arrived";
    std::optional<KestrowLib::MutedNotifications> wheel;
    wheel.emplace();
    const auto me = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    game.server.People().Find(me)->coins += 200;
    game.Run(3);
    EXPECT_EQ(balance(), "10,100") << "it doesn't give away where a wheel will stop";
    wheel.reset();
    EXPECT_TRUE(game.Until([&] { return balance() == "10,300"; }, 5));
}

TEST_F(Results, ComeAlsoWhileTheGuideKeepsOtherScreensClosed) {
    SitDown("TWO");
    sandbox::MatchRoom& match = StartedMatch();
    game.Get<IUIViewService>().BlockViews(std::vector<std::string>());
    match.LetBotLeave();
    EXPECT_TRUE(game.Until([&] { return Shown() == 1; }));
}

TEST_F(Results, ArentCoveredByTheKeyboardOfWhoeverWrites) {
    SitDown("TWO");
    sandbox::MatchRoom& match = StartedMatch();
    KestrowLib::IPrivateChats::Current().StartPrivateChat(900'001, "Ada");
    const auto& keyboard = game.app->Get<engine::ScreenKeyboard>();
    const auto writes = [&] {
        auto* const field = game.app->Scenes().FindObject("PopupPrivateChat/Chat/Bar/TextField");
        if (field && !keyboard.IsOpen()) field->Get<KestrowLib::InputField>()->ShowKeyboard();
        return keyboard.IsOpen();
    };
    ASSERT_TRUE(game.Until(writes));
    game.Run(1);
    match.LetBotLeave();
    ASSERT_TRUE(game.Until([&] { return Shown() == 1; }, 2));
    game.Run(1);
    EXPECT_FALSE(keyboard.IsOpen());
}

/// What was open when the match ended would stay behind them.
TEST_F(Results, LeadToCardsTalksAndTheShop) {
    SitDown("TWO");
    sandbox::MatchRoom& match = StartedMatch();
    const std::int64_t opponent = Seats().back().KestrowId;
    const std::pair<const char*, std::function<void()>> screens[] = {
        {"PopupUserProfile", [=] { KestrowLib::IGameClient::Current().RequestUserProfile(opponent); }},
        {"PopupPrivateChat", [=] { KestrowLib::IPrivateChats::Current().StartPrivateChat(opponent, "Ada"); }},
        {"PopupStore", [] { KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Coins); }}};
    const auto open = [&] {
        for (const auto& [name, opens] : screens) {
            opens();
            EXPECT_TRUE(game.Until([name] { return KestrowLib::IPopups::Current().IsOpen(name); })) << name;
        }
    };
    open();
    match.LetBotLeave();
    ASSERT_TRUE(game.Until([&] { return Shown() == 1; }));
    for (const auto& [name, opens] : screens)
        ASSERT_TRUE(game.Until([name] { return !KestrowLib::IPopups::Current().IsOpen(name); }, 3)) << name;
    open();
}

TEST_F(Results, NameWhoWasFirst) {
    SitDown("TWO");
    const KestrowLib::PlayerStatusDataWrapper other = Seats().back();
    const auto isOn = [this](const char* part) { return Part(part).IsActiveInHierarchy(); };
    for (const bool hasWon : {false, true}) {
        Open(Result(Own(), hasWon), {}, {Result(other.KestrowId, !hasWon)});
        EXPECT_EQ(isOn("Win"), hasWon);
        EXPECT_EQ(isOn("Figures/Own/Crown"), hasWon);
        EXPECT_EQ(isOn("Note"), !hasWon);
        const std::string note = Part("Note").Get<engine::TextRenderer>()->Text();
        EXPECT_EQ(note == other.NickName + " was first this time.", !hasWon) << note;
        Close();
    }
}

/// With all that the first one had: its rules, its stake and its screen.
TEST_F(Results, LeadToAnotherMatch) {
    SitDown("TWO");
    sandbox::Account& me = *game.server.People().Find(Own());
    const auto room = [&] { return game.server.FindMatch(me)->Room(); };
    const std::int32_t first = room()->id;
    Open(Result(Own(), false), {});
    ASSERT_TRUE(game.Tap("Again"));
    EXPECT_FALSE(game.Tap("Lobby")) << "the server is being asked";
    ASSERT_TRUE(game.Until([&] { return room()->id != first; }));
    EXPECT_EQ(room()->variables.GetObject("r").GetString("mode"), "tandrelLudo");
    ASSERT_TRUE(game.Until([&] { return !KestrowLib::Traveler::IsTraveling() && !Shown(); }, 30));
    EXPECT_TRUE(game.IsIn("GameScene"));
    const auto hasBegun = [&] {
        return game.server.FindMatch(me)->TheMatch().Current().state != sandbox::rules::State::NewGame;
    };
    EXPECT_TRUE(game.Until(hasBegun, 20)) << "the new board is ready, too";
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(Results, ShowWhoIsShortOfCoinsWhereTheyAre) {
    SitDown("TWO");
    game.server.People().Find(Own())->coins = 10;
    Open(Result(Own(), false), {});
    ASSERT_TRUE(game.Tap("Again"));
    EXPECT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupStore"); }));
    EXPECT_EQ(Shown(), 1);
    EXPECT_TRUE(CanLeave());
}

/// The seat that they have paid for is of the match before.
TEST_F(Results, CallNobodyToAMatchThatThePlayerCantPay) {
    SitDown("TWO");
    LetOpponentLeave();
    ASSERT_TRUE(game.Until([this] { return Shown() == 1; }));
    auto& client = *KestrowLib::GameClient::Get();
    EXPECT_TRUE(client.Rooms().RequestInvite({"bruno"}));
    client.Player().UserVariables.Coins = 3;
    EXPECT_FALSE(client.Rooms().RequestInvite({"bruno"}));
}

/// The app is in the background for a moment, and then for so long that the player has to log in anew.
TEST_F(Results, StayUntilThePlayerHasReadThem) {
    SitDown("TWO");
    LetOpponentLeave();
    ASSERT_TRUE(game.Until([&] { return Shown() == 1; }, 5));
    game.app->Pause(true);
    game.app->Pause(false);
    game.Run(3);
    EXPECT_EQ(Shown(), 1);

    LoseLine(10);
    ASSERT_TRUE(game.ComesBack());
    ASSERT_TRUE(game.Until([&] {
        const auto room = game.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom();
        return room && !room->isGame;
    }));
    game.Run(3);
    EXPECT_EQ(Shown(), 1) << "though the server has put the player into the lobby";
    EXPECT_TRUE(game.Tap("Lobby"));
    EXPECT_TRUE(game.ComesToLobby());
}

TEST_F(Results, AwaitWhoComesBackToAMatchThatHasEnded) {
    SitDown("TWO");
    sandbox::MatchRoom& match = StartedMatch();
    game.app->Pause(true);
    const auto clock = game.server.Options().clock;
    auto away = std::chrono::milliseconds(0);
    game.server.Options().clock = [&] { return clock() + away; };
    for (; !match.TheMatch().HasEnded(); away += std::chrono::seconds(1)) game.server.Update();
    game.app->Pause(false);
    EXPECT_TRUE(game.Until([&] { return Shown() == 1; }, 20));
    EXPECT_TRUE(game.IsIn("GameScene"));
}

TEST_F(Results, ComeForWhoDidNotSeeTheOpponentLeave) {
    SitDown("TWO");
    StartedMatch();
    LoseLine(5);
    LetOpponentLeave();
    ASSERT_TRUE(game.ComesBack());
    ASSERT_TRUE(game.Until([&] { return Shown() == 1; }, 20));
    EXPECT_TRUE(Part("Win").IsActive());
}

TEST_F(Results, PutTheRewardsWhereTheyFit) {
    SitDown("TWO");
    using enum Currency;
    const auto many = [](int count) {
        std::vector<EndGameReward> rewards{Reward(Coins, 100)};
        for (int i = 1; i < count; ++i) rewards.push_back(Reward(Generic3, i));
        return rewards;
    };
    struct {
        std::vector<EndGameReward> rewards;
        std::vector<std::string> top, line;
        std::size_t scrolled = 0;
    } const cases[] = {
        {{}, {}, {}},
        {{Reward(Points, 10), Reward(Coins, 100), Reward(Trophies, 3)}, {"3", "100", "10"}, {}},
        {{Reward(Points, 10), Reward(Lives, 1), Reward(Trophies, 3)}, {"1", "3", "10"}, {}},
        {{Reward(Coins, 100), Reward(Points, 0), Reward(Trophies, 3)}, {"3", "100"}, {}},
        {{Reward(Coins, 100), Reward(Coins, 50), Reward(Coins, 0)}, {"50", "100"}, {}},
        {many(4), {"2", "100", "1"}, {"3"}},
        {many(8), {"2", "100", "1"}, {"3", "4", "5", "6", "7"}},
        {many(9), {}, {}, 6},
    };
    for (const auto& [rewards, top, line, scrolled] : cases) {
        Open(Result(Own(), true), rewards);
        EXPECT_EQ(Texts("Rewards/Top", "Amount"), top) << rewards.size();
        EXPECT_EQ(Texts("Rewards/Line", "Amount"), line) << rewards.size();
        EXPECT_EQ(Texts("ManyRewards/Content/Grid", "Amount").size(), scrolled) << rewards.size();
        Close();
    }
}

TEST_F(Results, ShowWhoHasWonTogether) {
    seats = 4;
    SitDown("PAIRS");
    auto players = Seats();
    std::erase_if(players, [this](const auto& player) { return player.KestrowId == Own(); });
    // The partner has won with the player, whatever the own entry says.
    const MatchResult partner = Result(players[1].KestrowId, false);
    Open(Result(Own(), true), {}, {Result(players[0].KestrowId, false), partner, Result(players[2].KestrowId, false)},
         partner);
    EXPECT_THAT(Texts("Winners", "Name"), ElementsAre(testing::_, players[1].NickName));
    EXPECT_THAT(Texts("Losers", "Name"), ElementsAre(players[0].NickName, players[2].NickName));
    EXPECT_TRUE(Part("Winners/Player1/Portrait/TeamA").IsActive());
    EXPECT_TRUE(Part("Losers/Player1/Portrait/TeamB").IsActive());
    EXPECT_FALSE(Part("Losers/Player1/Portrait/TeamA").IsActive());
}

TEST_F(Results, CountWhatWasAddedWhileThePlayerLooks) {
    SitDown("TWO");
    MatchResult won = Result(Own(), true);
    won.Rewards.emplace_back();
    won.Rewards.back().ParsedCurrency = Currency::Coins;
    won.Rewards.back().Total = 120;
    Open(won, {Reward(Currency::Coins, 100, 20, "PET_COINS")});
    EXPECT_TRUE(game.Until([&] { return Texts("Rewards/Top", "Amount").front() == "120"; }, 6));
    game.Run(0.5);
    EXPECT_FALSE(Part("Rewards/Top/Center/Bonus").IsActive());

    ASSERT_TRUE(game.Tap("Double"));
    EXPECT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupDoubleOrNothing"); }));
    EXPECT_FALSE(Part("Win/Double").IsActive()) << "once a match";
    KestrowLib::IPopups::Current().Close("PopupDoubleOrNothing");
    Close();
    Open(Result(Own(), true), {});
    EXPECT_FALSE(Part("Win/Double").IsActive()) << "there is nothing to double";
}

/// The wheel for double or nothing tells first, unless the answer comes after it has closed.
TEST_F(Results, ShowWhatHasBecomeOfTheWinnings) {
    SitDown("TWO");
    LetOpponentLeave();
    ASSERT_TRUE(game.Until([&] { return Shown() == 1; }));
    const auto coins = [this] { return Part("Rewards/Top/Center/Amount").Get<engine::TextRenderer>()->Text(); };
    const auto prize = [this] {
        const auto& shown = Part("Winners/Player1/Prize");
        return shown.IsActive() ? shown.FindChild("Amount")->Get<engine::TextRenderer>()->Text() : "";
    };
    const auto tell = [this](std::int64_t winnings) {
        auto& network = game.server.Network();
        network.Send(*network.FindUser(KestrowLib::IGameClient::Current().MySelf()->name), "doubleOrNothing.execute",
                     {{"result", winnings > 0}, {"winl", winnings}, {"nextWinl", winnings}},
                     game.server.FindMatch(*game.server.People().Find(Own()))->Room());
        game.Run(3);
    };
    ASSERT_TRUE(CanLeave());
    ASSERT_TRUE(game.Tap("Double"));
    ASSERT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupDoubleOrNothing"); }));
    tell(400);
    EXPECT_EQ(coins(), "200");
    EXPECT_EQ(prize(), "200");
    KestrowLib::IPopups::Current().Close("PopupDoubleOrNothing");
    game.Run(3);
    EXPECT_EQ(coins(), "400");
    EXPECT_EQ(prize(), "400");
    tell(0);
    EXPECT_EQ(coins(), "0");
    EXPECT_EQ(prize(), "");
}

TEST_F(Results, CountWhatThePetHasAddedOnceItHasFlownThere) {
    SitDown("TWO");
    const auto& pets = game.Get<Domain::Pets::IPetsRxDataBase>();
    ASSERT_TRUE(game.Until([&] { return pets.CurrentPet().has_value(); }));
    Open(Result(Own(), true), {Reward(Currency::Coins, 100, 20, "PET_COINS")});
    EXPECT_TRUE(CanLeave());
    EXPECT_TRUE(Part("PetBoost/Boost/Pet").IsActiveInHierarchy());
    EXPECT_TRUE(game.Until([&] { return Texts("Rewards/Top", "Amount").front() == "120"; }, 6));
    EXPECT_FALSE(Part("PetBoost/Boost/Pet").IsActiveInHierarchy());
}

TEST_F(Results, CountWhatWasAddedBeforeTheyGo) {
    for (const char* bonus : {"PET_COINS", "EVENT"}) {
        SitDown("TWO");
        refusedExits = 1;
        Open(Result(Own(), true), {Reward(Currency::Coins, 100, 20, bonus)});
        EXPECT_THAT(Texts("Rewards/Top", "Amount"), ElementsAre("100"));
        EXPECT_TRUE(game.Tap("Lobby"));
        EXPECT_EQ(refusedExits, 1) << "it counts first";
        EXPECT_TRUE(game.Until([&] { return refusedExits == 0; }, 3)) << bonus;
        EXPECT_THAT(Texts("Rewards/Top", "Amount"), ElementsAre("120"));
        EXPECT_EQ(Part("Rewards/Top/Center/Pet").Transform().LocalScale().x, bonus == std::string("EVENT") ? 0 : 1)
            << "the pet stands beside what it has added";
        // Nothing is left to count for the second try.
        EXPECT_TRUE(CanLeave());
        EXPECT_TRUE(game.Tap("Lobby"));
        EXPECT_TRUE(game.ComesToLobby());
    }
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
