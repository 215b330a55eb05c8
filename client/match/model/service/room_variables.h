/*
 * Keeps the last parsed value of each room variable for its getters, while the raw ones stay in
 * the room object. The base class drives it: Update or UpdateVars goes through RefreshVars to a
 * private handler, which stores the value and hands it to the provider. At the end of a match
 * DisposeProviders resets the step and auto move and disposes providers, but the object still
 * takes updates afterwards.
 */
#pragma once

#include "client/base/core/ioc/active_container.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/last_movement_provider.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "client/match/model/providers/status_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/service/match_variables.h"
#include "engine/net/game_server_room.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What everybody in a game room gets to know.
class RoomVariables : public MatchVariables {
public:
    // The room must not be null, because Variables reads through it without a test. Building the
    // object also resolves the providers, so their services have to be registered before.
    explicit RoomVariables(engine::GameServerRoomPtr room) : room_(std::move(room)) {}

    const engine::GameServerRoomPtr& Room() const { return room_; }
    void DisposeProviders() override;

    // The last of each, as its provider got it. None before the first.

    std::shared_ptr<const Models::GameConfig> Config() const { return lastConfig_; }
    std::shared_ptr<const Models::GameStatus> Status() const { return lastStatus_; }
    std::shared_ptr<const Models::Board> Board() const { return lastBoard_; }
    std::shared_ptr<const Models::TurnTimer> TimeTurn() const { return lastTimeTurn_; }
    /// 0 from the end of a match until the next one begins.
    int Step() const { return lastStep_; }
    // False also before the first value and after DisposeProviders, so false alone doesn't mean
    // that the server said so.
    bool AutoMove() const { return lastAutoMove_; }

protected:
    // A reference to the room's own object, not a snapshot: UpdateVars reads what it holds at the
    // time of the call.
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
    // Pointers to const: a reader may keep one across updates, since the next update puts a new
    // record in its place instead of writing into the old one.
    std::shared_ptr<const Models::GameConfig> lastConfig_;
    std::shared_ptr<const Models::GameStatus> lastStatus_;
    std::shared_ptr<const Models::Board> lastBoard_;
    std::shared_ptr<const Models::TurnTimer> lastTimeTurn_;
    int lastStep_ = 0;
    bool lastAutoMove_ = false;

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
