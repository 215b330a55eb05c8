#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "client/base/core/events/global_listeners.h"
#include "client/base/core/ioc/service.h"
#include "client/servers/net/rest/backend_record.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

struct SyncCompleteEvent;

/// What the player has of one of the game's own currencies.
struct GenericCurrencyModel : BackendRecord<GenericCurrencyModel> {
    std::int64_t Amount = 0;
    std::int64_t LastUpdate = 0;  ///< the server's time
    std::int32_t AmountInt = 0;

    static void Describe(ClassBuilder<GenericCurrencyModel>& type);
};

/// The game's own currencies, by their names on the wire: "GENERIC_1". The game server tells only their changes, so the
/// player's variables get the rest from here: with the player's settings, and when two accounts have become one.
class IGenericCurrencyManager : public IOC::IService {
public:
    using Currencies = std::map<std::string, GenericCurrencyModel>;

    /// From the backend. Fails with a RestResponseException.
    virtual engine::Task<Currencies> GetGenericCurrencies() = 0;
};

class GenericCurrencyManager : public IGenericCurrencyManager,
                               public IOC::IPostInjectionHook,
                               private Events::GlobalListeners {
public:
    ~GenericCurrencyManager() override { ClearEventListeners(); }
    void PostInjection() override;

    engine::Task<Currencies> GetGenericCurrencies() override;

private:
    void OnSettingsSynced(const SyncCompleteEvent& event);
    void OnMerged();
    void Refresh();
    engine::Task<> TellPlayer(engine::CancellationToken login);

    engine::CancellationSource login_;  ///< that the answer is for
};

}  // namespace KestrowLib
