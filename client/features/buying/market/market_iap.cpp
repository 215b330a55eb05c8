#include "client/features/buying/market/market_iap.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "engine/app/application.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

using AppStore::FailureReason;

constexpr CommonLogCategories MarketLog = CommonLogCategories::Store;
/// Seconds that a player may take to pay. What is paid later is delivered all the same.
constexpr double LongestPayment = 600;

}  // namespace

void MarketIAPPayload::Describe(ClassBuilder<MarketIAPPayload>& type) {
    type.Field("userId", &MarketIAPPayload::UserId);
}

std::string MarketIAPPayload::Write(std::int64_t account) {
    MarketIAPPayload payload;
    payload.UserId = account;
    return engine::WriteJson(payload.ToHash(true)).value();
}

std::int64_t MarketIAPPayload::Read(const std::string& developerPayload) {
    const auto table = engine::ParseJsonTable(developerPayload);
    return table ? CreateOrNull<MarketIAPPayload>(*table, true).UserId : 0;
}

void MarketIAP::Describe(engine::ClassBuilder<MarketIAP>& type) { type.Inject(&MarketIAP::store_); }

void MarketIAP::PostInjection() {
    store_->Bought.AddListener<&MarketIAP::OnBought>(this);
    store_->Failed.AddListener<&MarketIAP::OnFailed>(this);
}

engine::Task<bool> MarketIAP::Init(Definitions products) {
    if (isInitialized_) {
        KWLog::L(MarketLog)("Already initialized, returning current instance.");
        co_return true;
    }
    for (const auto& product : products)
        KWLog::L(MarketLog)("Adding product {0} of type {1}", product.Id, std::int64_t(product.Type));
    isInitialized_ = co_await store_->Start(products);
    if (!isInitialized_) KWLog::E(MarketLog)("Initialization failed reason: {0}", "the app store can't be used");
    for (const auto& product : store_->Products())
        KWLog::L(MarketLog)("Registered product: {0}", product.Definition.Id);
    co_return isInitialized_;
}

engine::Task<bool> MarketIAP::FetchAdditionalProducts(Definitions products) {
    if (!isInitialized_) return engine::Task<bool>::Done(false);
    return store_->Add(std::move(products));
}

std::optional<AppStore::Product> MarketIAP::GetProduct(const std::string& sku) const {
    for (auto& product : store_->Products())
        if (product.Definition.Id == sku) return std::move(product);
    return {};
}

engine::Task<std::optional<IMarketIAP::Delivery>> MarketIAP::BuyProduct(std::string sku) {
    const auto product = GetProduct(sku);
    if (!isInitialized_ || !product || !product->IsAvailable) {
        KWLog::E(MarketLog)(isInitialized_ ? "Purchasing product FAIL. Product was not found or it is not available "
                                             "for purchase. {0}"
                                           : "Purchasing product FAIL. IAP not initialized: {0}",
                            sku);
        co_return std::nullopt;
    }
    KWLog::L(MarketLog)("Purchasing product asynchronously: {0}", sku);
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    // Nobody would ever get what nobody has paid for.
    if (account == 0) co_return std::nullopt;
    waiting_ = Waiting{sku, account};
    if (!store_->Buy(sku, MarketIAPPayload::Write(account))) {
        waiting_.reset();
        co_return std::nullopt;
    }
    co_await engine::UntilOrAfter(LongestPayment, [this] { return waiting_->answer.has_value(); });
    std::optional<Delivery> answer = waiting_->answer;
    waiting_.reset();
    if (!answer) answer = Delivery{false, *product, FailureReason::ExistingPurchasePending};
    co_return answer;
}

bool MarketIAP::IsWaitedFor(const Product& product) const {
    if (!waiting_ || waiting_->answer || waiting_->sku != product.Definition.Id) return false;
    const std::int64_t account = MarketIAPPayload::Read(product.DeveloperPayload);
    return account == 0 || account == waiting_->account;
}

void MarketIAP::OnBought(const Product& product) {
    if (product.HasReceipt() && !purchaseLock_.insert(product.TransactionId).second) return;
    KWLog::L(MarketLog)("Processing purchase product: {0}", product.Definition.Id);
    if (IsWaitedFor(product))
        waiting_->answer = Delivery{true, product};
    else if (product.HasReceipt())
        OnPurchaseComplete.InvokeSafe(product);
}

/// The store may refuse to sell what was paid before, and bring the receipt of that.
void MarketIAP::OnFailed(const Product& product, FailureReason reason) {
    KWLog::L(MarketLog)("On Purchase Failure Reason: {0}", std::int64_t(reason));
    if (reason == FailureReason::DuplicateTransaction && product.HasReceipt()) {
        OnBought(product);
        if (!waiting_ || waiting_->answer || waiting_->sku != product.Definition.Id) return;
        // Whoever wanted to buy waits in vain: the old purchase is another player's, or is being credited right now.
        reason = IsWaitedFor(product) ? FailureReason::ExistingPurchasePending : FailureReason::ProductUnavailable;
        waiting_->answer = Delivery{false, GetProduct(waiting_->sku).value_or(Product()), reason};
    } else if (IsWaitedFor(product)) {
        waiting_->answer = Delivery{reason == FailureReason::DuplicateTransaction, product, reason};
    }
}

}  // namespace KestrowLib
