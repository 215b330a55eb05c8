#pragma once

#include <memory>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/statemachine/state_async.h"
#include "client/match/model/providers/status_provider.h"
#include "client/match/model/rules/double_dice_rule.h"
#include "client/match/turn/neighbours/i_pawns_position_sync.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

namespace MatchSignals = Domain::Signals::Game;

template <class Service>
using Bridge = KestrowLib::IOC::ServiceBridge<Service>;
using Status = std::shared_ptr<const Models::GameStatus>;

/// Base of the states that a turn goes through. What happens in a state is one coroutine: the state finishes when that
/// ends, and a change to another state ends it wherever it waits. Whatever it publishes can bring such a change about,
/// so it asks its run before it does more.
class TurnState : public Kestrow::SDK::StateMachine::StateAsync {
public:
    static void Describe(engine::ClassBuilder<TurnState>& type);

    void Dispose() override;

protected:
    /// A roll that moves nothing has to be seen before the turn goes on.
    static constexpr float SecondsToSeeRoll = 1;

    /// The state entered without data: the local player's part in it.
    virtual engine::Task<> Play(engine::CancellationToken) { return engine::Task<>::Done(); }
    /// The state entered with a status: shows what that tells.
    virtual engine::Task<> Show(Status, engine::CancellationToken) { return engine::Task<>::Done(); }

    /// Lets the dice show a roll that nobody taps here. Without dice nothing is shown.
    void ShowRoll(const Status& status, const Models::DiceRoll* roll, bool isAutoRoll) const;

    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<Providers::IStatusProvider> status_;
    Bridge<Pawns::IPawnsPositionSync> pawns_;
    Bridge<Systems::Rulesets::Common::IDoubleDiceRule> doubles_;

private:
    void OnExecute() final;
    void OnExecuteWith(const std::any& status) final;
    void OnFinish() final { run_.Cancel(); }
    engine::Task<> FinishAfter(engine::Task<> work, engine::CancellationToken run);

    engine::CancellationSource run_;
};

/// Whether the server accepts. What it refuses with is logged.
engine::Task<bool> IsAccepted(engine::Task<bool> request);
/// For a request whose answer changes nothing here:
///   DontWaitFor(exitGame_->SendAsync(false));
void DontWaitFor(engine::Task<bool> request);

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
