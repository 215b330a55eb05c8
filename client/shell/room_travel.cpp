#include "client/shell/room_travel.h"

#include "client/core/events/app_events.h"
#include "client/core/events/global_event_manager.h"
#include "client/core/neighbours/scene_travel.h"
#include "client/match/composition/match_state.h"
#include "client/net/objects/server_object_utils.h"
#include "client/settings/travel_blocks.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Application {
namespace {

constexpr char MatchScene[] = "match";
constexpr char FrontScene[] = "start";

bool IsIn(const char* scene) { return engine::Application::Current().Scenes().Active().Name() == scene; }

}  // namespace

void RoomTravel::Describe(engine::ClassBuilder<RoomTravel>& type) {
    type.Implements<IRoomTravel>()
        .Inject(&RoomTravel::server_)
        .Inject(&RoomTravel::modes_)
        .Inject(&RoomTravel::interruptedTurn_)
        .Inject(&RoomTravel::exitGame_);
}

void RoomTravel::Start() {
    ICurrentScene::SetCurrent(this);
    server_->SubscribeToServerEvent(*this, "roomJoin",
                                    KestrowLib::ServerCommandHandler::Of<&RoomTravel::OnRoomJoin>(this));
}

void RoomTravel::OnRoomJoin(const KestrowLib::ServerCommand& command) {
    const auto room = command.Room();
    if (!room) return;
    if (!room->isGame) {
        const std::string present = engine::Application::Current().Scenes().Active().Name();
        if (destination_.value_or(present) != FrontScene) LeaveMatch();
        return;
    }
    using Domain::GameFramework::GameModeHelper;
    const auto about = server_->GetRoomVariables("r");
    modes_->SetSelectedGameMode(
        GameModeHelper::GetGameModeFromString(KestrowLib::ServerObjectUtils::GetString(about, "mode", "")));
    GoToMatch();
}

bool RoomTravel::IsLobby() const { return IsIn(FrontScene); }
bool RoomTravel::IsGame() const { return IsIn(MatchScene); }
/// The server then puts the player into the lobby. Guests can't log out yet.
void RoomTravel::ExitGame(bool) { exitGame_->SendAsync(false); }

void RoomTravel::GoToMatch() {
    if (match_) match_->Delete();  // it may have been one of the other game
    match_ = &modes_->GetGameModeProvider();
    match_->Init();
    ++matches_;
    Travel(MatchScene);
}

/// The scene uses the services of its match until it is gone. By then the next match may have begun.
engine::Task<> RoomTravel::LeaveMatch() {
    const int match = matches_;
    co_await Travel(FrontScene);
    if (match != matches_) co_return;
    if (match_) match_->Delete();
    interruptedTurn_->Reset();
}

engine::Task<> RoomTravel::Travel(std::string scene) {
    using namespace KestrowLib::Events;
    auto& scenes = engine::Application::Current().Scenes();
    const std::string from = scenes.Active().Name();
    const int travel = ++travels_;
    destination_ = scene;
    KestrowLib::SceneTravel::Start(from, scene);
    co_await engine::Until([] { return !KestrowLib::TravelBlocks::IsAny(); });
    if (travel != travels_) co_return;  // meanwhile the server has put the player elsewhere
    destination_.reset();
    GlobalEventManager::TriggerEvent(AppLifeCycleTravelPreLoadSceneEvent(from, scene));
    const auto operation = scenes.Load(scene);
    if (!operation) co_return;
    KestrowLib::SceneTravel::Transition(from, scene);
    co_await operation->Done();
    GlobalEventManager::TriggerEvent(AppLifeCycleTravelNewSceneLoadedEvent(from, scene));
    KestrowLib::SceneTravel::Complete(from, scene);
    GlobalEventManager::TriggerEvent(AppLifeCycleTravelOutroCompletedEvent(from, scene));
}

}  // namespace TandrelRudivirod::Application
