#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// The time that the seat on turn has.
class ILastTimerProvider : public IMatchProvider {
public:
    /// None before the first of a match.
    virtual std::shared_ptr<const Models::TurnTimer> TurnTimer() const = 0;

    virtual void OnTimeTurnReceived(std::shared_ptr<const Models::TurnTimer> timer) = 0;
};

class LastTimerProvider : public MatchProvider<ILastTimerProvider, Signals::RoomVars::LastTimerChangedSignal> {
public:
    std::shared_ptr<const Models::TurnTimer> TurnTimer() const override { return timer_; }
    void OnTimeTurnReceived(std::shared_ptr<const Models::TurnTimer> timer) override {
        timer_ = std::move(timer);
        signal_.TimerSeconds = float(timer_->TimerDuration) / 1000;
        signal_.IsReRoll = timer_->IsReRoll;
        Publish();
    }
    void Dispose() override { timer_ = nullptr; }

private:
    std::shared_ptr<const Models::TurnTimer> timer_;
};

}  // namespace TandrelRudivirod::Domain::Providers
