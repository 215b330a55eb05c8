#include "client/features/pets/looks/pet_upgrader.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/currency_helper.h"

namespace TandrelRudivirod::Presentation {

using Domain::Pets::ParsedCurrency;

/// The level comes first: nobody is offered anything for a pet that can't rise.
bool PetUpgrader::IsValidUpgrade(const Domain::Pets::PetStatus& petInfo, bool sendDecisionPoints) {
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    const Domain::Pets::PetUserSummary& pet = petInfo.UserSummary;
    if (!player || !player->CustomCurrencies.contains(KestrowLib::CurrencyType::Generic2)) return false;
    if (pet.Level.CostsToLevelUp.empty() || pet.Level.Level.Value() >= pet.Pet.MaxLevel.Value()) return false;
    return EnoughCurrencies(pet.Level, sendDecisionPoints);
}

bool PetUpgrader::EnoughCurrencies(const Domain::Pets::PetLevel& costToLevelUp, bool sendDecisionPoints) {
    using namespace Helpers;
    const std::int64_t coins = costToLevelUp.PriceIn(ParsedCurrency::Coins);
    const std::int64_t experience = costToLevelUp.PriceIn(ParsedCurrency::PetExperience);
    const bool hasCoins = CurrencyHelper::CheckForCoins(coins, sendDecisionPoints);
    // Whoever is short of both gets one offer: a second one would open over the first.
    return CurrencyHelper::CheckForPetXp(experience, sendDecisionPoints && hasCoins) && hasCoins;
}

}  // namespace TandrelRudivirod::Presentation
