#include "client/match/ui/match_exit.h"

#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/match/turn/states/turn_state.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// A server that says nothing for so long doesn't keep anybody.
constexpr float PatienceSeconds = 3;

}  // namespace

void MatchExit::Describe(engine::ClassBuilder<MatchExit>& type) {
    type.Inject(&MatchExit::signals_)
        .Inject(&MatchExit::exit_)
        .Inject(&MatchExit::connection_)
        .Inject(&MatchExit::server_);
}

engine::Task<bool> MatchExit::Leave(bool notPlaying) {
    if (const auto room = server_->GetLastJoinedRoom(); room && !room->isGame) {  // nobody has to be asked
        KestrowLib::ICurrentScene::Current().GoToLobby();
        co_return true;
    }
    signals_->Publish(LeavingMatchSignal());
    if (connection_->IsConnectedAndLoggedIn()) {
        const auto answer = Domain::StateMachines::Game::IsAccepted(exit_->SendAsync(notPlaying));
        const auto& clock = engine::TaskScheduler::Current().Clock();
        const float end = clock.Time() + PatienceSeconds;
        co_await engine::Until([&] { return answer.IsDone() || clock.Time() >= end; });
        const bool isAccepted = answer.Status() == engine::TaskStatus::Succeeded && answer.Result();
        if (isAccepted) co_return true;
        if (answer.IsDone() && connection_->IsConnectedAndLoggedIn()) {
            signals_->Publish(LeavingMatchSignal{.IsLeaving = false});
            KestrowLib::IToasts::Current().FireErrorToast("", KestrowLib::ILocales::Current().Get("Match.ExitRefused"));
            co_return false;
        }
    }
    signals_->Publish(AbandonedMatchSignal{.NotPlaying = notPlaying});
    KestrowLib::ICurrentScene::Current().GoToLobby();
    co_return true;
}

}  // namespace TandrelRudivirod::Presentation
