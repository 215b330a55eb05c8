/*
 * Holds the latest status of the match in the signal that announces it, for other providers to
 * read, such as the one that asks it for the zone on turn.
 */
#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// Where the match stands.
class IStatusProvider : public IMatchProvider {
public:
    /// None before the first.
    virtual std::shared_ptr<const Models::GameStatus> Status() const = 0;
    /// False before the first status.
    virtual bool IsInState(Models::GameStateType state) const = 0;

    // Replaces the status first and publishes it then, so IsInState already answers for the new
    // state while listeners run.
    virtual void OnStatusReceived(std::shared_ptr<const Models::GameStatus> status) = 0;
};

class StatusProvider : public MatchProvider<IStatusProvider, Signals::RoomVars::StatusChangeSignal> {
public:
    // The caller shares the record: it stays valid, though no longer current, after the next one
    // arrives.
    std::shared_ptr<const Models::GameStatus> Status() const override { return signal_.Status; }
    bool IsInState(Models::GameStateType state) const override {
        return signal_.Status && signal_.Status->CurrentState == state;
    }
    void OnStatusReceived(std::shared_ptr<const Models::GameStatus> status) override {
        signal_.Status = std::move(status);
        Publish();
    }
};

}  // namespace TandrelRudivirod::Domain::Providers
