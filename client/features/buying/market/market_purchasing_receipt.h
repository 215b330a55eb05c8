#pragma once

#include "client/features/buying/market/app_store.h"

namespace KestrowLib::Services::InApps::MarketPurchasing {

/// Proves a purchase in the app store.
class MarketPurchasingReceipt : public BaseReceipt {
public:
    static std::shared_ptr<const MarketPurchasingReceipt> Create(ProductPtr product, AppStore::Product bought,
                                                                 PaymentZone zone);

    const AppStore::Product& MarketProduct() const { return bought_; }
    /// The store's own receipt in Base64; empty when there is none.
    std::string Payload() const override { return payload_; }
    /// Whoever paid, also when somebody else plays now.
    std::int64_t UserId() const override { return payer_ ? payer_ : BaseReceipt::UserId(); }
    std::string TransactionId() const override { return bought_.TransactionId; }

private:
    using BaseReceipt::BaseReceipt;

    AppStore::Product bought_;
    std::string payload_;
    std::int64_t payer_ = 0;
};

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
