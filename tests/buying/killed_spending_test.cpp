#include <gtest/gtest.h>

#include <ostream>

#include "client/features/battle_pass/season/battle_pass_service.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/lobby/doors.h"
#include "client/servers/net/requests/requests.h"
#include "sandbox/battle_pass/battle_pass.h"
#include "sandbox/buying/store.h"
#include "tests/support/ledger.h"
#include "tests/support/possessions.h"
#include "tests/support/started_game.h"

namespace {

using namespace KestrowLib;
using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;
using Tournaments::TournamentManager;

/// Somebody who can pay for everything.
class RichGame : public test_support::StartedGame {
public:
    sandbox::Account& Account() { return backend.Players().AccountOf(backend.Players().Find("guest of the test")); }
    /// The servers go on without the game. It comes back to where they have the player, and from there to the lobby.
    bool StartsAgain() {
        Kill();
        PassTime(2);
        Start();
        if (!Until([this] { return IsConnected() && (IsIn("LobbyScene") || IsIn("GameScene")); }, 30)) return false;
        if (IsIn("GameScene")) GameRequests::RequestExitRoom(false);
        return Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
    }
    /// Once what was on its way has come.
    std::vector<std::string> Disagreements() {
        test_support::Possessions possessions(*this);
        std::vector<std::string> found = possessions.FindDisagreements();
        for (int i = 0; i < 10 && !found.empty(); ++i) {
            Run(2);
            found = possessions.FindDisagreements();
        }
        return found;
    }
};

/// Something that is paid for by a touch.
struct Expense {
    const char* name;
    const char* call;  ///< by which the servers hear of it
    std::function<bool(RichGame&)> pay;
    std::function<bool(RichGame&)> isKnown = [](RichGame&) { return true; };  ///< what was paid for, besides goods

    friend std::ostream& operator<<(std::ostream& stream, const Expense& expense) { return stream << expense.name; }
};

bool AnswersQuestion(RichGame& game) {
    Doors::Current().Open("quiz");
    return game.Until([&] { return game.Tap("Answer0") || (game.Tap("ButtonContinue") && false); }, 20);
}

const Expense Expenses[] = {
    {.name = "Reels",
     .call = "/minislots",
     .pay = [](RichGame& game) { return Doors::Current().Open("slots") && game.Press("ButtonSpinStop"); }},
    {.name = "Questions", .call = "/quiz/answer", .pay = AnswersQuestion},
    {.name = "Pets",
     .call = "/level-up",
     .pay = [](RichGame& game) { return game.Press("Pets") && game.Press("Raise"); }},
    {.name = "StepsOfTheSeason",
     .call = "/path/unlock",
     .pay = [](RichGame& game) { return game.Press("SeasonPass") && game.Press("Unlock"); },
     .isKnown =
         [](RichGame& game) {
             const auto* const known = BattlePassService::Get().Status();
             const auto& record = game.backend.Players().Find("guest of the test");
             const auto* const way = record.more["battle_pass"].If<engine::Table>();
             return known && way && (*way)["milestone"].ToInt64() == known->User().CurrentMilestone;
         }},
    {.name = "Cups",
     .call = "tournament.join",
     .pay =
         [](RichGame& game) {
             if (!game.Until([] { return TournamentManager::Get().HasNext(); })) return false;
             if (TournamentManager::Get().OwnStanding().joined) return true;  // the last try was in time
             return Doors::Current().Open("cup") && game.Press("Register");
         },
     .isKnown =
         [](RichGame& game) {
             return TournamentManager::Get().HasNext() &&
                    TournamentManager::Get().OwnStanding().joined == (game.Account().cupFee > 0);
         }},
    {.name = "Tables",
     .call = "room.play",
     .pay =
         [](RichGame& game) {
             game.SitDown();
             return true;
         }},
    {.name = "WinsStakedAgain",
     .call = "doubleOrNothing.execute",
     .pay =
         [](RichGame& game) {
             game.SitDown();
             const auto plays = [&] { return game.IsIn("GameScene") && game.server.FindMatch(game.Account()); };
             if (!game.Until(plays, 20)) return false;
             game.Run(5);
             game.server.FindMatch(game.Account())->LetBotLeave();
             return game.Press("Double") && game.Press("ButtonPlay");
         }},
    {.name = "ColoursOfTheChat",
     .call = "",  // a page of the web takes the money, and the game may not live to see it
     .pay =
         [](RichGame& game) {
             sandbox::Store& store = game.backend.Store();
             store.Deliver(game.Account().id, store.FindPack("rudivirod.words.1"), "the only order");
             return true;
         },
     .isKnown =
         [](RichGame& game) {
             const auto colours = ChatSettings::LoadColorPresets();
             game.Until([&] { return colours.IsDone(); });
             return ChatSettings::ChatColorPresets().size() == 2;
         }},
};

class KilledSpendingTest : public testing::TestWithParam<Expense> {};

/// Whatever was carried out is what the game shows at its next start.
TEST_P(KilledSpendingTest, LeavesThePlayerWithWhatTheServersKnow) {
    const Expense& expense = GetParam();
    RichGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Account().coins = game.Account().petExperience = 1'000'000;
    game.Account().credits = 10'000;
    const test_support::Ledger ledger(game.server, game.backend);
    for (const int frames : {0, 1, 2, 4, 40}) {
        ASSERT_TRUE(expense.pay(game)) << frames;
        game.Run(0.02 * frames);
        ASSERT_TRUE(game.StartsAgain()) << frames;
    }
    const auto isPayment = [&](const auto& asked) { return asked.first.find(expense.call) != std::string::npos; };
    EXPECT_TRUE(std::ranges::any_of(ledger.Asked(), isPayment)) << "each time it ended too early";
    EXPECT_EQ(game.Disagreements(), std::vector<std::string>());
    EXPECT_TRUE(game.Until([&] { return expense.isKnown(game); }));
}
INSTANTIATE_TEST_SUITE_P(, KilledSpendingTest, testing::ValuesIn(Expenses),
                         [](const auto& expense) { return std::string(expense.param.name); });

}  // namespace
