#include <gmock/gmock.h>

#include "client/match/board/camera/camera_shaker.h"
#include "client/match/board/pawns/players_equipped_items_provider.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/ui/boxes/player_turn_manager.h"
#include "client/shell/neighbours/i_notice_place.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "tests/support/match_on_screen.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::GameFramework::GameMode;

class MatchScreen : public testing::Test {
protected:
    explicit MatchScreen(sandbox::GameServerOptions options = {.botDelay = {}, .botPace = 0})
        : match(std::move(options)) {}
    void SitDown(const char* table, GameMode mode) {
        match.SitDown(table, mode);
        ASSERT_TRUE(match.client.Until([this] { return match.player.isPlaying; }));
        match.client.Run(1);
    }
    std::vector<int> Zones() {
        std::vector<int> zones;
        for (const auto& box : match.Find("Front/Players")->Get<PlayerTurnManager>()->Players())
            zones.push_back(box->PlayerZone());
        return zones;
    }
    bool IsShown(const char* path) { return match.Find(path)->IsActiveInHierarchy(); }

    test_support::MatchOnScreen match;
};

TEST_F(MatchScreen, SeatsTheOthersInTheOrderOfPlay) {
    match.client.server.Options().firstSeat = 2;
    SitDown("FOUR", GameMode::Rudivirod);
    EXPECT_THAT(Zones(), testing::ElementsAre(2, 3, 0, 1));
    EXPECT_FALSE(match.client.app->Scenes().Find("MatchmakingPopup")) << "the waiting room lies over the match";
    EXPECT_THAT(match.client.app.errors, testing::IsEmpty());
}

TEST_F(MatchScreen, ShowsThePartnerAndNobodyOnFreeSeats) {
    match.client.server.Options().firstSeat = 0;
    SitDown("PAIRS", GameMode::Ludo);
    EXPECT_TRUE(IsShown("Front/Players/Place0/Portrait/TeamA"));
    EXPECT_TRUE(IsShown("Front/Players/Place2/Portrait/TeamA"));
    EXPECT_TRUE(IsShown("Front/Players/Place1/Portrait/TeamB"));
    ASSERT_TRUE(match.Leave());
    SitDown("TWO", GameMode::Rudivirod);
    EXPECT_FALSE(IsShown("Front/Players/Place1"));
    EXPECT_FALSE(IsShown("Front/Players/Place0/Portrait/TeamA"));
}

// Somebody else may take a seat while the room fills; and who leaves a match is played on by the server.
TEST_F(MatchScreen, TellsWhoCameAndWhoLeft) {
    SitDown("FOUR", GameMode::Rudivirod);
    auto& provider = match.client.Get<Domain::Providers::IPlayerStatusProvider>();
    auto& skins = match.client.Get<Domain::Providers::IPlayersEquippedItemsProvider>();
    const int seat = Zones()[1];
    const KestrowLib::PlayerStatusDataWrapper first = *provider.GetPlayerWithPosition(seat);
    skins.AddOrUpdatePawn(seat, "worn by the first one");
    const auto send = [&](bool isNpc, std::int64_t account = 77, const std::string& name = "<b>Mia") {
        auto status = std::make_shared<Domain::Models::PlayerStatus>(*provider.Status());
        for (auto& player : status->Players) {
            if (player.Position != seat) continue;
            player.KestrowId = account;
            player.NickName = name;
            player.IsNpc = isNpc;
        }
        provider.OnPlayerStatusReceived(status);
        match.client.Step();
    };
    const auto textOf = [&](const char* path) { return match.Find(path)->Get<engine::TextRenderer>()->Text(); };
    send(false);
    EXPECT_EQ(textOf("Front/Players/Place1/Name"), "<b>Mia");
    EXPECT_EQ(textOf("Front/Players/Place1/Note"), "");
    EXPECT_EQ(skins.GetPawnUrlForPlayer(seat), "");
    send(true);
    EXPECT_EQ(textOf("Front/Players/Place1/Note"), "Left: the computer plays");
    send(false, first.KestrowId, first.NickName);
    EXPECT_EQ(textOf("Front/Players/Place1/Name"), first.ShownName()) << "back again";
}

// Also a second time, and for somebody else.
TEST_F(MatchScreen, FreesTheSeatOfWhoeverLeavesTheWaitingRoom) {
    match.client.server.Options().botDelay = std::chrono::hours(1);
    match.SitDown("TWO", GameMode::Rudivirod);
    ASSERT_TRUE(match.client.Until([this] { return match.Find("Front/Players/Place0") && Zones()[0] >= 0; }));
    match.client.Run(1);
    auto& provider = match.client.Get<Domain::Providers::IPlayerStatusProvider>();
    auto& skins = match.client.Get<Domain::Providers::IPlayersEquippedItemsProvider>();
    const Domain::Models::PlayerStatus alone = *provider.Status();
    ASSERT_EQ(alone.Players.size(), 1u);
    const int seat = (alone.Players[0].Position + 2) % 4;
    for (const std::int64_t guest : {77, 77, 78}) {
        auto both = std::make_shared<Domain::Models::PlayerStatus>(alone);
        both->Players.push_back(alone.Players[0]);
        both->Players[1].Position = seat;
        both->Players[1].KestrowId = guest;
        both->Players[1].NickName = "Guest " + std::to_string(guest);
        provider.OnPlayerStatusReceived(both);
        match.client.Run(1);
        EXPECT_TRUE(IsShown("Front/Players/Place2"));
        EXPECT_EQ(match.Find("Front/Players/Place2/Name")->Get<engine::TextRenderer>()->Text(),
                  both->Players[1].NickName);
        skins.AddOrUpdatePawn(seat, "worn by the guest");
        provider.OnPlayerStatusReceived(std::make_shared<Domain::Models::PlayerStatus>(alone));
        match.client.Run(1);
        EXPECT_FALSE(IsShown("Front/Players/Place2"));
        EXPECT_EQ(skins.GetPawnUrlForPlayer(seat), "");
        EXPECT_TRUE(IsShown("Front/Players/Place0"));
    }
}

// The dice of Ludo pile up below the name, and the next one rolls beside them.
TEST_F(MatchScreen, KeepsTheNameOverTheDice) {
    SitDown("TWO", GameMode::Ludo);
    const auto dice = [&] { return match.Find("Front/Players/Place0/Dice"); };
    ASSERT_TRUE(match.client.Until([&] { return dice()->IsActiveInHierarchy(); }, 30));
    match.client.Run(0.5);
    EXPECT_TRUE(IsShown("Front/Players/Place0/Name"));
    const auto place = [&](const char* path) { return match.Find(path)->Transform().Position(); };
    const float first = place("Front/Players/Place0/Dice").x;
    EXPECT_LT(place("Front/Players/Place0/Dice").y, place("Front/Players/Place0/Name").y - 30);

    match.client.Get<Domain::Systems::DiceStack::IDiceStack>().DiceUpdated.Invoke({{.Value = 6}});
    Domain::Signals::Game::FinishedDiceAnimationSignal fallen;
    match.client.Get<ISignalBus>().Publish(fallen);
    match.client.Run(0.5);
    match.client.Get<Domain::Systems::DiceStack::IDiceStack>().DiceUpdated.Invoke({{.Value = 6}});
    match.client.Get<ISignalBus>().Publish(Domain::Signals::Game::RolledDiceResultReceivedSignal());
    EXPECT_GT(place("Front/Players/Place0/Dice").x, first + 40);
}

// The server may tell the time of a turn before it tells whose turn it is, also while the turn before is still shown.
TEST_F(MatchScreen, RunsATimeThatCameBeforeItsTurn) {
    SitDown("TWO", GameMode::Rudivirod);
    ASSERT_TRUE(match.client.Until(
        [&] { return match.client.Get<Domain::Providers::IPlayerStatusProvider>().IsLocalTurn(); }, 30));
    const auto& ring = *match.Find("Front/Players/Place2/Timer/Ring")->Get<engine::SpriteRenderer>();
    ASSERT_EQ(ring.Fill().amount, 0);
    auto& signals = match.client.Get<ISignalBus>();
    auto& provider = match.client.Get<Domain::Providers::IStatusProvider>();
    auto status = std::make_shared<Domain::Models::GameStatus>(*provider.Status());
    status->CurrentState = Domain::Models::GameStateType::END_TURN;
    provider.OnStatusReceived(status);
    Domain::Signals::RoomVars::LastTimerChangedSignal time;
    time.TimerSeconds = 1;
    for (const bool isTurnOver : {false, true}) {
        SCOPED_TRACE(isTurnOver);
        if (!isTurnOver) signals.Publish(time);
        signals.Publish(Domain::Signals::Game::EndedTurnSignal());
        if (isTurnOver) signals.Publish(time);
        Domain::Signals::Game::StartedTurnSignal turn;
        turn.PlayerTurnZone = Zones()[2];
        signals.Publish(turn);
        match.client.Run(0.5);
        EXPECT_NEAR(ring.Fill().amount, 0.5f, 0.1f);
    }
}

TEST_F(MatchScreen, HasNoSeatToTakeBackAtTheEnd) {
    SitDown("TWO", GameMode::Rudivirod);
    auto& signals = match.client.Get<ISignalBus>();
    signals.Publish(Domain::Signals::Game::EndedTurnSignal());
    match.client.Get<Domain::Providers::IAutoMoveProvider>().OnAutoMoveReceived(true);
    signals.Publish(Domain::Signals::Game::RecoveredFromBackgroundSignal());
    EXPECT_TRUE(IsShown("Front/Safe/TakeBack"));
    signals.Publish(Domain::Signals::Game::FinishedGameSignal());
    EXPECT_FALSE(IsShown("Front/Safe/TakeBack"));
}

/// Four players on every sort of screen: nothing lies over anything else or beyond an edge, not even the head of a pawn
/// in the highest row. Short news leave boxes and buttons free.
TEST_F(MatchScreen, HasRoomForEverythingOnEveryScreen) {
    SitDown("FOUR", GameMode::Ludo);
    constexpr std::pair<int, int> Screens[] = {{720, 1280}, {1080, 2340}, {1536, 2048}, {1600, 2560},
                                               {1280, 720}, {2340, 1080}, {2048, 1536}, {2560, 1600}};
    for (const auto& [width, height] : Screens) {
        SCOPED_TRACE(std::to_string(width) + "x" + std::to_string(height));
        match.client.app->Get<engine::Screen>().Set(width, height, 0);
        match.client.Step();
        match.client.Step();
        const engine::Rect view = engine::Camera::Main()->WorldView();
        std::vector<std::pair<std::string, engine::Rect>> parts{{"board", engine::Rect::FromCenter({}, {690, 690})}};
        for (const char* path : {"Top/Menu/Open", "Safe/Prize", "Safe/Hint", "Chat/Button", "Players/Place0",
                                 "Players/Place1", "Players/Place2", "Players/Place3"}) {
            const auto& part = static_cast<const engine::RectTransform&>(
                match.Find((std::string("Front/") + path).c_str())->Transform());
            parts.emplace_back(path, engine::Rect::FromCenter(part.TransformPoint(part.LocalRect().Center()).Xy(),
                                                              part.Size() * part.WorldScale().y));
        }
        for (const auto& [name, area] : parts) {
            const bool isInView =
                area.x >= view.x && area.y >= view.y && area.Max().x <= view.Max().x && area.Max().y <= view.Max().y;
            EXPECT_TRUE(isInView) << name;
            for (const auto& [other, otherArea] : parts)
                EXPECT_TRUE(name >= other || !area.Overlaps(otherArea)) << name << " and " << other;
        }
        EXPECT_GT(view.Max().y, 370) << "the head of a pawn in the highest row";
        const engine::Rect notices = KestrowLib::INoticePlace::Current().Room().value();
        EXPECT_GT(notices.width, 250);
        EXPECT_GT(notices.height, 70);
        for (const auto& [name, area] : parts)
            EXPECT_TRUE(name == "board" || name == "Safe/Prize" || !area.Overlaps(notices)) << name;
    }
}

TEST_F(MatchScreen, NoticesLieBesideTheOpenMenu) {
    SitDown("TWO", GameMode::Rudivirod);
    const auto room = [] { return KestrowLib::INoticePlace::Current().Room().value(); };
    const auto click = [this](const char* button) {
        match.Find(button)->Get<Kestrow::SDK::UI::Button>()->Click();
        match.client.Run(1);
    };
    for (const auto& [width, height] : {std::pair{720, 1280}, std::pair{1280, 720}}) {
        match.client.app->Get<engine::Screen>().Set(width, height, 0);
        match.client.Run(1);
        const engine::Rect usual = room();
        click("Front/Top/Menu/Open");
        EXPECT_FALSE(room().Overlaps(*engine::AreaOf(*match.Find("Front/Top/Menu/Panel/Lines")))) << width;
        click("Front/Top/Menu/Beside");
        EXPECT_EQ(room(), usual) << width;
    }
}

TEST_F(MatchScreen, CanBeTurnedDuringABlow) {
    SitDown("TWO", GameMode::Rudivirod);
    const engine::Transform& eye = engine::Camera::Main()->Transform();
    const auto turnTo = [&](int width, int height) {
        match.client.app->Get<engine::Screen>().Set(width, height, 0);
        match.client.Run(1);
        return eye.Position();
    };
    const engine::Vec3 lying = turnTo(1280, 720);
    turnTo(720, 1280);
    engine::SceneObject::Create("Blow").Add<CameraShaker>().Shake();
    match.client.Step();
    EXPECT_EQ(turnTo(1280, 720), lying);
}

class Sleeper : public MatchScreen {
protected:
    Sleeper() : MatchScreen({.turnTime = std::chrono::milliseconds(3000), .botDelay = {}, .botPace = 0}) {}
};

/// The server answers one request of a kind at a time.
TEST_F(Sleeper, KeepsTheButtonWhenItComesTooSoon) {
    SitDown("TWO", GameMode::Rudivirod);
    const char* const button = "Front/Safe/TakeBack";
    ASSERT_TRUE(match.client.Until([&] { return IsShown(button); }, 60));
    match.client.Run(0.5);
    match.client.Get<Domain::Requests::IManualAbsentRequest>().SendAsync(true);
    match.Find(button)->Get<Kestrow::SDK::UI::Button>()->Click();
    EXPECT_TRUE(IsShown(button));
}

// The player looks away: the time runs out, the server plays, and one tap takes the seat back.
TEST_F(Sleeper, TakesTheSeatBack) {
    SitDown("TWO", GameMode::Rudivirod);
    const char* const button = "Front/Safe/TakeBack";
    ASSERT_TRUE(match.client.Until([&] { return IsShown(button); }, 60));
    match.Find(button)->Get<Kestrow::SDK::UI::Button>()->Click();
    EXPECT_TRUE(IsShown(button)) << "that tap was meant for something else";
    match.client.Run(0.5);
    match.client.server.Options().turnTime = std::chrono::seconds(20);
    match.Find(button)->Get<Kestrow::SDK::UI::Button>()->Click();
    match.client.Run(1);
    EXPECT_FALSE(IsShown(button));
    EXPECT_FALSE(match.client.Get<Domain::Providers::IAutoMoveProvider>().AutoMove());
    const int turns = match.player.turns;
    ASSERT_TRUE(match.client.Until(
        [&] {
            match.TapEvery(20);
            return match.player.turns > turns + 4;
        },
        120));
    EXPECT_FALSE(IsShown(button)) << "the player plays";
}

TEST_F(Sleeper, CanTakeTheSeatBackAgain) {
    match.client.server.Options().botPace = 1;
    SitDown("TWO", GameMode::Rudivirod);
    const char* const button = "Front/Safe/TakeBack";
    ASSERT_TRUE(match.client.Until([&] { return IsShown(button); }, 60));
    match.client.Run(0.5);
    match.Find(button)->Get<Kestrow::SDK::UI::Button>()->Click();
    match.client.Run(1);
    EXPECT_FALSE(IsShown(button));
    const int turns = match.player.turns;
    ASSERT_TRUE(match.client.Until([&] { return match.player.turns > turns; }, 60));
    EXPECT_TRUE(IsShown(button)) << "the player has looked away once more";
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
