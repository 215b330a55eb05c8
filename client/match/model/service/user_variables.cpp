/*
 * Reads the local player's variables and passes them to the providers for the seat and the
 * movements. RefreshVars picks the handler by name. A value of the wrong type has a different
 * effect in each: the list of rolls becomes empty, the current roll is read from a missing object,
 * and the zone isn't announced at all.
 */
#include "client/match/model/service/user_variables.h"

#include "client/servers/net/objects/server_object_utils.h"

namespace TandrelRudivirod::Domain::GameFramework {

void UserVariables::RefreshVars(std::string_view name, const Value& value) {
    // No word here contains another, so the order of the entries doesn't matter for these three
    // names.
    static constexpr std::pair<std::string_view, void (UserVariables::*)(const Value&)> Handlers[] = {
        {"availableDiceRollToMovements", &UserVariables::OnAvailableDiceRollToMovements},
        {"currentDiceRollToMovement", &UserVariables::OnCurrentDiceRollToMovement},
        {"playerZone", &UserVariables::OnPlayerZone}};
    if (const auto handler = FindHandler(Handlers, name)) (this->*handler)(value);
}

void UserVariables::OnAvailableDiceRollToMovements(const Value& value) {
    Providers::IAvailableMovementsProvider::Rolls rolls;
    // Anything but an array leaves rolls empty, and the empty list is still announced.
    if (const auto* array = value.If<engine::GameServerArray>()) KestrowLib::ServerArray(*array).Read(rolls);
    available_->OnAvailableMovementsReceived(std::move(rolls));
}

void UserVariables::OnCurrentDiceRollToMovement(const Value& value) {
    // Read apart: when it can't be, the last movements stay whole.
    *currentMovements_ = std::move(*ReadRecord<Models::DiceRollToMovement>(value));
    // The pointer is the same each time, so a receiver can't tell by comparing pointers that the
    // movements have changed.
    current_->OnDiceRollReceived(currentMovements_);
}

void UserVariables::OnPlayerZone(const Value& value) {
    if (const auto zone = KestrowLib::ServerObjectUtils::TryGetInt(&value)) playerZone_->OnPlayerZoneReceived(*zone);
}

void UserVariables::DisposeProviders() {
    Dispose(available_);
    Dispose(current_);
    Dispose(playerZone_);
}

}  // namespace TandrelRudivirod::Domain::GameFramework
