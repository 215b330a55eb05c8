#pragma once

#include "client/features/buying/market/market_iap.h"

namespace KestrowLib::Services::InApps::MarketPurchasing {

/// Takes the money through the app store.
class MarketPurchaser : public IProductPurchaser {
public:
    static void Describe(engine::ClassBuilder<MarketPurchaser>& type);
    engine::Task<PurchaseOutcome> Purchase(ProductPtr product, PaymentZone zone) override;

private:
    IOC::ServiceBridge<IMarketIAP> market_;
};

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
