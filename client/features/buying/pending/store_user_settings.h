#pragma once

#include <string>
#include <vector>

#include "client/features/buying/purchases/products.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings::User {

/// A product that the player has begun to buy, and in which store.
struct ActivePurchase : Kestrow::SDK::Serialization::Record<ActivePurchase> {
    using PurchaseType = Services::InApps::PurchaseType;

    ActivePurchase() = default;
    /// In the store of this device.
    ActivePurchase(std::string sku, PurchaseType type);
    static void Describe(ClassBuilder<ActivePurchase>& type);

    std::string Endpoint, Sku;
    PurchaseType Type = PurchaseType::Consumable;

    friend bool operator==(const ActivePurchase& a, const ActivePurchase& b) {
        return a.Endpoint == b.Endpoint && a.Sku == b.Sku && a.Type == b.Type;
    }
};

struct StoreUserSettingsChangedEvent : BaseSettingsChangedEvent<class StoreUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The purchases that haven't arrived yet, so that the next start can tell the app store about their products.
class StoreUserSettings : public SettingsGroup<StoreUserSettings, StoreUserSettingsChangedEvent> {
public:
    using ProductPtr = Services::InApps::ProductPtr;
    using ReceiptPtr = Services::InApps::ReceiptPtr;

    static void Describe(ClassBuilder<StoreUserSettings>& type);

    /// The purchases that this device's store has under way.
    std::vector<ActivePurchase> ActivePurchases() const;

    // Both end when the change has been saved, or couldn't be, or that takes too long; at once when there is none. They
    // never fail: a purchase doesn't depend on them.

    static engine::Task<> StartPurchase(ProductPtr product);
    /// Everything about its product is forgotten.
    static engine::Task<> FinishPurchase(ReceiptPtr receipt);

private:
    engine::Task<> Save();

    std::vector<ActivePurchase> activePurchases_;
};

}  // namespace KestrowLib::Settings::User
