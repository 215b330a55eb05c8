#include "client/match/ui/timers/player_box_timer.h"
#include "tests/board/board_test.h"

namespace TandrelRudivirod::Presentation {
namespace {

using namespace Domain::Signals::Game;

/// Counts how often the server was told that the player is away.
struct Absence : Domain::Requests::IManualAbsentRequest {
    engine::Task<bool> SendAsync(bool isAbsent) override {
        count += isAbsent;
        return engine::Task<bool>::Done(true);
    }
    void CancelAllPending() override {}
    int count = 0;
};

class TurnTime : public test_support::BoardTest {
protected:
    TurnTime() {
        RegisterTypes();
        KestrowLib::IOC::ActiveContainer::Inject<Domain::Requests::IManualAbsentRequest>(absence);
        app.AddAsset("scenes/timer.json", R"({"objects": [{"name": "Timer", "components": [
            {"class": "SpriteRenderer", "mode": "Filled"}, {"class": "CountdownTimerView", "timerImage": "."},
            {"class": "PlayerBoxTimer", "timer": "."}]}]})");
        const SceneObject* object = app->Scenes().LoadNow("timer")->Find("Timer");
        ring = object->Get<engine::SpriteRenderer>();
        timer = object->Get<PlayerBoxTimer>();
        timer->SubscribeToTimerEndEvent();
        timer->StartTurn();
        timer->StartTimer(10);
    }
    float Left() const { return ring->Fill().amount; }
    void Wait(float seconds) { app.Step(int(seconds * 60)); }

    test_support::BoardStage stage;
    std::shared_ptr<Absence> absence = std::make_shared<Absence>();
    Ref<engine::SpriteRenderer> ring;
    Ref<PlayerBoxTimer> timer;
};

TEST_F(TurnTime, EmptiesTheRingAndTellsTheServerOnce) {
    Wait(5);
    EXPECT_NEAR(Left(), 0.5f, 0.02f);
    timer->StartTimer(20);
    app.Step();
    EXPECT_GT(Left(), 0.99f) << "another time begins from full";
    Wait(19);
    EXPECT_EQ(absence->count, 0);
    Wait(5);
    EXPECT_EQ(Left(), 0);
    EXPECT_EQ(absence->count, 1);
}

TEST_F(TurnTime, WaitsForPawnsButNotBeyondTheTurn) {
    Wait(5);
    stage.Publish(EnteredMovementSignal());
    timer->StartTimer(10);
    Wait(20);
    EXPECT_NEAR(Left(), 0.5f, 0.02f) << "what is left stays to be seen";
    stage.Publish(FinishedMovementSignal());
    Wait(1);
    EXPECT_NEAR(Left(), 0.9f, 0.02f) << "whoever watched a pawn has all the time to choose";

    stage.Publish(EnteredMovementSignal());
    stage.Publish(AutoMoveStateStartedSignal());
    timer->StartTimer(10);
    Wait(2);
    EXPECT_NEAR(Left(), 0.8f, 0.02f) << "the server has stopped that pawn";

    stage.Publish(EnteredMovementSignal());
    timer->StartTimer(10);
    timer->EndTurn();
    timer->StopTimer();
    stage.Publish(FinishedMovementSignal());
    Wait(20);
    EXPECT_EQ(absence->count, 0) << "a time that waited ran after its turn";
}

/// Else a glance at another app would cost whoever chooses after a long way their seat.
TEST_F(TurnTime, GoesOnAfterAPauseFromWhereThePlayerSawIt) {
    auto& times = KestrowLib::IOC::ActiveContainer::Resolve<Domain::Providers::ILastTimerProvider>().Service();
    const auto told = std::make_shared<Domain::Models::TurnTimer>();
    told->LastTurnTimer = 1'000;
    told->TimerDuration = 10'000;
    times.OnTimeTurnReceived(told);
    stage.Publish(EnteredMovementSignal());
    timer->StartTimer(10);
    Wait(3);
    stage.Publish(FinishedMovementSignal());
    Wait(5);
    for (int pause = 0; pause < 2; ++pause) {
        EXPECT_NEAR(double(times.TimeLeft(9'000)), 5'000, 50);
        times.Dispose();
        times.OnTimeTurnReceived(told);
    }
}

TEST_F(TurnTime, ThatIsOverAlreadyIsNobodysFault) {
    timer->StartTimer(0);
    Wait(1);
    EXPECT_EQ(absence->count, 0);
    EXPECT_EQ(Left(), 0);
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
