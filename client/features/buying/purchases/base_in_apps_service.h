#pragma once

#include <deque>
#include <map>

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_listeners.h"
#include "client/features/buying/purchases/purchase_request.h"
#include "client/screens/views/ui_view_service.h"

namespace KestrowLib::Services::InApps {

/// The catalogue, the queue of purchases and the popups at their ends. What is left to a platform's service is the way
/// to its store.
///
/// A purchase waits until there is a store, a login and a scene; one that can't begin within ten seconds of the tap
/// ends, one that is paid already goes on waiting.
class BaseInAppsService : public IInAppsService, protected Events::GlobalListeners, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<BaseInAppsService>& type);
    ~BaseInAppsService() override { ClearEventListeners(); }
    void PostInjection() override;

    bool IsReady() const override { return isReady_; }
    void Init(OnStoreInitializedDelegate onInitialized) override;

    engine::Task<bool> RegisterProducts(std::vector<StorePackRecord> packs, bool silent) override;
    engine::Task<bool> RegisterProducts(std::vector<CampaignPack> packs, bool silent) override;
    ProductDataPtr GetOrAddProductData(const StorePackRecord& pack) override;
    ProductDataPtr GetOrAddProductData(const CampaignPack& pack) override;
    bool RemoveProductData(const std::string& sku) override { return catalogue_.erase(sku) > 0; }
    std::vector<ProductDataPtr> Catalogue() const override;

    ProductPtr TryRequestProduct(const std::string& sku, const std::string& paymentMethod) override;
    ProductPtr TryRequestProduct(ProductDataPtr data, const std::string& paymentMethod) override;

    void Purchase(ProductPtr product, PaymentZone zone, OnPurchaseCompleteDelegate onComplete, bool silent) override;
    /// For a product that is paid for already.
    void Purchase(ProductPtr product, ReceiptPtr pendingReceipt, PaymentZone zone,
                  OnPurchaseCompleteDelegate onComplete, bool silent);
    bool TryPurchase(ProductDataPtr data, PaymentZone zone, const std::string& paymentMethod,
                     OnPurchaseCompleteDelegate onComplete, bool silent) override;
    void ShowPurchaseError(PurchaseResult result) override;

    static bool IsInProgress(const std::string& sku) { return PurchaseTracker::IsInProgress(sku); }
    /// The purchases that haven't ended yet, the one under way first.
    const std::deque<std::shared_ptr<PurchaseRequest>>& Requests() const { return requests_; }

protected:
    /// The way to the store: whether it can be used.
    virtual engine::Task<bool> InitStore() = 0;
    virtual engine::Task<bool> RegisterProducts(std::vector<ProductDataPtr> products, bool silent) = 0;
    /// A purchase is over, also one that broke off before anybody saw its receipt.
    virtual void OnRequestEnded(const PurchaseOutcome& /*outcome*/) {}
    /// True for a receipt that another player has to show: it is put back, and nobody is told.
    virtual bool PutBack(const ReceiptPtr& /*receipt*/) { return false; }
    virtual void OnAppLoginEvent(const Events::AppLoginEvent&);

    /// What the app store says of its products holds. Of two packs the newer one does.
    ProductDataPtr GetOrAddProductData(ProductDataPtr data);
    /// Throws one of the exceptions above.
    ProductPtr RequestProduct(ProductDataPtr data, const std::string& paymentMethod);
    /// There is somebody who can read a popup: in the lobby or in a match, not on the way there.
    virtual bool CanVerify() const;
    virtual bool CanPurchase() const;

private:
    struct Feedback {
        PurchaseOutcome outcome;
        OnPurchaseCompleteDelegate onComplete = {};
        std::string product = {};  ///< its name
        std::int64_t buyer = 0;    ///< 0: whoever plays
    };

    engine::Task<> StartStore();
    engine::Task<> TellStart(OnStoreInitializedDelegate onInitialized);
    void Enqueue(std::shared_ptr<PurchaseRequest> request);
    engine::Task<> ProcessRequests();
    engine::Task<> GiveUpInTime(std::shared_ptr<PurchaseRequest> request);
    void OnPlayerGone();
    bool IsPlayerBusy() const;
    void EndRequest(PurchaseRequest& request, const PurchaseOutcome& outcome);
    void ShowProgress() const;
    void ShowFeedback(Feedback feedback);
    engine::Task<> TellLater(Feedback feedback);
    engine::Task<> ProcessFeedback();

    IOC::ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
    std::map<std::string, ProductDataPtr> catalogue_;
    std::deque<std::shared_ptr<PurchaseRequest>> requests_;
    std::deque<Feedback> pendingFeedback_;
    bool isReady_ = false, isStarting_ = false;
};

}  // namespace KestrowLib::Services::InApps
