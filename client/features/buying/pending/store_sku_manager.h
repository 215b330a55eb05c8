#pragma once

#include <string>
#include <vector>

#include "client/features/buying/market/app_store.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// Asks the backend what is sold on this device, before the app store is started.
class StoreSKUManager {
public:
    using StoreProductDefinition = AppStore::Definition;
    struct DevicePayments {
        std::vector<StoreProductDefinition> Products;
        bool Success = false;
    };

    static engine::Task<DevicePayments> RequestDevicePayments();

    /// An element that makes no sense is left out.
    static DevicePayments ParseResponse(const std::optional<engine::Table>& response);
    /// Throws an engine::EngineException for an unknown one.
    static Services::InApps::PurchaseType GetProductType(const std::string& type);
};

}  // namespace KestrowLib
