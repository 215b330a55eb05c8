#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/service/game_service_signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// How the match in this room has ended. Who comes back to its screen later still learns it.
class IWinnersProvider : public IMatchProvider {
public:
    /// A Models::MatchResult for each player; none before the end.
    virtual engine::GameServerArray MatchResults() const = 0;

    virtual void OnWinnersReceived(engine::GameServerArray results) = 0;
    /// The player is in another room.
    virtual void Forget() = 0;
};

class WinnersProvider : public MatchProvider<IWinnersProvider, Signals::WinnersReceivedSignal> {
public:
    engine::GameServerArray MatchResults() const override { return signal_.MatchResults; }

    void OnWinnersReceived(engine::GameServerArray results) override {
        signal_.MatchResults = std::move(results);
        Publish();
    }
    void Forget() override { signal_.MatchResults = nullptr; }
};

}  // namespace TandrelRudivirod::Domain::Providers
