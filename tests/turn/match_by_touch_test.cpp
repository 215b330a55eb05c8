#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/match/model/providers/players_provider.h"
#include "engine/input/input.h"
#include "engine/render/text_renderer.h"
#include "tests/support/match_on_screen.h"

namespace TandrelRudivirod::Presentation {
namespace {

using testing::IsEmpty;

struct Purse {
    int credits;
    int reRolls;  ///< that they pay for
    bool isOfferedMore;
};

struct Store : KestrowLib::IStore {
    void OpenWithCurrency(KestrowLib::CurrencyType currency) override {
        isOpened |= currency == KestrowLib::CurrencyType::Credits;
    }
    bool isOpened = false;
};

class ReRoll : public testing::TestWithParam<Purse> {};

// The offer comes and goes with the rolls of a match. Whoever taps it pays and goes on with other dice, or is shown
// where credits can be had.
TEST_P(ReRoll, IsBoughtByTouch) {
    sandbox::GameServerOptions options{.botDelay = {}, .botPace = 0};
    options.tables["TWO"].rerollPrices = {10, 20};
    test_support::MatchOnScreen match(std::move(options));
    match.client.server.People().Find("ada")->credits = GetParam().credits;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Rudivirod);
    Store store;
    Store::SetCurrent(&store);

    int offers = 0, most = 0, atTheEnd = 0, deadButtons = 0;
    bool wasOffered = false;
    const auto playOn = [&] {
        if (match.player.isPlaying) {
            const auto* seat = match.client.Get<Domain::Providers::IPlayersProvider>().GetReRollInfo(
                match.client.Get<Domain::Providers::IPlayerStatusProvider>().GetLocalPlayerZone());
            if (seat) most = std::max(most, seat->CurrentReroll);
        }
        const auto* panel = match.Find("Front/Players/ReRoll/Panel");
        const bool isOffered = panel && panel->IsActiveInHierarchy();
        if (const auto* hint = match.Find("Front/Safe/Hint/Plate")) {
            const auto* dice = match.Find("Front/Players/Place0")->GetAllInTree<Dices::DiceRollManager>(true).front();
            deadButtons += hint->Get<engine::TapButton>()->IsInteractable() && !dice->CanRollDices() && !isOffered;
        }
        if (isOffered && !std::exchange(wasOffered, isOffered) && ++offers % 2 == 0) {
            panel->GetAllInTree<engine::TapButton>().front()->Tap();
        }
        wasOffered = isOffered;
        if (most < 2) atTheEnd = offers;
        match.TapEvery(20);
        return match.player.isFinished;
    };
    ASSERT_TRUE(match.client.Until(playOn, 7200));
    EXPECT_EQ(most, GetParam().reRolls);
    EXPECT_EQ(store.isOpened, GetParam().isOfferedMore);
    EXPECT_EQ(offers, atTheEnd) << "none when both have been bought";
    EXPECT_EQ(deadButtons, 0) << "dice that were paid for roll without a tap";
    EXPECT_EQ(match.player.absences, 0) << "no turn waits for an offer that isn't there";
    EXPECT_THAT(match.player.misplaced, IsEmpty());
    EXPECT_THAT(match.client.app.errors, IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Purses, ReRoll, testing::Values(Purse{100, 2, false}, Purse{25, 1, true}),
                         [](const auto& purse) { return std::to_string(purse.param.credits) + "Credits"; });

// The plate below the board is what most players tap first.
TEST(MatchHint, RollsTheDice) {
    test_support::MatchOnScreen match;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Rudivirod);
    const auto find = [&](const char* path) { return match.Find(path); };
    ASSERT_TRUE(match.client.Until([&] {
        const auto* plate = find("Front/Safe/Hint/Plate");
        return plate && plate->Get<engine::TapButton>()->IsInteractable();
    }));
    const auto* dice = find("Front/Players/Place0")->GetAllInTree<Dices::DiceRollManager>().front();
    ASSERT_TRUE(dice->CanRollDices());
    engine::TapButton& roll = *find("Front/Safe/Hint/Plate")->Get<engine::TapButton>();
    roll.Tap();
    EXPECT_FALSE(dice->CanRollDices());
    EXPECT_FALSE(roll.IsInteractable()) << "once for each roll";
}

// The dice and the words leave with the turn.
TEST(MatchHint, CanBeReadWhenNoPawnMoves) {
    test_support::MatchOnScreen match;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Ludo);
    const auto isSaid = [&] {
        const auto* text = match.Find("Front/Safe/Hint/Plate/Text");
        return text && text->Get<engine::TextRenderer>()->Text() == "A pawn leaves its nest with a\u00A06";
    };
    ASSERT_TRUE(match.client.Until(
        [&] {
            match.TapEvery(20);
            return isSaid();
        },
        600));
    match.client.Run(0.8);
    EXPECT_TRUE(isSaid());
}

TEST(ExitQuestion, KeepsAPlayerWhoMeantToStay) {
    test_support::MatchOnScreen match;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Ludo);
    const auto tap = [&](const char* path) { match.Find(path)->Get<engine::TapButton>()->Tap(); };
    ASSERT_TRUE(match.client.Until([&] { return match.player.isPlaying; }));
    match.AskToLeave();
    match.client.Run(1);
    EXPECT_FALSE(match.IsInFront());
    tap("Front/ExitQuestion/Panel/Card/Stay");
    match.client.Run(1);
    EXPECT_FALSE(match.IsInFront());

    const auto* question = match.Find("Front/ExitQuestion/Panel");
    for (const bool isAsked : {true, false}) {
        match.client.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        match.client.Step();
        EXPECT_EQ(question->IsActive(), isAsked) << "the back key asks, and takes it back";
    }
    match.AskToLeave();
    tap("Front/ExitQuestion/Panel/Card/Leave");
    EXPECT_TRUE(match.client.Until([&] { return match.IsInFront(); }));
}

class LostLine : public testing::Test {
protected:
    void SitDown(const char* table, Domain::GameFramework::GameMode mode) {
        match.SitDown(table, mode);
        ASSERT_TRUE(match.client.Until([&] { return match.player.isPlaying; }));
    }
    void Cut() {
        auto& network = match.client.server.Network();
        network.Cut(*network.FindUser("ada"));
        KestrowLib::ConnectionEvents::OnLostConnection.InvokeSafe();
        match.client.Run(0.5);
    }
    void Mend() {
        match.client.LogIn();
        KestrowLib::ConnectionEvents::OnLoginComplete.InvokeSafe();
        match.client.Run(1);
    }
    /// On the screen, in whatever scene.
    bool IsShown(const char* name) {
        const auto* object = match.client.app->Scenes().FindObject(name);
        return object && object->IsActiveInHierarchy();
    }
    static std::vector<int> FacesOf(const Domain::Models::DiceRoll& roll) {
        std::vector<int> faces;
        for (const auto& die : roll.Dice) faces.push_back(die.Value);
        return faces;
    }

    test_support::MatchOnScreen match;
};

// The match's scene is loaded anew. What was rolled lies there, and the player is told to go on.
TEST_F(LostLine, KeepsTheRoll) {
    SitDown("TWO", Domain::GameFramework::GameMode::Rudivirod);
    const auto isChoosing = [&] {
        return match.Find("Front") && match.client.Get<IBoardInput>().SelectableObjects().size() > 1;
    };
    ASSERT_TRUE(match.client.Until(
        [&] {
            if (!isChoosing()) match.TapEvery(20);
            return isChoosing();
        },
        600));
    Cut();
    Mend();
    ASSERT_TRUE(match.client.Until(isChoosing));
    match.client.Run(3);
    const auto* box = match.Find("Front/Players/Place0");
    std::vector<int> faces;
    for (const auto* die : box->GetAllInTree<Dices::DiceBehaviour>()) {
        EXPECT_NE(die->CurrentState(), Dices::DiceBehaviour::States::Floating);
        faces.push_back(die->CurrentValue());
    }
    const auto status = match.client.Get<Domain::Providers::IStatusProvider>().Status();
    EXPECT_EQ(faces, FacesOf(*status->GetCurrentDiceRoll()));
    const auto* hint = match.Find("Front/Safe/Hint/Plate/Text");
    EXPECT_EQ(hint->Get<engine::TextRenderer>()->Text(), "Choose a pawn");
}

/// The time of a throw that moves nothing is over; what is left is to end the turn.
TEST_F(LostLine, LeavesTheSeatToWhoeverThrewInTime) {
    SitDown("TWO", Domain::GameFramework::GameMode::Ludo);
    auto& server = match.client.server;
    const auto& turn = server.FindMatch(*server.People().Find("ada"))->TheMatch().Current();
    const int own = match.client.Get<Domain::Providers::IPlayerStatusProvider>().GetLocalPlayerZone();
    ASSERT_TRUE(match.client.Until([&] {
        match.TapEvery(20);
        return turn.zoneOnTurn == own && turn.state == sandbox::rules::State::EndTurn;
    }));
    Cut();
    match.client.Run(20);
    Mend();
    match.client.Run(3);
    EXPECT_EQ(match.player.absences, 0);
    EXPECT_NE(turn.state, sandbox::rules::State::EndTurn);
}

TEST_F(LostLine, LetsThePlayerLeave) {
    SitDown("TWO", Domain::GameFramework::GameMode::Ludo);
    const std::string table = match.client.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom()->name;
    Cut();
    match.AskToLeave();
    match.Find("Front/ExitQuestion/Panel/Card/Leave")->Get<engine::TapButton>()->Tap();
    ASSERT_TRUE(match.client.Until([&] { return match.IsInFront(); }, 5));
    match.client.Run(3);
    EXPECT_FALSE(IsShown("News")) << "who left knows";
    // The server has kept the seat. It hears of it now.
    match.client.LogIn();
    ASSERT_TRUE(match.client.Until([&] {
        const auto room = match.client.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom();
        return room && room->name != table;
    }));
    match.client.Run(10);
    EXPECT_TRUE(match.IsInFront());
}

TEST_F(LostLine, TellsOfAMatchThatEndedMeanwhile) {
    SitDown("TWO", Domain::GameFramework::GameMode::Ludo);
    Cut();
    match.client.server.Options().turnTime = std::chrono::seconds(0);
    match.client.Run(7200);
    Mend();
    ASSERT_TRUE(match.client.Until([&] { return match.IsInFront(); }));
    match.client.Run(3);
    ASSERT_TRUE(IsShown("News"));
    match.client.app->Scenes().FindObject("Close")->Get<engine::TapButton>()->Tap();
    EXPECT_FALSE(IsShown("News"));
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
