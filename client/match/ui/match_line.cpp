#include "client/match/ui/match_line.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/servers/net/requests/requests.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::ConnectionEvents;
using KestrowLib::ICurrentScene;

}  // namespace

void MatchLine::Describe(ClassBuilder<MatchLine>& type) {
    type.Base<ActorLifeCycle>()
        .Inject(&MatchLine::signals_)
        .Inject(&MatchLine::server_)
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
    signals_->Subscribe<&MatchLine::OnLeaving>(this);
    signals_->Subscribe<&MatchLine::OnAbandoned>(this);
    server_->SubscribeToServerEvent(*this, "roomJoin",
                                    KestrowLib::ServerCommandHandler::Of<&MatchLine::OnRoomJoin>(this));
    if (const auto room = server_->GetLastJoinedRoom()) room_ = room->name;
    close_->OnTap(engine::Delegate<void()>::Of<&MatchLine::CloseNews>(this));
}

void MatchLine::OnLost() {
    if (ICurrentScene::Current().IsGame()) isLost_ = wasLost_ = true;
}

// A match that was left without the server's knowledge

void MatchLine::OnAbandoned(const AbandonedMatchSignal& signal) {
    hadNotBegun_ = signal.NotPlaying;
    user_ = server_->GetPlayerClientUser();
    exitAgain_.Later();  // the first time was in vain
}

/// After a login the server puts the player into the match where they have a seat, and is told at once that they have
/// left it. Any other way into a room is their own wish.
void MatchLine::OnRoomJoin(const KestrowLib::ServerCommand& command) {
    const auto room = command.Room();
    if (!room) return;
    const auto user = server_->GetPlayerClientUser();
    if (std::exchange(user_, user) == user || room->name != room_)
        exitAgain_.Settle();
    else if (exitAgain_.IsMissing())
        TellServer();
    if (room->isGame && std::exchange(room_, room->name) != room->name) isOn_ = false;
}

/// Without waiting for an answer: a second question that does would be held back while the first one is missing.
void MatchLine::TellServer() {
    exitAgain_.Later();
    const auto room = server_->GetLastJoinedRoom();
    const bool isThere = room && room->name == room_ && user_ == server_->GetPlayerClientUser();
    if (isThere) KestrowLib::GameRequests::RequestExitRoom(hadNotBegun_);
}

// A match that ended without the player

void MatchLine::OnStartedGame(const Domain::Signals::Game::StartedGameSignal&) {
    isOn_ = true;
    isLeaving_ = false;
}

void MatchLine::OnTravelled(const std::string&, const std::string&) {
    if (ICurrentScene::Current().IsGame())
        wasLost_ = isLost_;
    else
        ShowNews(std::exchange(wasLost_, false) && isOn_ && !isLeaving_);
}

void MatchLine::ShowNews(bool isShown) {
    news_->SetActive(isShown);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&MatchLine::TakeBackKey>(this);
    input.RemoveOnBack(taker);
    if (isShown) input.OnBack(taker);
}

bool MatchLine::TakeBackKey() {
    CloseNews();
    return true;
}

}  // namespace TandrelRudivirod::Presentation
