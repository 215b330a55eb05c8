#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// The time that the seat on turn has.
class ILastTimerProvider : public IMatchProvider {
public:
    /// None before the first of a match.
    virtual std::shared_ptr<const Models::TurnTimer> TurnTimer() const = 0;

    /// In milliseconds, as the player sees it: their clock may have waited for a pawn. Only while there is a time.
    virtual std::int64_t TimeLeft(std::int64_t serverTime) const = 0;

    virtual void OnTimeTurnReceived(std::shared_ptr<const Models::TurnTimer> timer) = 0;
    /// The clock begins so much later than the server told.
    virtual void OnClockDelayed(float seconds) = 0;
};

class LastTimerProvider : public MatchProvider<ILastTimerProvider, Signals::RoomVars::LastTimerChangedSignal> {
public:
    std::shared_ptr<const Models::TurnTimer> TurnTimer() const override { return timer_; }
    std::int64_t TimeLeft(std::int64_t serverTime) const override {
        return timer_->TimeLeft(timer_->LastTurnTimer == delay_.timer ? serverTime - delay_.milliseconds : serverTime);
    }
    void OnTimeTurnReceived(std::shared_ptr<const Models::TurnTimer> timer) override {
        timer_ = std::move(timer);
        signal_.TimerSeconds = float(timer_->TimerDuration) / 1000;
        signal_.IsReRoll = timer_->IsReRoll;
        Publish();
    }
    void OnClockDelayed(float seconds) override {
        if (timer_) delay_ = {timer_->LastTurnTimer, std::int64_t(seconds * 1000)};
    }
    void Dispose() override { timer_ = nullptr; }

private:
    std::shared_ptr<const Models::TurnTimer> timer_;
    /// Of the time that began then, which is told anew after a pause.
    struct {
        std::int64_t timer = -1, milliseconds = 0;
    } delay_;
};

}  // namespace TandrelRudivirod::Domain::Providers
