#pragma once

#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/buying/purchases/products.h"
#include "client/features/buying/records/currency_pack.h"
#include "client/shell/neighbours/i_purchases.h"
#include "engine/base/errors.h"

namespace KestrowLib::Services::InApps {

// How purchases end, told by the global event manager. See i_purchases.h for what the servers report.

struct StoreControllerOnPurchaseEvent : StoreControllerEvent {
    StoreControllerOnPurchaseEvent(ReceiptPtr receipt, InApps::PaymentZone zone)
        : Receipt(std::move(receipt)), PaymentZone(zone) {}
    const ReceiptPtr Receipt;
    const InApps::PaymentZone PaymentZone;
};
/// The player has the goods.
struct StoreControllerOnPurchaseSuccessEvent : StoreControllerOnPurchaseEvent {
    using StoreControllerOnPurchaseEvent::StoreControllerOnPurchaseEvent;
};
/// Paid, but the goods are still to come.
struct StoreControllerOnPurchaseFailedEvent : StoreControllerOnPurchaseEvent {
    using StoreControllerOnPurchaseEvent::StoreControllerOnPurchaseEvent;
};
struct StoreControllerOnPurchaseCancelledEvent : StoreControllerOnPurchaseEvent {
    using StoreControllerOnPurchaseEvent::StoreControllerOnPurchaseEvent;
};

struct MissingProduct : engine::EngineException {
    explicit MissingProduct(const std::string& sku) : EngineException("No products has been registered for " + sku) {}
};
struct MissingProductImplementation : engine::EngineException {
    explicit MissingProductImplementation(const std::string& sku)
        : EngineException("Missing or invalid product implementation for " + sku) {}
};
struct MissingPaymentMethod : engine::EngineException {
    explicit MissingPaymentMethod(const std::string& paymentMethod)
        : EngineException("No IProduct has been registered for payment method " + paymentMethod) {}
};

using OnStoreInitializedDelegate = engine::Delegate<void(bool success)>;
/// Called once, when the player has read what came of the purchase.
using OnPurchaseCompleteDelegate = engine::Delegate<void(PurchaseResult result, ReceiptPtr receipt)>;

/// Sells for real money:
///   price_->SetText(store_->GetOrAddProductData(pack)->Price);
///   store_->TryPurchase(store_->GetOrAddProductData(pack), PaymentZone::COINS_STORE, pack.PaymentPlatform);
/// Purchases run one at a time. Each ends with one answer: a popup tells it, then the completion is called. What has
/// been paid and not credited is taken up again by itself, at the next start at the latest.
class IInAppsService : public IOC::IService {
public:
    using StorePackRecord = Model::Store::CurrencyPack;
    using CampaignPack = Kestrow::SDK::Campaign::Actors::CurrencyPack;

    virtual bool IsReady() const = 0;
    /// Starts the store unless it runs. Each call is answered, and a StoreInitializedEvent follows.
    virtual void Init(OnStoreInitializedDelegate onInitialized = {}) = 0;

    /// Makes the packs known to the app store, which then tells their prices. Silent ones show no popup meanwhile.
    virtual engine::Task<bool> RegisterProducts(std::vector<StorePackRecord> packs, bool silent) = 0;
    virtual engine::Task<bool> RegisterProducts(std::vector<CampaignPack> packs, bool silent) = 0;

    /// The app store has told what it charges for a product, perhaps long after the pack was shown.
    Kestrow::SDK::React::Event<const ProductData&> OnPriced;
    /// With the price of the app store, if it has told one, else with that of the pack.
    virtual ProductDataPtr GetOrAddProductData(const StorePackRecord& pack) = 0;
    virtual ProductDataPtr GetOrAddProductData(const CampaignPack& pack) = 0;
    virtual bool RemoveProductData(const std::string& sku) = 0;
    virtual std::vector<ProductDataPtr> Catalogue() const = 0;

    /// None for a product that isn't known, or that can't be paid for that way; the log says why.
    virtual ProductPtr TryRequestProduct(const std::string& sku, const std::string& paymentMethod) = 0;
    virtual ProductPtr TryRequestProduct(ProductDataPtr data, const std::string& paymentMethod) = 0;

    virtual void Purchase(ProductPtr product, PaymentZone zone, OnPurchaseCompleteDelegate onComplete = {},
                          bool silent = false) = 0;
    /// False when there is no such product, which the player is told; nobody is called back then.
    virtual bool TryPurchase(ProductDataPtr data, PaymentZone zone, const std::string& paymentMethod,
                             OnPurchaseCompleteDelegate onComplete = {}, bool silent = false) = 0;
    /// In the same words as after a purchase. Successes and cancelled purchases say nothing.
    virtual void ShowPurchaseError(PurchaseResult result) = 0;
};

}  // namespace KestrowLib::Services::InApps
