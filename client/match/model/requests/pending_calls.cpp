/*
 * Ties each call to the server to a task: Start files the call under a new id, and the answer
 * takes it out again and ends its task.
 */
#include "client/match/model/requests/pending_calls.h"

#include "client/match/model/model/rudivirod_result_adapter.h"

namespace TandrelRudivirod::Domain::Requests {

engine::Task<bool> PendingCalls::Start(const std::function<void(Callback)>& send,
                                       engine::Delegate<void(bool)> onAnswered) {
    const int id = ++lastId_;
    // Filed before sending, because the answer can come while send still runs, as it does when no
    // room is joined.
    const engine::Task<bool> task = calls_[id].Task();
    send({*this, [this, id, onAnswered](const KestrowLib::AsyncExtensionRequestResult& result) {
              const GameFramework::RudivirodResultAdapter answer(result.Result ? result.Result->Params() : nullptr);
              // An answer that doesn't say whether it succeeded counts as a refusal.
              const bool isAccepted = answer.Success().value_or(false);
              onAnswered(isAccepted);
              auto call = calls_.extract(id);  // whoever awaits it may end this object
              if (!call) return;
              if (answer.Error() && !answer.Error()->Message.empty()) {
                  call.mapped().Fail(std::make_exception_ptr(GameServerResultException(answer.Error()->Message)));
              } else {
                  call.mapped().Complete(isAccepted);
              }
          }});
    return task;
}

void PendingCalls::CancelAll() {
    // The map is emptied first, so that code woken by a cancellation can start new calls without
    // disturbing this loop.
    for (auto& [id, call] : std::exchange(calls_, {})) call.Cancel();
}

}  // namespace TandrelRudivirod::Domain::Requests
