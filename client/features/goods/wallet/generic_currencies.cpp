#include "client/features/goods/wallet/generic_currencies.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/user_settings_manager.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

void GenericCurrencyModel::Describe(ClassBuilder<GenericCurrencyModel>& type) {
    BackendKeys(type)
        .Field("amount", &GenericCurrencyModel::Amount)
        .Field("lastUpdate", &GenericCurrencyModel::LastUpdate)
        .Field("amountInt", &GenericCurrencyModel::AmountInt);
}

void GenericCurrencyManager::PostInjection() {
    AddEventListener<&GenericCurrencyManager::OnSettingsSynced>(this);
    ConnectionEvents::OnPostMerge.AddListener<&GenericCurrencyManager::OnMerged>(this);
}

void GenericCurrencyManager::OnSettingsSynced(const SyncCompleteEvent& event) {
    const bool isOfPlayer = dynamic_cast<const IUserSettingsManager*>(event.Manager.Get());
    if (isOfPlayer && event.State == SyncSettingsState::CompleteSync) Refresh();
}

/// What the backend says now holds, also when it is older than what one of the two accounts had.
void GenericCurrencyManager::OnMerged() {
    const auto merge = IOC::ActiveContainer::Resolve<IConnectionData>()->MergeResult();
    if (merge == UserMergeResponse::NOTHING_TO_MERGE) return;
    if (UserVariables* const player = IGameClient::Current().PlayerVariables())
        for (auto& [currency, balance] : player->CustomCurrencies) balance.lastUpdate = -1;
    Refresh();
}

void GenericCurrencyManager::Refresh() {
    if (ProjectSettings::GameHasGenericCurrencies()) TellPlayer((login_ = {}).Token());
}

engine::Task<GenericCurrencyManager::Currencies> GenericCurrencyManager::GetGenericCurrencies() {
    return Backend::Get<Currencies>("/user/genericCurrency/" + std::to_string(ProjectSettings::GetGameId()));
}

/// The settings are there before the game server has said who plays.
engine::Task<> GenericCurrencyManager::TellPlayer(engine::CancellationToken login) {
    try {
        const Currencies currencies = co_await GetGenericCurrencies();
        std::map<std::string, UserVariables::Balance> balances;
        for (const auto& [name, currency] : currencies) balances[name] = {currency.Amount, currency.LastUpdate};
        const std::function<bool()> isPlayerKnown = [] {
            const UserVariables* player = IGameClient::Current().PlayerVariables();
            return player && player->IsLocalPlayer();
        };
        co_await engine::Until(isPlayerKnown, login);
        UserVariables& player = *IGameClient::Current().PlayerVariables();
        // Nothing was gained: whoever shows them changes at once.
        if (player.UpdateUserGenericCurrencies(balances)) player.OnValuesChanged.InvokeSafe(player, false, false);
    } catch (const engine::OperationCanceledException&) {  // somebody else plays
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::HTTP)("Error getting generic currencies: {0}", error.what());
    }
}

}  // namespace KestrowLib
