#include "client/features/buying/market/verifiers.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/features/buying/market/market_purchasing_receipt.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"

namespace KestrowLib::Services::InApps {

using Extensions::MiscExt::Fmt;
using Kestrow::SDK::Extensions::EnumExtensions::ToString;

namespace {

constexpr CommonLogCategories VerifierLog = CommonLogCategories::Store;
constexpr int VerifyTimeout = 60;
constexpr std::int64_t CreditedBefore = 409;
/// Seconds that the line to the game server gets to come back after a pause: the payment was one.
constexpr float LongestPause = 5;

PurchaseResult ReadAnswer(const WebResponse& response) {
    if (!response.HasData()) return PurchaseResult::PendingVerify;
    const auto& answer = response.GetResultHash();
    const auto* isConsumed = answer ? (*answer)["consume"].If<bool>() : nullptr;
    if (isConsumed && *isConsumed)
        return response.ResponseCode() == CreditedBefore ? PurchaseResult::DuplicateTransaction
                                                         : PurchaseResult::Success;
    const auto* error = answer ? (*answer)["error"].If<std::string>() : nullptr;
    KWLog::E(VerifierLog)("Failed to verify receipt with backend due to: {0}", error ? *error : response.Data());
    return PurchaseResult::PendingVerify;
}

}  // namespace

engine::Task<PurchaseResult> BackendVerifier::AskBackend(ProductPtr product, ReceiptPtr receipt) {
    const std::string url = Fmt("{0}/api/{1}/{2}/", ProjectSettings::GetGameHost(),
                                ProjectSettings::GetPaymentEndpoint(), ProjectSettings::GetGameName());
    const engine::Table fields{{"data", receipt->Payload()},
                               {"idUser", std::to_string(receipt->UserId())},
                               {"transactionId", receipt->TransactionId()},
                               {"product", Kestrow::SDK::Extensions::CipherExt::ToBase64(product->Data().Serialize())}};
    engine::CompletionSource<PurchaseResult> result;
    const auto onAnswer = HTTPClient::Completion::Free(
        [result](const WebResponse& response) mutable { result.Complete(ReadAnswer(response)); });
    HTTPClient::SendFormStatic(url, fields, onAnswer, {}, VerifyTimeout);
    return result.Task();
}

engine::Task<PurchaseOutcome> BackendVerifier::Verify(PurchaseResult, ProductPtr product, ReceiptPtr receipt,
                                                      PaymentZone) {
    const PurchaseResult result = co_await AskBackend(product, receipt);
    co_return PurchaseOutcome{result, receipt};
}

}  // namespace KestrowLib::Services::InApps

namespace KestrowLib::Services::InApps::MarketPurchasing {

void MarketVerifier::Describe(engine::ClassBuilder<MarketVerifier>& type) {
    type.Inject(&MarketVerifier::market_).Inject(&MarketVerifier::server_);
}

engine::Task<PurchaseOutcome> MarketVerifier::Verify(PurchaseResult purchase, ProductPtr product, ReceiptPtr receipt,
                                                     PaymentZone) {
    const auto own = std::dynamic_pointer_cast<const MarketPurchasingReceipt>(receipt);
    if (!own) throw engine::EngineException("This receipt isn't one of the app store");
    KWLog::L(VerifierLog)("Verify Purchase Result: {0}", InApps::ToString(purchase));
    PurchaseOutcome outcome{PurchaseResult::Unknown, receipt};
    if (!own->MarketProduct().HasReceipt()) co_return outcome;

    const float latest = engine::Application::Current().Clock().Time() + LongestPause;
    co_await engine::Until([this, latest] {
        return !server_->IsPauseInProgress() || engine::Application::Current().Clock().Time() >= latest;
    });
    outcome.Result = co_await AskBackend(product, receipt);
    if (outcome.Result == PurchaseResult::PendingVerify) co_return outcome;
    market_->ConfirmPendingPurchase(own->MarketProduct());
    KWLog::L(VerifierLog)("The app store knows that {0} has arrived", own->Sku());
    co_return outcome;
}

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
