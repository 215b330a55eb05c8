#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// Announces that the server has given the local player a seat. The zone itself is known from the player status.
class IPlayerZoneProvider : public IMatchProvider {
public:
    virtual void OnPlayerZoneReceived(int zone) = 0;
};

class PlayerZoneProvider : public MatchProvider<IPlayerZoneProvider, Signals::UserVars::PlayerZoneChangeSignal> {
public:
    void OnPlayerZoneReceived(int) override { Publish(); }
};

}  // namespace TandrelRudivirod::Domain::Providers
