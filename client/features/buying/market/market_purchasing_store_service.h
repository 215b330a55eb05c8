#pragma once

#include "client/features/buying/market/market_iap.h"
#include "client/features/buying/purchases/base_in_apps_service.h"

namespace KestrowLib::Services::InApps::MarketPurchasing {

/// Products that will be asked for together.
struct RegisterRequest {
    std::vector<ProductDataPtr> Products;
    engine::CompletionSource<bool> OnComplete;
    double LastUpdated = 0;  ///< in seconds since the start
};

/// Sells through the app store of the device. It also takes up what the store delivers by itself: purchases that were
/// paid late, or that an earlier run didn't see arrive. Those of another player wait until that one logs in.
class MarketPurchasingStoreService : public BaseInAppsService {
public:
    static void Describe(engine::ClassBuilder<MarketPurchasingStoreService>& type);
    void PostInjection() override;

protected:
    engine::Task<bool> InitStore() override;
    engine::Task<bool> RegisterProducts(std::vector<ProductDataPtr> products, bool silent) override;
    using BaseInAppsService::RegisterProducts;
    void OnRequestEnded(const PurchaseOutcome& outcome) override;
    bool PutBack(const ReceiptPtr& receipt) override;
    void OnAppLoginEvent(const Events::AppLoginEvent& event) override;

private:
    static IMarketIAP::Definitions ChooseInitialProducts(const IMarketIAP::Definitions& ofDevice);
    bool AreKnown(const std::vector<ProductDataPtr>& products) const;
    engine::Task<> Flush(std::shared_ptr<RegisterRequest> batch);
    engine::Task<bool> Fetch(std::vector<ProductDataPtr> products);
    void AddToCatalogue(const AppStore::Product& product);
    void Recover(const AppStore::Product& bought);

    IOC::ServiceBridge<IMarketIAP> market_;
    std::shared_ptr<RegisterRequest> currentBatch_;  ///< none: the next product begins one
    bool isFetching_ = false;
    std::vector<AppStore::Product> ofOthers_;  ///< paid by players who aren't here
};

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
