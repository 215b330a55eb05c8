#pragma once

#include <optional>

#include "client/base/core/react/i_signal_bus.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Lets a coroutine wait for a signal. It listens from its making, so nothing published in between is missed:
///   SignalWait<DiceClickedSignal> click(signals_.Service());
///   signals_->Publish(PrepareRollDiceSignal());
///   co_await click.Next(run);
template <class TSignal>
class SignalWait : public virtual engine::Tracked {
public:
    explicit SignalWait(Kestrow::SDK::React::ISignalBus& signals) { signals.Subscribe<&SignalWait::Hear>(this); }

    bool IsHeard() const { return signal_.has_value(); }
    /// The first since the last wait. It goes on inside the publishing.
    engine::Task<TSignal> Next(engine::CancellationToken run) {
        if (!signal_) co_await engine::WithCancellation((heard_ = {}).Task(), run);
        co_return *std::exchange(signal_, std::nullopt);
    }

private:
    void Hear(const TSignal& signal) {
        signal_ = signal;
        heard_.Complete();
    }

    std::optional<TSignal> signal_;
    engine::CompletionSource<> heard_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
