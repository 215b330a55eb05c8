#pragma once

#include <optional>
#include <set>

#include "client/base/core/serialization/hashable.h"
#include "client/features/buying/market/app_store.h"

namespace KestrowLib {

/// What the app store keeps of each purchase for the game: whose it is.
struct MarketIAPPayload : Kestrow::SDK::Serialization::Record<MarketIAPPayload> {
    std::int64_t UserId = 0;
    static void Describe(ClassBuilder<MarketIAPPayload>& type);

    static std::string Write(std::int64_t account);
    /// 0 when the text doesn't say it.
    static std::int64_t Read(const std::string& developerPayload);
};

/// The one place that hears the app store. Each delivery has one taker: the purchase that waits for this very product
/// of this player, else OnPurchaseComplete. Meanwhile the transaction is locked, and the store's repetitions are not
/// heard.
class IMarketIAP : public IOC::IService {
public:
    using Product = AppStore::Product;
    using Definitions = std::vector<AppStore::Definition>;

    /// How the store ended a purchase.
    struct Delivery {
        bool Success = false;
        Product Bought;
        AppStore::FailureReason Reason = AppStore::FailureReason::Unknown;
    };

    /// Something was paid that nobody here waits for.
    Kestrow::SDK::React::Event<const Product&> OnPurchaseComplete;

    virtual engine::Task<bool> Init(Definitions products) = 0;
    virtual engine::Task<bool> FetchAdditionalProducts(Definitions products) = 0;
    /// None when the store doesn't know it.
    virtual std::optional<Product> GetProduct(const std::string& sku) const = 0;
    virtual std::vector<Product> Products() const = 0;

    /// One at a time. Nothing when the store can't sell it.
    virtual engine::Task<std::optional<Delivery>> BuyProduct(std::string sku) = 0;
    virtual void ConfirmPendingPurchase(const Product& product) = 0;
    /// Whoever took the delivery is done with it.
    virtual void ReleasePurchaseLock(const std::string& transactionId) = 0;
};

class MarketIAP : public IMarketIAP, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<MarketIAP>& type);
    void PostInjection() override;

    engine::Task<bool> Init(Definitions products) override;
    engine::Task<bool> FetchAdditionalProducts(Definitions products) override;
    std::optional<Product> GetProduct(const std::string& sku) const override;
    std::vector<Product> Products() const override { return store_->Products(); }
    engine::Task<std::optional<Delivery>> BuyProduct(std::string sku) override;
    void ConfirmPendingPurchase(const Product& product) override { store_->Confirm(product.TransactionId); }
    void ReleasePurchaseLock(const std::string& transactionId) override { purchaseLock_.erase(transactionId); }

private:
    struct Waiting {
        std::string sku;
        std::int64_t account = 0;
        std::optional<Delivery> answer{};
    };

    void OnBought(const Product& product);
    void OnFailed(const Product& product, AppStore::FailureReason reason);
    bool IsWaitedFor(const Product& product) const;

    IOC::ServiceBridge<AppStore::IAppStore> store_;
    std::optional<Waiting> waiting_;
    std::set<std::string> purchaseLock_;  ///< transactions that somebody has taken
    bool isInitialized_ = false;
};

}  // namespace KestrowLib
