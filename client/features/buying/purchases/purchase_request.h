#pragma once

#include <set>

#include "client/features/buying/purchases/in_apps_service.h"

namespace KestrowLib::Services::InApps {

/// One purchase on its way from the tap to the goods.
class PurchaseRequest : public virtual engine::Tracked {
public:
    enum class State { Queued, Recording, Buying, Verifying, Finished };

    /// With a receipt it is paid for already, and only has to be shown to the backend.
    PurchaseRequest(ProductPtr product, ReceiptPtr pendingReceipt, PaymentZone zone,
                    OnPurchaseCompleteDelegate onComplete, bool silent);

    const std::int64_t Buyer;  ///< who has tapped; 0 while the server hasn't said who plays
    const ProductPtr Product;
    const PaymentZone Zone;
    const bool Silent;
    OnPurchaseCompleteDelegate OnComplete;

    State CurrentState() const { return state_; }
    bool IsActive() const { return state_ != State::Queued && !HasEnded(); }
    bool HasEnded() const { return state_ == State::Finished; }
    /// What proves that it was paid; none before that.
    const ReceiptPtr& PendingReceipt() const { return receipt_; }

    /// Goes all the way. Never fails: whatever goes wrong is a result.
    engine::Task<PurchaseOutcome> Perform();
    /// A request that ends without having begun.
    void Finish() { state_ = State::Finished; }
    std::string ToString() const;

private:
    engine::Task<PurchaseOutcome> Purchase();
    engine::Task<PurchaseOutcome> Verify(PurchaseResult purchase);

    ReceiptPtr receipt_;
    State state_ = State::Queued;
};

/// The products that are being bought.
class PurchaseTracker {
public:
    static void Push(const std::string& sku) { Skus().insert(sku); }
    /// False when it wasn't there.
    static bool Pop(const std::string& sku) {
        const auto found = Skus().find(sku);
        if (found == Skus().end()) return false;
        Skus().erase(found);
        return true;
    }
    static bool IsInProgress(const std::string& sku) { return Skus().contains(sku); }

private:
    /// One entry for each purchase: the same product may wait twice.
    static std::multiset<std::string>& Skus();
};

}  // namespace KestrowLib::Services::InApps
