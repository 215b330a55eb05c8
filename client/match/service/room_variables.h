#pragma once

#include "client/core/ioc/active_container.h"
#include "client/match/providers/auto_move_provider.h"
#include "client/match/providers/config_provider.h"
#include "client/match/providers/last_movement_provider.h"
#include "client/match/providers/last_timer_provider.h"
#include "client/match/providers/pawns_provider.h"
#include "client/match/providers/players_provider.h"
#include "client/match/providers/status_provider.h"
#include "client/match/providers/step_provider.h"
#include "client/match/service/match_variables.h"
#include "engine/net/game_server_room.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What everybody in a game room gets to know.
class RoomVariables : public MatchVariables {
public:
    explicit RoomVariables(engine::GameServerRoomPtr room) : room_(std::move(room)) {}

    const engine::GameServerRoomPtr& Room() const { return room_; }
    void DisposeProviders() override;

protected:
    const engine::GameServerObject& Variables() const override { return room_->variables; }
    void RefreshVars(std::string_view name, const Value& value) override;

private:
    void OnConfig(const Value& value);
    void OnStatus(const Value& value);
    void OnBoard(const Value& value);
    void OnLastTurnTimer(const Value& value);
    void OnStep(const Value& value);
    void OnAutoMove(const Value& value);

    template <class Provider>
    using Bridge = KestrowLib::IOC::ServiceBridge<Provider>;
    using Services = KestrowLib::IOC::ActiveContainer;

    engine::GameServerRoomPtr room_;
    Bridge<Providers::IConfigProvider> config_ = Services::Resolve<Providers::IConfigProvider>();
    Bridge<Providers::IStatusProvider> status_ = Services::Resolve<Providers::IStatusProvider>();
    Bridge<Providers::ILastMovementProvider> lastMovement_ = Services::Resolve<Providers::ILastMovementProvider>();
    Bridge<Providers::IPlayersProvider> players_ = Services::Resolve<Providers::IPlayersProvider>();
    Bridge<Providers::IPawnsProvider> pawns_ = Services::Resolve<Providers::IPawnsProvider>();
    Bridge<Providers::IBoardProvider> board_ = Services::Resolve<Providers::IBoardProvider>();
    Bridge<Providers::ILastTimerProvider> lastTimer_ = Services::Resolve<Providers::ILastTimerProvider>();
    Bridge<Providers::IStepProvider> step_ = Services::Resolve<Providers::IStepProvider>();
    Bridge<Providers::IAutoMoveProvider> autoMove_ = Services::Resolve<Providers::IAutoMoveProvider>();
};

}  // namespace TandrelRudivirod::Domain::GameFramework
