#pragma once

#include <cstdint>
#include <functional>

#include "client/servers/net/users/currency_type.h"
#include "engine/data/value.h"

/// Asked before something is spent. A player who is short gets an offer; where the campaigns have none, they come to
/// where the currency is sold:
///   if (!CurrencyHelper::CheckForCoins(price, true)) return;
namespace TandrelRudivirod::Presentation::Helpers::CurrencyHelper {

/// What campaigns are told besides the amounts.
using ClientData = std::function<engine::Table()>;
/// With `send` the shortage is told to the campaigns.
using CurrencyChecker = bool (*)(std::int64_t price, bool send, const ClientData& clientData);

/// None for currencies that nobody pays with.
CurrencyChecker GetCurrencyChecker(KestrowLib::CurrencyType currency);

bool CheckForCoins(std::int64_t price, bool send, const ClientData& clientData = {});
bool CheckForCredits(std::int64_t price, bool send, const ClientData& clientData = {});
bool CheckForEnergy(std::int64_t price, bool send, const ClientData& clientData = {});
/// A player who never had any is offered none.
bool CheckForPetXp(std::int64_t price, bool send, const ClientData& clientData = {});

}  // namespace TandrelRudivirod::Presentation::Helpers::CurrencyHelper
