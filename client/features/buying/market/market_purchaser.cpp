#include "client/features/buying/market/market_purchaser.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/features/buying/market/market_purchasing_receipt.h"

namespace KestrowLib::Services::InApps::MarketPurchasing {
namespace {

constexpr CommonLogCategories MarketLog = CommonLogCategories::Store;

PurchaseResult ToPurchaseResult(const IMarketIAP::Delivery& delivery) {
    if (delivery.Success) return PurchaseResult::Success;
    using AppStore::FailureReason;
    switch (delivery.Reason) {
        case FailureReason::PurchasingUnavailable:
            return PurchaseResult::StoreNotReady;
        case FailureReason::ExistingPurchasePending:
            return PurchaseResult::ExistingPurchasePending;
        case FailureReason::ProductUnavailable:
            return PurchaseResult::ProductUnavailable;
        case FailureReason::SignatureInvalid:
            return PurchaseResult::SignatureInvalid;
        case FailureReason::UserCancelled:
            return PurchaseResult::UserCancelled;
        case FailureReason::PaymentDeclined:
            return PurchaseResult::PaymentDeclined;
        case FailureReason::DuplicateTransaction:
            return PurchaseResult::DuplicateTransaction;
        case FailureReason::Unknown:
            break;
    }
    return PurchaseResult::Unknown;
}

/// The store says what is wrong. A receipt that proves nothing would make an unknown failure of it.
bool SpeaksForItself(PurchaseResult result) {
    return result != PurchaseResult::Success && result != PurchaseResult::UserCancelled &&
           result != PurchaseResult::Unknown;
}

}  // namespace

void MarketPurchaser::Describe(engine::ClassBuilder<MarketPurchaser>& type) { type.Inject(&MarketPurchaser::market_); }

engine::Task<PurchaseOutcome> MarketPurchaser::Purchase(ProductPtr product, PaymentZone zone) {
    const std::string sku = product->Data().Sku;
    if (!market_->GetProduct(sku)) {  // an offer may name a pack that no shop has listed yet
        const IMarketIAP::Definitions offered{{sku, product->Data().Type}};
        co_await market_->FetchAdditionalProducts(offered);
    }
    const std::optional<IMarketIAP::Delivery> delivery = co_await market_->BuyProduct(sku);
    PurchaseOutcome outcome;
    if (!delivery) {
        const auto known = market_->GetProduct(sku);
        const bool isSold = known && known->IsAvailable;
        outcome.Result = isSold ? PurchaseResult::StoreNotReady : PurchaseResult::ProductUnavailable;
        co_return outcome;
    }
    KWLog::L(MarketLog)("Convert Purchase Complete Failure Reason Result: {0}", std::int64_t(delivery->Reason));
    outcome.Result = ToPurchaseResult(*delivery);
    KWLog::L(MarketLog)("Convert Purchase Failure Reason Result: {0}", outcome.Result);
    outcome.Receipt = MarketPurchasingReceipt::Create(product, delivery->Bought, zone);
    if (!outcome.Receipt->HasReceipt() && SpeaksForItself(outcome.Result)) outcome.Receipt = nullptr;
    co_return outcome;
}

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
