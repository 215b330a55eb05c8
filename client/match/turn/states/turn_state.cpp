#include "client/match/turn/states/turn_state.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/model/requests/pending_calls.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

void TurnState::Describe(engine::ClassBuilder<TurnState>& type) {
    type.Inject(&TurnState::signals_)
        .Inject(&TurnState::status_)
        .Inject(&TurnState::pawns_)
        .Inject(&TurnState::doubles_);
}

void TurnState::OnExecute() {
    run_ = engine::CancellationSource();
    const auto run = run_.Token();
    FinishAfter(Play(run), run);
}

void TurnState::OnExecuteWith(const std::any& status) {
    run_ = engine::CancellationSource();
    const auto run = run_.Token();
    FinishAfter(Show(std::any_cast<Status>(status), run), run);
}

void TurnState::Dispose() {
    run_.Cancel();
    CancelRun();
}

void TurnState::ShowRoll(const Status& status, const Models::DiceRoll* roll, bool isAutoRoll) const {
    if (!roll || roll->Dice.empty()) return;
    if (!doubles_->IsDoubles(*roll)) signals_->Publish(MatchSignals::RolledNonDoublesSignal());
    MatchSignals::RolledDiceResultReceivedSignal rolled;
    rolled.DiceRoll = {status, roll};
    rolled.AutoRoll = isAutoRoll;
    signals_->Publish(rolled);
}

engine::Task<> TurnState::FinishAfter(engine::Task<> work, engine::CancellationToken run) {
    try {
        co_await work;
    } catch (const engine::OperationCanceledException&) {
        co_return;
    } catch (const std::exception& e) {
        RudivirodLogger::Rudivirod().Error(this)("[StateMachine] A state of the turn failed: {0}", e);
        pawns_->RepositionAllPawns();
    }
    if (!run.IsCancelled()) Finish();
}

engine::Task<bool> IsAccepted(engine::Task<bool> request) {
    try {
        co_return co_await request;
    } catch (const Requests::GameServerResultException& e) {
        RudivirodLogger::Rudivirod().Warning()("[StateMachine] Refused by the server: {0}", e);
    }
    co_return false;
}

void DontWaitFor(engine::Task<bool> request) { IsAccepted(std::move(request)); }

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
