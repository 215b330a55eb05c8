#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/event.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/status_provider.h"

namespace TandrelRudivirod::Domain::Systems::DiceStack {

/// The dice that wait to be played where several rolls pile up, as the box of the player on turn shows them.
class IDiceStack : public KestrowLib::IOC::IService {
public:
    /// `wasAutoMove`: the server has played for the local player until now, so the roll that waits counts as well.
    virtual void UpdateDice(bool wasAutoMove) = 0;

    Kestrow::SDK::React::Event<const std::vector<Models::Dice>&> DiceUpdated;
};

class DiceStack : public IDiceStack {
public:
    static void Describe(engine::ClassBuilder<DiceStack>& type);

    void UpdateDice(bool wasAutoMove) override;

private:
    KestrowLib::IOC::ServiceBridge<Providers::IStatusProvider> status_;
    KestrowLib::IOC::ServiceBridge<Providers::IPlayerStatusProvider> seats_;
};

}  // namespace TandrelRudivirod::Domain::Systems::DiceStack
