#pragma once

#include <optional>
#include <string>

#include "client/core/ioc/service_bridge.h"
#include "client/core/neighbours/i_current_scene.h"
#include "client/match/composition/i_game_mode_loader.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/turn/before_disconnection_state_provider.h"

namespace TandrelRudivirod::Application {

/// Takes the player to where the game server puts them: into a match, or back to the front.
class IRoomTravel : public KestrowLib::IOC::IService {
public:
    virtual void Start() = 0;
    /// Puts the match together anew that the player has a seat in.
    virtual void GoToMatch() = 0;
    virtual void GoToFront() = 0;
};

class RoomTravel : public IRoomTravel, public KestrowLib::ICurrentScene {
public:
    static void Describe(engine::ClassBuilder<RoomTravel>& type);
    void Start() override;
    void GoToMatch() override;
    void GoToFront() override { LeaveMatch(); }

    bool IsLobby() const override;
    bool IsGame() const override;
    void ExitGame(bool isLogoutPending) override;

private:
    void OnRoomJoin(const KestrowLib::ServerCommand& command);
    engine::Task<> LeaveMatch();
    engine::Task<> Travel(std::string scene);

    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    KestrowLib::IOC::ServiceBridge<Domain::GameFramework::IGameModeLoader> modes_;
    KestrowLib::IOC::ServiceBridge<Domain::StateMachines::Game::IBeforeDisconnectionStateProvider> interruptedTurn_;
    KestrowLib::IOC::ServiceBridge<Domain::Requests::IExitGameRequest> exitGame_;
    engine::Ref<Kestrow::SDK::Gameplay::IGameModeProvider> match_;  ///< that of the last match
    int matches_ = 0;
    int travels_ = 0;
    std::optional<std::string> destination_;  ///< while something holds the travel back
};

}  // namespace TandrelRudivirod::Application
