#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// Counts the actions of the match. Commands carry it, so that the server can tell those that come too late.
class IStepProvider : public IMatchProvider {
public:
    /// -1 before the first.
    virtual int Step() const = 0;

    virtual void OnStepReceived(int step) = 0;
};

class StepProvider : public MatchProvider<IStepProvider, Signals::RoomVars::StepChangeSignal> {
public:
    int Step() const override { return signal_.Step; }
    void OnStepReceived(int step) override {
        signal_.Step = step;
        Publish();
    }
};

}  // namespace TandrelRudivirod::Domain::Providers
