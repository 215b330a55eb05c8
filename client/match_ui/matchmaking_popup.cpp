#include "client/match_ui/matchmaking_popup.h"

#include "client/turn/signals/trigger_atom_signal.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void MatchmakingPopup::Describe(ClassBuilder<MatchmakingPopup>& type) {
    type.Base<BaseUIView>()
        .Inject(&MatchmakingPopup::signals_)
        .Inject(&MatchmakingPopup::exitGame_)
        .Inject(&MatchmakingPopup::match_)
        .Field("exitButton", &MatchmakingPopup::exitButton_)
        .Field("text", &MatchmakingPopup::text_);
}

void MatchmakingPopup::OnAwake() {
    BaseUIView::OnAwake();
    if (exitButton_) exitButton_->OnClick.AddListener<&MatchmakingPopup::OnExitTapped>(this);
    signals_->Subscribe<&MatchmakingPopup::OnClientReady>(this);
    startedGame_ = signals_->Subscribe<&MatchmakingPopup::OnStartedGame>(this);
    if (text_) text_->SetLabelText("Match.WaitingForPlayers", {1, match_->GetMaxPlayers()});
}

void MatchmakingPopup::OnClientReady(const Domain::Signals::ClientReadySignal& signal) {
    if (text_)
        text_->SetLabelText("Match.WaitingForPlayers", {int(signal.PlayersReady.Size()), match_->GetMaxPlayers()});
}

void MatchmakingPopup::OnStartedGame(const Domain::Signals::Game::StartedGameSignal&) {
    signals_->Unsubscribe(startedGame_);
    WaitToClose();
}

engine::Task<> MatchmakingPopup::WaitToClose() {
    co_await engine::Until([this] { return viewService_->IsViewOpen<MatchmakingPopup>(); });
    TriggerAtom();
    co_await Quit();
}

void MatchmakingPopup::TriggerAtom() {
    Domain::Signals::TriggerAtomSignal atom;
    atom.Atom = Domain::Signals::AtomTypes::StartMatch;
    signals_->Publish(atom);
}

engine::Task<> MatchmakingPopup::ExitGame() {
    const bool hasLeft = co_await exitGame_->SendAsync(true);
    if (hasLeft) co_await Quit();
}

}  // namespace TandrelRudivirod::Presentation
