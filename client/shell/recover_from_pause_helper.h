#pragma once

#include "client/core/game_names.h"
#include "client/match/providers/status_provider.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/shell/room_travel.h"

namespace TandrelRudivirod::Presentation::Helpers {

/// What the scene "RecoveredConnectionScene" is there for: it replaces a match that the player comes back to after a
/// pause, and leads at once to where the server has the player now.
class RecoverFromPauseHelper : public Actor {
public:
    static void Describe(ClassBuilder<RecoverFromPauseHelper>& type);

protected:
    void OnStart() override;

private:
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exitGame_;
    ServiceBridge<Domain::Requests::IDestroyRookieRequest> destroyRookie_;
    ServiceBridge<Application::IRoomTravel> travel_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;
    Ref<SceneObject> waiting_;  ///< seen while there is no connection
};

}  // namespace TandrelRudivirod::Presentation::Helpers
