#include "client/match/ui/match_line.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/scene_travel.h"

namespace TandrelRudivirod::Presentation {

using KestrowLib::ConnectionEvents;
using KestrowLib::ICurrentScene;

void MatchLine::Describe(ClassBuilder<MatchLine>& type) {
    type.Base<ActorLifeCycle>()
        .Inject(&MatchLine::signals_)
        .Inject(&MatchLine::server_)
        .Inject(&MatchLine::exit_)
        .Field("lost", &MatchLine::lost_)
        .Field("news", &MatchLine::news_)
        .Field("close", &MatchLine::close_);
}

void MatchLine::OnStart() {
    ActorSingleton::OnStart();
    ConnectionEvents::OnLostConnection.AddListener<&MatchLine::OnLost>(this);
    ConnectionEvents::OnRecoveredConnection.AddListener<&MatchLine::OnMended>(this);
    ConnectionEvents::OnLoginComplete.AddListener<&MatchLine::OnMended>(this);
    KestrowLib::SceneTravel::OnTravelComplete.AddListener<&MatchLine::OnTravelled>(this);
    signals_->Subscribe<&MatchLine::OnStartedGame>(this);
    signals_->Subscribe<&MatchLine::OnFinishedGame>(this);
    signals_->Subscribe<&MatchLine::OnAbandoned>(this);
    server_->SubscribeToServerEvent(*this, "roomJoin",
                                    KestrowLib::ServerCommandHandler::Of<&MatchLine::OnRoomJoin>(this));
    if (const auto room = server_->GetLastJoinedRoom()) room_ = room->name;
    close_->OnTap(engine::Delegate<void()>::Of<&MatchLine::CloseNews>(this));
}

void MatchLine::OnLost() {
    if (!ICurrentScene::Current().IsGame()) return;
    wasLost_ = true;
    ShowLost(true);
}

void MatchLine::OnAbandoned(const AbandonedMatchSignal&) {
    isOver_ = true;
    abandonedRoom_ = room_;
}

/// The server puts whoever comes back into the match where they have a seat.
void MatchLine::OnRoomJoin(const KestrowLib::ServerCommand& command) {
    const auto room = command.Room();
    if (!room || !room->isGame) return;
    room_ = room->name;
    if (room_ == abandonedRoom_) exit_->SendAsync(false);
}

void MatchLine::OnTravelled(const std::string&, const std::string&) {
    if (ICurrentScene::Current().IsGame()) {
        wasLost_ = lost_->IsActive();
        return;
    }
    ShowLost(false);
    news_->SetActive(std::exchange(wasLost_, false) && !isOver_);
}

}  // namespace TandrelRudivirod::Presentation
