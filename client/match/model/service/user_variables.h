/*
 * Turns the variables of the server's user object into the seat and the movements for the
 * providers. It takes the same path as RoomVariables, from Update through RefreshVars to a
 * handler, but keeps only the current movements itself, in a record that is overwritten in place.
 * Whoever holds that record sees it change with the next update.
 */
#pragma once

#include "client/base/core/ioc/active_container.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/model/providers/player_zone_provider.h"
#include "client/match/model/service/match_variables.h"
#include "engine/net/game_server_room.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What only the local player gets to know: the seat, and the movements to choose from.
class UserVariables : public MatchVariables {
public:
    // The user must not be null, since Variables reads through the pointer without a test.
    explicit UserVariables(engine::GameServerUserPtr user) : user_(std::move(user)) {}

    const engine::GameServerUserPtr& User() const { return user_; }
    void DisposeProviders() override;

protected:
    // Refers to the user's own object, so UpdateVars reads its present state.
    const engine::GameServerObject& Variables() const override { return user_->variables; }
    void RefreshVars(std::string_view name, const Value& value) override;

private:
    void OnAvailableDiceRollToMovements(const Value& value);
    void OnCurrentDiceRollToMovement(const Value& value);
    void OnPlayerZone(const Value& value);

    template <class Provider>
    using Bridge = KestrowLib::IOC::ServiceBridge<Provider>;
    using Services = KestrowLib::IOC::ActiveContainer;

    engine::GameServerUserPtr user_;
    /// One record for the whole match.
    std::shared_ptr<Models::DiceRollToMovement> currentMovements_ = std::make_shared<Models::DiceRollToMovement>();
    // Of these three, only current_ is given a pointer to something that this object goes on
    // writing to; the rolls are moved out and the zone is passed as a number.
    Bridge<Providers::IAvailableMovementsProvider> available_ =
        Services::Resolve<Providers::IAvailableMovementsProvider>();
    Bridge<Providers::ICurrentDiceRollToMovementProvider> current_ =
        Services::Resolve<Providers::ICurrentDiceRollToMovementProvider>();
    Bridge<Providers::IPlayerZoneProvider> playerZone_ = Services::Resolve<Providers::IPlayerZoneProvider>();
};

}  // namespace TandrelRudivirod::Domain::GameFramework
