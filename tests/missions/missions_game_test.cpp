#include <gmock/gmock.h>

#include "client/base/core/extensions/compression_helper.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/features/buying/counters/currency_updater.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/features/minigames/play/placed_bet.h"
#include "client/features/missions/daily/daily_missions_popup.h"
#include "client/features/missions/notices/mission_notices.h"
#include "client/features/missions/progress/mission_progression.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/screens/content/texts/locales.h"
#include "client/screens/legacy_ui/menus/widget_toast.h"
#include "client/servers/settings/user_settings_manager.h"
#include "engine/data/json.h"
#include "engine/render/text_renderer.h"
#include "sandbox/backend/json_reading.h"
#include "tests/support/files.h"
#include "tests/support/started_game.h"
#include "tests/support/unsafe_disk.h"

namespace {

using namespace KestrowLib;
using namespace std::chrono_literals;
using Quests::DecisionPointType;
using sandbox::CallMishap;
using testing::ElementsAre;
using testing::SizeIs;

/// The whole game with the sandbox's missions.
class MissionsGame : public test_support::StartedGame {
public:
    using StartedGame::StartedGame;
    bool ComesToMissions() {
        return ComesToLobby() && Until([this] { return !Missions().empty(); });
    }
    /// "Play 2 matches 1/2", and "!" for one whose reward waits.
    static std::vector<std::string> Missions() {
        std::vector<std::string> missions;
        for (const auto& mission : MissionsManager::Get().Missions().GetListUserMissions(DecisionPointType::DAILY)) {
            const auto events = TandrelRudivirod::Domain::DailyMissions::MissionEvents::Of(*mission);
            const bool isCompleted = mission->Status() == Quests::UserMission::MissionStatus::Completed;
            missions.push_back(
                mission->Mission.Translated.Description +
                (isCompleted ? "!" : " " + std::to_string(events.achieved) + "/" + std::to_string(events.needed)));
        }
        return missions;
    }
    static Quests::UserMissionPtr Find(const std::string& uid) {
        return MissionsManager::Get().Missions().GetUserMissionByUid(uid);
    }
    bool Shows(const std::vector<std::string>& missions) {
        return Until([&] { return Missions() == missions; }, 5);
    }
    void EndMatch(bool hasWon = false) {
        for (const auto& hear : server.Options().matchEnded) hear(Account(), hasWon);
    }
    sandbox::Account& Account() { return *server.People().Find(IGameClient::Current().GetPlayerKestrowId()); }
    /// What the player's devices have stored at the backend.
    engine::Table& Settings() {
        auto& player = *backend.Players().FindByAccount(IGameClient::Current().GetPlayerKestrowId());
        return sandbox::Kept(player.settings, "1/rudivirod");
    }
    void Wait(double seconds) { Run(seconds); }
};

TEST(MissionsGameTest, PaysOnceWhatThePlayerHasDone) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    EXPECT_THAT(game.Missions(), ElementsAre("Play 2 matches 0/2", "Capture a pawn 0/1", "Win a match 0/1"));
    game.EndMatch();
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match 0/1"}));
    game.EndMatch();
    for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
    EXPECT_TRUE(game.Shows({"Play 2 matches!", "Capture a pawn!", "Win a match 0/1"}));

    const std::int64_t coins = game.Account().coins;
    const auto mission = game.Find("play_two");
    // The first answer is lost on its way.
    game.backend.Faults().Set("/web/missions/collect/*", {.kind = CallMishap::Kind::Cut, .bytes = 10}, 1);
    const auto lost = MissionsManager::Get().CollectMissionRewards(mission);
    ASSERT_TRUE(game.Until([&] { return lost.IsDone(); }));
    EXPECT_FALSE(lost.Result());
    const auto again = MissionsManager::Get().CollectMissionRewards(mission);
    const auto twice = MissionsManager::Get().CollectMissionRewards(mission);
    ASSERT_TRUE(game.Until([&] { return again.IsDone() && twice.IsDone(); }));
    EXPECT_EQ(game.Account().coins, coins + 50);
    EXPECT_THAT(game.Missions(), ElementsAre("Capture a pawn!", "Win a match 0/1"));
}

TEST(MissionsGameTest, PayIntoTheCountersWhileTheirWindowIsOpenAndTellNothingThatItHasShown) {
    using TandrelRudivirod::Presentation::Ui::Currencies::CurrencyUpdater;
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    const auto countNotices = [&] { return game.app->Scenes().FindAll<MissionNotificationProgressWidget>().size(); };
    const auto counted = [&] {
        return game.app->Scenes().FindFirst<CurrencyUpdater>()->LastAmount(CurrencyType::Coins);
    };
    game.Wait(1);
    ASSERT_TRUE(Doors::Current().Open("missions"));
    game.Wait(1);
    game.EndMatch();
    game.EndMatch();
    EXPECT_TRUE(game.Shows({"Play 2 matches!", "Capture a pawn 0/1", "Win a match 0/1"}));
    const std::int64_t coins = counted();
    ASSERT_TRUE(game.Tap("Collect"));
    EXPECT_TRUE(game.Until([&] { return counted() == coins + 50; }, 2));
    EXPECT_EQ(countNotices(), 0u);
    // Paid as well, only nobody hears it.
    for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
    EXPECT_TRUE(game.Shows({"Capture a pawn!", "Win a match 0/1"}));
    game.backend.Faults().Set("/web/missions/collect/*", {.kind = CallMishap::Kind::Cut, .bytes = 10}, 1);
    ASSERT_TRUE(game.Tap("Collect"));
    EXPECT_TRUE(game.Until([&] { return counted() == coins + 130; }, 5));
    game.Wait(2);
    EXPECT_TRUE(game.app->Scenes().FindAll<WidgetToast>().empty()) << "nothing has failed";
    ASSERT_TRUE(game.Tap("Close"));
    game.Wait(2);
    EXPECT_EQ(countNotices(), 0u) << "the window has told it";
    game.EndMatch(true);
    EXPECT_TRUE(game.Until([&] { return countNotices() == 1; }, 3));
}

TEST(MissionsGameTest, TellLaterWhatHappensWhileAWheelTurns) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    {
        const Minigames::PlacedBet wheelThatTurns;
        for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
        game.Wait(1);
        EXPECT_THAT(game.Missions(), testing::Contains("Capture a pawn 0/1"));
    }
    EXPECT_TRUE(game.Shows({"Play 2 matches 0/2", "Capture a pawn!", "Win a match 0/1"}));
}

/// The second pawn was captured before the backend had counted the first.
TEST(MissionsGameTest, TellOfNoMoreThanWasAskedFor) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.Wait(1);
    for (int i = 0; i < 2; ++i)
        for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
    ASSERT_TRUE(game.Shows({"Play 2 matches 0/2", "Capture a pawn!", "Win a match 0/1"}));
    const auto notice = [&] { return game.app->Scenes().FindFirst<MissionNotificationProgressWidget>(); };
    ASSERT_TRUE(game.Until([&] { return notice(); }) && game.Until([&] { return !notice(); }));
    {
        const Minigames::PlacedBet wheelThatTurns;
        MissionsManager::Get().RequestMissions(DecisionPointType::DAILY);
        game.Wait(1);
    }
    ASSERT_TRUE(game.Until([&] { return notice(); }));
    EXPECT_EQ(notice()->Data().ProgressAfter, notice()->Data().TotalElements);
}

TEST(MissionsGameTest, TellsTheBackendUntilItKnowsAndCountsEachRound) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    // So that the next ones come. The first answer is lost on its way.
    game.backend.Faults().Set("/web/missions/cancel/*", {.kind = CallMishap::Kind::Dropped}, 1);
    for (const char* const uid : {"play_two", "capture_one"}) {
        const auto change = MissionsManager::Get().CancelMission(game.Find(uid));
        ASSERT_TRUE(game.Until([&] { return change.IsDone(); }));
    }
    ASSERT_TRUE(game.Shows({"Win a match 0/1", "Capture 3 pawns 0/3", "Play a match of Ludo 0/1"}));
    const auto refused = MissionsManager::Get().CancelMission(game.Find("win_one"));
    ASSERT_TRUE(game.Until([&] { return refused.IsDone(); }));
    EXPECT_FALSE(refused.Result()) << "twice a period";

    game.backend.Faults().Set("/web/missions/status/*", {.kind = CallMishap::Kind::Refused, .status = 500}, 2);
    game.EndMatch(true);
    game.Wait(6);
    EXPECT_THAT(game.Missions(), ElementsAre("Win a match 1/1", "Capture 3 pawns 0/3", "Play a match of Ludo 0/1"));
    game.Wait(31);
    EXPECT_THAT(game.Missions(), ElementsAre("Win a match!", "Capture 3 pawns 0/3", "Play a match of Ludo 0/1"));
}

/// What was on its way when they logged out came to nobody.
TEST(MissionsGameTest, TellsTheBackendAgainWhenThePlayerComesBack) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    const auto logInAnew = [&] {
        IConnectionStateService::Current().FullDisconnect(false);
        if (!game.Until([&] { return game.IsIn("LoginScene"); })) return false;
        game.Wait(0.5);
        if (!game.Tap("Facebook") || !game.Until([&] { return !game.player->question.empty(); })) return false;
        game.player->Answer(0);
        return game.ComesToMissions();
    };
    ASSERT_TRUE(logInAnew());
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    game.backend.Faults().Set("/web/missions/status/*", {.kind = CallMishap::Kind::Refused, .delay = 3s}, 1);
    game.EndMatch(true);
    game.Wait(1);
    ASSERT_TRUE(logInAnew());
    ASSERT_EQ(IGameClient::Current().GetPlayerKestrowId(), player);
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match!"}));
}

/// The reward of a mission that nobody was told of would be lost with the period.
TEST(MissionsGameTest, TellsTheBackendHoweverLongItIsInTrouble) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.backend.Faults().Set("/web/missions/status/*", {.kind = CallMishap::Kind::Refused, .status = 503});
    game.EndMatch(true);
    game.Wait(1);
    const auto passMinutes = [&](int minutes) {
        for (int second = 0; second < minutes * 60; ++second) {
            game.ServeAll();
            game.app.Step(1, 1);
        }
    };
    passMinutes(5);
    EXPECT_THAT(game.Missions(), ElementsAre("Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match 1/1"));
    game.backend.Faults().Clear();
    passMinutes(2);
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match!"}));
}

TEST(MissionsGameTest, AreTrueAsSoonAsThePlayerLooksAtThemAfterTrouble) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.backend.Faults().Set("/web/missions/status/*", {.kind = CallMishap::Kind::Dropped});
    game.EndMatch(true);
    game.Wait(40);  // the next try is two minutes away
    game.backend.Faults().Clear();
    ASSERT_TRUE(Doors::Current().Open("missions"));
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match!"}));
}

/// The backend has counted the first one, and the program ends before it hears so.
TEST(MissionsGameTest, CountTheNextRoundThoughNobodyHeardOfTheOneBefore) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    auto& player = *game.backend.Players().FindByAccount(IGameClient::Current().GetPlayerKestrowId());
    engine::Table& daily = sandbox::Kept(sandbox::Kept(player.more, "missions"), "DAILY");
    sandbox::Kept<engine::ValueList>(daily, "list").back().If<engine::Table>()->Set("uid", "win_two");
    const auto startAnew = [&game] {
        game.Kill();
        game.Start();
        return game.ComesToMissions();
    };
    ASSERT_TRUE(startAnew());
    game.backend.Faults().Set("/web/missions/status/*", {.kind = CallMishap::Kind::Dropped}, 1);
    game.EndMatch(true);
    game.Wait(0.3);
    ASSERT_TRUE(startAnew());
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win 2 matches 1/2"}));
    game.EndMatch(true);
    EXPECT_TRUE(game.Shows({"Play 2 matches!", "Capture a pawn 0/1", "Win 2 matches!"}));
}

TEST(MissionsGameTest, CountMatchesThatEndWithoutThePlayer) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    sandbox::Account& account = game.Account();
    game.Kill();
    constexpr double UntilTheServerNotices = 30;
    game.Wait(UntilTheServerNotices);
    for (const auto& hear : game.server.Options().matchEnded) hear(account, true);
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match!"}));
}

/// The servers may end before anything else is worth saving.
TEST(MissionsGameTest, CountMatchesThatNobodyHasHeardOfWhenTheServersStartAnew) {
    const test_support::TemporaryFolder folder;
    MissionsGame game(true, {.playersFile = folder / "players.json"});
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    const std::int64_t id = game.Account().id;
    game.EndMatch();
    game.PassTime(1);
    game.Kill();
    game.PassTime(30);
    sandbox::Accounts accounts;
    sandbox::PlayerRecords kept(accounts, folder / "players.json");
    const engine::Table& missions = sandbox::TableOf(std::as_const(kept.FindByAccount(id)->more)["missions"]);
    EXPECT_THAT(sandbox::ListIn(missions, "missed"), SizeIs(1));
}

/// Be it that the player takes up the old line in time, or has to log in anew; and that the line is closed, or falls
/// silent without a word.
TEST(MissionsGameTest, CountMatchesThatEndWhileTheLineIsBroken) {
    struct Case {
        bool isClosed;
        double secondsBefore, secondsAfter;
    };
    for (const auto& [isClosed, secondsBefore, secondsAfter] :
         {Case{true, 1, 1}, Case{true, 1, 14}, Case{false, 1, 39}, Case{false, 29, 5}}) {
        SCOPED_TRACE(testing::Message() << isClosed << " " << secondsBefore << " " << secondsAfter);
        MissionsGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToMissions());
        sandbox::Account& account = game.Account();
        auto& network = game.server.Network();
        if (isClosed) {
            network.faults.refusesConnections = true;
            network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
        } else {
            network.faults.isStalled = true;
            network.faults.delay = [](const auto&, const auto&) { return std::nullopt; };
        }
        game.Wait(secondsBefore);
        for (const auto& hear : game.server.Options().matchEnded) hear(account, true);
        game.Wait(secondsAfter);
        network.faults = {};
        ASSERT_TRUE(game.ComesBack());
        game.Wait(2);
        EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match!"}));
    }
}

TEST(MissionsGameTest, AreCalledAsInTheLanguageThatIsChosen) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    for (const char* const uid : {"play_two", "capture_one", "win_one"})  // the backend has no newer version of them
        game.Find(uid)->Mission.Timestamp = std::numeric_limits<std::int64_t>::max();
    Locales::Instance().ReloadLocales("es_VE");
    EXPECT_TRUE(game.Shows({"Juega 2 partidas 0/2", "Captura una ficha 0/1", "Gana una partida 0/1"}));
}

/// Of several quests at once the player sees only when all are done. The device has to know before.
TEST(MissionsGameTest, KeepsAtOnceWhatCountsForOneQuestOfSeveral) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    const auto mission = game.Find("play_two");
    Quests::Quest look;
    look.FromHash(*engine::ParseJsonTable(R"({"uid": "look_at_pets", "root": {"transitions": [
        {"evaluators": [{"atoms": [{"uid": "tutorial.selectpetscreen"}], "amount": 2}]}]}})"));
    mission->Mission.ParallelQuests.push_back(look);
    game.Wait(0.5);
    using Progressions = Quests::UserMissionsProgressionSettings;
    Progressions::AddUserMissionProgressionIfNeeded(*mission, DecisionPointType::DAILY);

    using namespace TandrelRudivirod::Presentation;
    const int waits = test_support::UnsafeDisk::Waits();
    game.Get<Kestrow::SDK::React::ISignalBus>().Publish(OpenTabSignal{.TabType = LobbyTab::Pets});
    EXPECT_TRUE(game.Until([&] {
        return Progressions::Find(mission->Id)->UserQuestsProgression.at(1).Progression.size() == 1;
    })) << "also for those who need no tutorial";
    EXPECT_EQ(test_support::UnsafeDisk::Waits(), waits) << "while players are led, each of their taps counts";
    game.EndMatch();
    ASSERT_TRUE(game.Until(
        [&] { return Progressions::Find(mission->Id)->UserQuestsProgression.at(0).Progression.size() == 1; }));
    game.Kill();
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    EXPECT_EQ(game.Missions().front(), "Play 2 matches 1/2");
}

/// It knows one of today's missions, and of its quest the name.
TEST(MissionsGameTest, CountOnWhenTheCopyOfAnotherDeviceComesAfterThem) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.EndMatch();
    ASSERT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match 0/1"}));
    game.Wait(1);  // the backend has this device's copy
    std::string copy = R"({"metadata": {"nounce": 400}, "missions": {"userMissionsProgression": {"ID":
        {"userquestsprogression": [{"quest": {"uid": "play_two"}}]}}}})";
    copy.replace(copy.find("ID"), 2, std::to_string(game.Find("play_two")->Id));
    game.Settings().Set("missions#2", Kestrow::SDK::Compression::CompressionHelper::Compress(copy));
    game.backend.Faults().Set("/web/user/config/*", {.delay = 6s});  // nobody waits so long for it
    game.Get<IUserSettingsManager>().SyncSettings(SyncSettingsState::CompleteSync);
    game.Wait(6);
    EXPECT_TRUE(game.Shows({"Play 2 matches 0/2", "Capture a pawn 0/1", "Win a match 0/1"}));
    game.EndMatch(true);
    EXPECT_TRUE(game.Shows({"Play 2 matches 1/2", "Capture a pawn 0/1", "Win a match!"}));
}

/// The new one lies below the finger at once.
TEST(MissionsGameTest, ChangesOneForADoubleTap) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    int changes = 0;
    game.backend.Options().log = [&](const std::string& call) {
        changes += call.find("/missions/cancel/") != call.npos;
    };
    Doors::Current().Open("missions");
    game.Wait(2);
    const engine::SceneObject* const button = game.app->Scenes().FindObject("InProgress/Change");
    ASSERT_TRUE(button);
    game.TapTwice(*button);
    EXPECT_EQ(changes, 1);
}

TEST(MissionsGameTest, LearnsOfAChangeWhoseAnswerGotLost) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.backend.Faults().Set("/web/missions/cancel/*", {.kind = CallMishap::Kind::Cut, .bytes = 10}, 1);
    game.backend.Faults().Set("/web/missions/decisionPoint/DAILY", {.kind = CallMishap::Kind::Refused, .status = 503},
                              2);
    const auto change = MissionsManager::Get().CancelMission(game.Find("play_two"));
    ASSERT_TRUE(game.Until([&] { return change.IsDone(); }));
    EXPECT_TRUE(game.Until([&] { return !game.Find("play_two"); }, 60));
}

/// Whoever taps again and again doesn't wait the longer for it.
TEST(MissionsGameTest, LearnsSoonOfWhatWasTriedSeveralTimes) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    constexpr int Taps = 3;
    game.backend.Faults().Set("/web/missions/cancel/*", {.kind = CallMishap::Kind::Cut, .bytes = 10}, Taps);
    game.backend.Faults().Set("/web/missions/decisionPoint/DAILY", {.kind = CallMishap::Kind::Refused, .status = 503},
                              Taps);
    for (int i = 0; i < Taps; ++i) {
        const auto change = MissionsManager::Get().CancelMission(game.Find("play_two"));
        ASSERT_TRUE(game.Until([&] { return change.IsDone(); }));
        game.Wait(0.5);
    }
    EXPECT_TRUE(game.Until([&] { return !game.Find("play_two"); }, 10));
}

TEST(MissionsGameTest, DoesntBringBackWhatThePlayerHasChangedWhileAnAnswerWasOnItsWay) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.backend.Faults().Set("/web/missions/decisionPoint/DAILY", {.delay = 2s}, 1);
    const auto request = MissionsManager::Get().RequestMissions(DecisionPointType::DAILY);
    game.Wait(0.5);
    const auto change = MissionsManager::Get().CancelMission(game.Find("play_two"));
    ASSERT_TRUE(game.Until([&] { return change.IsDone(); }, 1));
    ASSERT_TRUE(game.Until([&] { return request.IsDone(); }));
    EXPECT_FALSE(game.Find("play_two"));
}

TEST(MissionsGameTest, RenewsThemWhenTheirTimeIsOver) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    const auto left = MissionsManager::Get().GetRemainingTimeForNextPeriodInSeconds(DecisionPointType::DAILY);
    EXPECT_NEAR(left.value_or(0), 72000, 5) << "by the server's clock, whatever the device thinks";
    game.backend.Faults().Set("/web/missions/decisionPoint/DAILY", {.kind = CallMishap::Kind::Refused, .status = 503},
                              1);
    game.server.Options().clockStart += 71'995'000;  // the game has slept
    game.app.wallClock->now += 71'995'000;
    game.backend.Faults().Set("/web/missions/status/*", {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
    for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
    using TandrelRudivirod::Domain::DailyMissions::GetDailyMissionsExpirationTime;
    EXPECT_TRUE(game.Until([] { return GetDailyMissionsExpirationTime() < 1; }, 12)) << "the clock runs down";
    EXPECT_TRUE(game.Until([&] { return game.Find("capture_three") != nullptr; }, 25));
    EXPECT_THAT(game.Missions(), testing::Contains("Capture a pawn!")) << "it was done in time, though nobody heard it";
    EXPECT_EQ(TandrelRudivirod::Domain::DailyMissions::DailyMissionsCacheProgress::Get().NewMissionsAmount(), 3);
    for (int i = 0; i < 3; ++i)
        for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
    ASSERT_TRUE(game.Until([&] { return testing::Value(game.Missions(), testing::Contains("Capture 3 pawns!")); }));
    EXPECT_EQ(Doors::Current().Badge("missions"), 4) << "one that is new and done is still one";
}

/// The last match of the evening has ended the last of them, and nobody has taken the rewards.
TEST(MissionsGameTest, BringADayOfNewOnesToWhoeverTakesTheRewardsOfTheDayBefore) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.EndMatch();
    game.EndMatch(true);
    for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
    ASSERT_TRUE(game.Shows({"Play 2 matches!", "Capture a pawn!", "Win a match!"}));
    game.Kill();
    game.PassTime(22 * 3600);  // they come a little earlier than the day before
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    for (const char* const uid : {"play_two", "capture_one", "win_one"}) {
        const auto payment = MissionsManager::Get().CollectMissionRewards(game.Find(uid));
        ASSERT_TRUE(game.Until([&] { return payment.IsDone(); }));
        EXPECT_TRUE(payment.Result()) << uid;
    }
    EXPECT_TRUE(game.Shows({"Capture 3 pawns 0/3", "Play a match of Ludo 0/1", "Invite 3 friends 0/3"}));
}

/// Also with a link, the way that everybody has; several screens offer one.
TEST(MissionsGameTest, CountFriendsWhoAreSentALink) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    game.Kill();
    game.PassTime(86'400);
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    ASSERT_TRUE(game.Shows({"Capture 3 pawns 0/3", "Play a match of Ludo 0/1", "Invite 3 friends 0/3"}));
    ASSERT_TRUE(Doors::Current().Open("invite"));
    ASSERT_TRUE(game.Press("invite_link"));
    EXPECT_TRUE(game.Shows({"Capture 3 pawns 0/3", "Play a match of Ludo 0/1", "Invite 3 friends 1/3"}));
    const auto isTold = [&] {
        const auto* const count = game.app->Scenes().FindObject("LabelBarProgress");
        return count && count->Get<engine::TextRenderer>()->Text() == "1/3";
    };
    EXPECT_TRUE(game.Until(isTold, 5));
    ASSERT_TRUE(Doors::Current().Open("freeCoins"));
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(game.Press("ButtonInviteFriends"));
    EXPECT_TRUE(game.Shows({"Capture 3 pawns 0/3", "Play a match of Ludo 0/1", "Invite 3 friends!"}));
}

TEST(MissionsGameTest, BringNewOnesEachDayHoweverManyRewardsWait) {
    MissionsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToMissions());
    const auto isOpen = [](const std::string& mission) { return !mission.ends_with("!"); };
    std::int64_t coins = 0;
    std::size_t most = 0;
    for (int day = 2; day <= 12; ++day) {
        for (int i = 0; i < 3; ++i)
            for (const auto& hear : game.server.Options().pawnCaptured) hear(game.Account());
        for (int i = 0; i < 2; ++i) game.EndMatch(true);
        game.Wait(2);
        coins = game.Account().coins;
        game.Kill();
        game.PassTime(86'400);
        game.Start();
        ASSERT_TRUE(game.ComesToMissions());
        EXPECT_EQ(std::ranges::count_if(game.Missions(), isOpen), 3) << "on day " << day;
        most = std::max(most, game.Missions().size());
    }
    EXPECT_LT(most, 25u) << "the list can still be read";
    EXPECT_GT(game.Account().coins, coins) << "and nothing is lost";
}

/// It opens with them when they come late, and without them when they don't come.
TEST(MissionsGameTest, KeepNobodyOutOfTheLobby) {
    const std::pair<CallMishap, double> mishaps[] = {{{.kind = CallMishap::Kind::Dropped}, 6},
                                                     {{.kind = CallMishap::Kind::Refused, .status = 500}, 6},
                                                     {{.kind = CallMishap::Kind::Cut}, 6},
                                                     {{.delay = 20s}, 16}};
    for (const auto& [mishap, latest] : mishaps) {
        MissionsGame game;
        game.backend.Faults().Set("/web/missions/*", mishap);
        game.Start();
        ASSERT_TRUE(game.ComesToLobby() || game.ComesToLobby()) << int(mishap.kind);
        EXPECT_LT(game.app->Clock().PreciseTime(), latest) << int(mishap.kind);
        game.backend.Faults().Clear();
        EXPECT_TRUE(game.Until([&] { return !game.Missions().empty(); }, 40)) << int(mishap.kind);
        game.Run(1);
        const auto* const clock = game.app->Scenes().FindObject("Missions/Clock");
        EXPECT_TRUE(clock && clock->IsActive()) << "the door tells when the next ones come";
    }
    MissionsGame game;
    game.backend.Faults().Set("/web/missions/*", {.delay = 3s});
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_FALSE(game.Missions().empty());
}

}  // namespace
