#pragma once

#include "client/match/board/pets/pet_records.h"

/// Whether a pet can reach its next level now.
namespace TandrelRudivirod::Presentation::PetUpgrader {

/// With `sendDecisionPoints` a player who is short of something gets an offer for it: one at a time.
bool IsValidUpgrade(const Domain::Pets::PetStatus& petInfo, bool sendDecisionPoints);
/// The player can pay that much.
bool EnoughCurrencies(const Domain::Pets::PetLevel& costToLevelUp, bool sendDecisionPoints);

}  // namespace TandrelRudivirod::Presentation::PetUpgrader
