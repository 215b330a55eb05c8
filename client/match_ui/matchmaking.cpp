#include "client/match_ui/matchmaking.h"

namespace TandrelRudivirod::Presentation {

void Matchmaking::Describe(ClassBuilder<Matchmaking>& type) {
    type.Base<Actor>()
        .Inject(&Matchmaking::signals_)
        .Inject(&Matchmaking::server_)
        .Inject(&Matchmaking::match_)
        .Inject(&Matchmaking::status_)
        .Field("text", &Matchmaking::text_);
}

void Matchmaking::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&Matchmaking::OnClientReady>(this);
    if (const auto status = status_->Status()) Object().SetActive(status->IsNewGame());
    server_->SendRoomRequest("game.clientReady", {{"id", std::int64_t(server_->GetPlayerKestrowId())}});
}

void Matchmaking::OnClientReady(const Domain::Signals::ClientReadySignal& signal) {
    const int present = int(signal.PlayersReady.Size());
    const int seats = match_->GetMaxPlayers();
    if (text_) text_->SetLabelText("Match.WaitingForPlayers", {present, seats});
    if (present >= seats) Begin();
}

void Matchmaking::Begin() {
    if (std::exchange(hasBegun_, true)) return;
    signals_->Publish(Domain::Signals::Game::StartedGameSignal());
    Object().SetActive(false);
}

}  // namespace TandrelRudivirod::Presentation
