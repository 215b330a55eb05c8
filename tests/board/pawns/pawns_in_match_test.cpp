/*
 * Plays matches through the client by tapping the screen and checks that the pawns end up where
 * they belong. Two tests share one pattern: Until keeps calling a function that taps, and once the
 * player has finished, the counters kept by match.player are compared. The last test restarts the
 * client, lets the server end the match alone and compares the scale of each pawn with the number
 * of pawns on its square.
 */
#include <gmock/gmock.h>

#include "client/match/board/pawns/pawn_view.h"
#include "tests/support/match_on_screen.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using testing::IsEmpty;

// Somebody taps whatever the screen offers, also pawns that are on their way.
TEST(PawnsInMatch, StandWhereTheServerHasThemAtEveryEndOfTurn) {
    test_support::MatchOnScreen match;
    for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
        match.SitDown("FOUR", mode);
        const auto playOn = [&] {
            match.TapEvery(20);
            return match.player.isFinished;
        };
        ASSERT_TRUE(match.client.Until(playOn, 7200));
        EXPECT_THAT(match.player.misplaced, IsEmpty());
        EXPECT_EQ(match.player.outOfReach, 0);
        // The lower bounds here and for the kills keep the test from passing on a match in which
        // hardly anything moved.
        EXPECT_GT(match.player.movements, 100);
        EXPECT_GT(match.player.kills, 0);
        ASSERT_TRUE(match.Leave());
    }
    EXPECT_THAT(match.client.app.errors, IsEmpty());
}

/// Counts as absent as soon as one of the player's pawns has set out.
class SleepyPlayer : public virtual engine::Tracked {
public:
    explicit SleepyPlayer(test_support::MatchOnScreen& match) : match_(match) {
        Signals().Subscribe<&SleepyPlayer::OnMovement>(this);
    }
    void Act() {
        const std::uint64_t frame = match_.client.app->Clock().Frame();
        // Compares for equality so that a request goes out in one frame only, which means Act has
        // to run in every frame. With sleepsAt_ at 1020, the absence begins at frame 1020 and ends
        // at frame 1320.
        if (frame == sleepsAt_) match_.client.Get<Requests::IManualAbsentRequest>().SendAsync(true);
        if (frame == sleepsAt_ + 300) Signals().Publish(Signals::Game::ManualAutoMoveDeactivationSignal());
    }

private:
    Kestrow::SDK::React::ISignalBus& Signals() { return match_.client.Get<Kestrow::SDK::React::ISignalBus>(); }
    void OnMovement(const Signals::Game::EnteredMovementSignal&) {
        const std::uint64_t frame = match_.client.app->Clock().Frame();
        const bool isOwn = match_.client.Get<Providers::IPlayerStatusProvider>().IsLocalTurn();
        // A new absence is planned only after the last one has ended, since moving sleepsAt_
        // earlier would make Act miss the frame of that end.
        if (isOwn && frame > sleepsAt_ + 300) sleepsAt_ = frame + 20;
    }

    test_support::MatchOnScreen& match_;
    std::uint64_t sleepsAt_ = 0;
};

TEST(PawnsInMatch, AreNotLeftOnTheWayWhenTheServerTakesOver) {
    test_support::MatchOnScreen match({.botDelay = {}});
    SleepyPlayer player(match);
    match.SitDown("TWO", GameMode::Rudivirod);
    const auto playOn = [&] {
        player.Act();
        match.TapEvery(20);
        return match.player.isFinished;
    };
    ASSERT_TRUE(match.client.Until(playOn, 7200));
    EXPECT_THAT(match.player.misplaced, IsEmpty());
    EXPECT_GT(match.player.absences, 5);
}

/// No turn begins any more that would give them their size.
TEST(PawnsInMatch, HaveRoomBesideOneAnotherAlsoWhenTheMatchIsOverAlready) {
    test_support::StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.SitDown();
    const auto pawns = [&] { return game.app->Scenes().FindAll<Presentation::PawnView>(); };
    ASSERT_TRUE(game.Until([&] { return !pawns().empty(); }, 30));
    game.Kill();
    game.Start();
    auto& line = game.Get<KestrowLib::IGameServerClient>();
    ASSERT_TRUE(game.Until([&] { return line.GetLastJoinedRoom() != nullptr; }));
    // The server plays it to its end while the scene still loads.
    line.SendRoomRequest("game.manualAbsent", {{"manualAbsent", true}});
    const auto* const player = game.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    const sandbox::rules::Match& match = game.server.FindMatch(*player)->TheMatch();
    // Only the server is updated here, so the client stands still meanwhile. The limit keeps a
    // match that never ends from hanging the test.
    for (int i = 0; i < 10'000 && !match.HasEnded(); ++i) game.server.Update();
    ASSERT_TRUE(match.HasEnded());
    ASSERT_TRUE(game.Until([&] { return !pawns().empty(); }, 30));
    game.Run(1);
    int crowded = 0;
    for (const auto* const pawn : pawns()) {
        const Models::SquareId square = pawn->StatesController().Pawn().SquareId;
        const auto sharing = std::ranges::count_if(
            pawns(), [&](const auto* other) { return other->StatesController().Pawn().SquareId == square; });
        // The count includes the pawn itself, so a square is shared from two on. Pawns at position
        // 0 keep their full size however many stand there.
        const bool isCrowded = square.ZonePosition != 0 && sharing > 1;
        EXPECT_EQ(pawn->Transform().LocalScale().x < 1, isCrowded) << square.ToString();
        crowded += isCrowded;
    }
    EXPECT_GE(crowded, 4) << "the winner's";
}

}  // namespace
}  // namespace TandrelRudivirod::Domain
