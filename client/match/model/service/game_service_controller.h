/*
 * Declares the service through which match code reaches its game room. Questions about the room
 * and the player pass straight to the server client, requests go out as commands, and what the
 * server sends arrives in private handlers. The variables of the room and of the local player live
 * in two holders, shared out by pointer, which pass the values on to the match's providers.
 * Outgoing commands take one of three senders, which differ in whether they address the lobby's
 * side or the room, and in whether the step goes along.
 */
#pragma once

#include <memory>
#include <set>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/providers/winners_provider.h"
#include "client/match/model/service/game_service_signals.h"
#include "client/match/model/service/i_game_service_controller.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace TandrelRudivirod::Domain::GameFramework {

class InvalidUserException : public engine::EngineException {
public:
    // The text is fixed and holds no id, so code that logs this has to add which user was meant.
    InvalidUserException() : EngineException("Somebody has entered a room whom nobody names") {}
};

/// Listens to the game server for the room that the player sits in. It lives as long as the program: a match may be
/// joined at any time, and again after the connection was lost.
class GameServiceController : public IGameServiceController, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<GameServiceController>& type);
    // The bridges below get no service from their declarations, so work that needs one has to wait
    // for this hook instead of running in a constructor.
    void PostInjection() override;

    engine::GameServerObject GetRoomVariables(std::string_view name) const override {
        // The view is copied into a string here, so it has to stay valid only until this call
        // returns.
        return server_->GetRoomVariables(std::string(name));
    }
    std::int64_t GetPlayerKestrowId() const override { return server_->GetPlayerKestrowId(); }
    engine::GameServerRoomPtr GetLastJoinedRoom() const override { return server_->GetLastJoinedRoom(); }

    // Callers share the holder: a pointer kept from an earlier call stays valid after the
    // controller takes a new one, but is then no longer the current one.
    std::shared_ptr<GameFramework::RoomVariables> RoomVariables() const override { return roomVariables_; }
    std::shared_ptr<GameFramework::UserVariables> UserVariables() const override { return userVariables_; }
    void CreateRoomVariables() override;
    void CreateUserVariables() override;
    void ForceUpdateRoomAndUserVariables() override;
    void ResetData() override;

    void RequestPlayGame(const std::string& token, GameMode mode, Callback callback) override;
    void RequestExitGame(bool notPlaying, Callback callback) override;
    void RequestAcceptDice(int diceIndex, Callback callback) override;
    void RequestRolledDice(Callback callback) override;
    void RequestMove(const std::vector<int>& diceValues, const Models::PawnId& pawn, Callback callback) override;
    void RequestEndTurn(Callback callback) override;
    void RequestManualAbsent(bool isAbsent, Callback callback) override;
    void RequestAcceptWin(bool accept, Callback callback) override;
    void RequestDestroyRookie(Callback callback) override;

private:
    using Command = KestrowLib::ServerCommand;
    using Params = engine::GameServerObject;

    void OnRoomVariablesUpdate(const Command& command);
    void OnUserVariablesUpdate(const Command& command);
    void OnJoinRoom(const Command& command);
    void OnUserEnterRoom(const Command& command);
    void OnUserExitRoom(const Command& command);
    void OnReceivedPlayerStatus(const Command& command);
    void OnClientReadyReceived(const Command& command);
    void OnGameWinnersReceived(const Command& command);
    void OnNewPlayerAdded(const Command& command);
    void OnManualAbsent(const Command& command);

    /// To the lobby's side of the server.
    void SendRequest(const std::string& name, const Params& parameters, Callback callback);
    /// With the step that this client knows, so that the server can refuse what comes too late.
    void SendRoomRequest(const std::string& name, Params parameters, Callback callback);
    // Without the step the server can't judge by it whether such a command comes too late.
    void SendRoomRequestWithoutStep(const std::string& name, const Params& parameters, Callback callback);

    template <class Service>
    using Bridge = KestrowLib::IOC::ServiceBridge<Service>;

    Bridge<KestrowLib::IGameServerClient> server_;
    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<Providers::IStepProvider> step_;
    Bridge<Providers::IPlayerStatusProvider> playerStatus_;
    Bridge<Providers::IWinnersProvider> winners_;
    Bridge<IGameModeLoader> modes_;
    Bridge<KestrowLib::IOnlineSystemAnalytics> analytics_;

    std::shared_ptr<GameFramework::RoomVariables> roomVariables_;
    std::shared_ptr<GameFramework::UserVariables> userVariables_;
    // A set, so an id that is put in twice still counts once.
    std::set<std::int32_t> usersInRoom_;
    // Starts at -1 while no room's seats are known.
    std::int32_t seatedRoom_ = -1;  ///< whose seats are known
};

}  // namespace TandrelRudivirod::Domain::GameFramework
