#include "client/features/game_client/currency_sinks.h"

#include <algorithm>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/server/default_game_server_settings.h"

namespace KestrowLib::CurrencySinks {

Price PriceOf(const std::string& name, Price usual) {
    const auto* const sink = Settings::DefaultGameServerSettings::GetDeleteCurrencyByName(name);
    if (!sink || sink->Configurations.empty()) return usual;
    const auto* const player = IGameClient::Current().PlayerVariables();
    const std::int32_t group = player ? player->GetTestANIndex(std::int32_t(sink->Configurations.size())) : 0;
    const auto& price = sink->Configurations[std::size_t(std::max(group, 0))];  // nobody is in no group
    return {price.Amount, CurrencyTypeConv::FromInt(price.Currency).value_or(usual.currency)};
}

}  // namespace KestrowLib::CurrencySinks
