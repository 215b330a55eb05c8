#include "client/features/buying/web_payments/boa_compra_product.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/buying/records/currency_pack.h"
#include "client/features/buying/web_payments/popup_boacompra_webview.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/web/web_request.h"

namespace KestrowLib::Services::InApps::BoaCompra {
namespace {

using Model::Store::CurrencyPack;

constexpr CommonLogCategories Log = CommonLogCategories::Store;
constexpr int TimeOut = 30;

/// What the purchase was about; whether it was paid is the result's matter.
class BoaCompraReceipt : public BaseReceipt {
public:
    BoaCompraReceipt(ProductPtr product, PaymentZone zone, std::int64_t payer)
        : BaseReceipt(std::move(product), zone), payer_(payer) {}
    std::int64_t UserId() const override { return payer_; }
    std::string Payload() const override { return "e30="; }  // an empty table: the page tells nothing more

private:
    std::int64_t payer_;
};

/// None for a pack that can't be paid there.
const CurrencyPack* FindPack(const IProduct& product) {
    const auto* const pack = std::any_cast<CurrencyPack>(&product.Data().Payload);
    const bool isValid = pack && !pack->Currency.empty() && !pack->FormatPrice.empty() && pack->IdCurrencyPack != -1 &&
                         pack->IdCurrencyPackFilter != -1;
    return isValid ? pack : nullptr;
}

engine::Task<WebResponse> RequestParameters(const CurrencyPack& pack) {
    const std::string path =
        RESTClient::MakePath("/api/payment/boacompra/{0}/{1}/{2}/{3}",
                             {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel(),
                              std::to_string(pack.IdCurrencyPack), std::to_string(pack.IdCurrencyPackFilter)});
    const engine::Table query{{"currencyType", pack.Currency},
                              {"paymentMethod", BoaCompraProduct::Method},
                              {"kestrowToken", ConnectionHelpers::GetAuthTokenString()}};
    const engine::Table headers{{engine::ArrivesOnceHeader, ""}};  // each call begins an order
    return HTTPClient::GetAsync(ProjectSettings::GetGameHost() + path, query, TimeOut, headers);
}

/// The page may never come: a travel takes it away, or the tutorial lets nothing open. With it goes whoever could
/// answer, and the task is cancelled.
engine::Task<PurchaseResult> OpenCheckout(const BoaCompraRequestParams& parameters) {
    engine::CompletionSource<PurchaseResult> answer;
    const auto onCompleted =
        PopupBoacompraWebview::OnCompleted::Free([answer](PurchaseResult result) mutable { answer.Complete(result); });
    const auto init = [url = parameters.Url, form = BoaCompraProduct::GetPostData(parameters),
                       onCompleted](PopupBoacompraWebview& popup) { popup.Init(url, form, onCompleted); };
    PopupWebview::OpenWebview<PopupBoacompraWebview>(engine::Delegate<void(PopupBoacompraWebview&)>::Free(init));
    return answer.Task();
}

engine::Task<PurchaseResult> Pay(BoaCompraRequestParams parameters) {
    const engine::Task<PurchaseResult> answer = OpenCheckout(parameters);
    try {
        const PurchaseResult result = co_await answer;
        co_return result;
    } catch (const engine::OperationCanceledException&) {
    }
    co_await engine::NextFrame();  // what has taken the page away is still at it
    co_return PurchaseResult::UserCancelled;
}

}  // namespace

void BoaCompraRequestParams::UpdateObject(const ServerObject& source) {
    const std::pair<std::string*, const char*> fields[] = {
        {&StoreId, "store_id"},
        {&Return, "return"},
        {&NotifyUrl, "notify_url"},
        {&CurrencyCode, "currency_code"},
        {&OrderId, "order_id"},
        {&OrderDescription, "order_description"},
        {&Amount, "amount"},
        {&ClientEmail, "client_email"},
        {&HashKey, "hash_key"},
        {&TestMode, "test_mode"},
        {&PaymentId, "payment_id"},
        {&Language, "language"},
        {&Url, "url"},
    };
    for (const auto& [field, key] : fields) *field = source.GetString(key);
}

void BoaCompraProduct::Describe(engine::ClassBuilder<BoaCompraProduct>& type) {
    type.With(IOC::ServiceQualifierAttribute(Method));
}

std::string BoaCompraProduct::GetPostData(const BoaCompraRequestParams& parameters) {
    const bool isTest = IAdminMenu::Current().UseTestPurchase();
    const engine::Table fields{
        {"store_id", parameters.StoreId},     {"return", parameters.Return},
        {"notify_url", parameters.NotifyUrl}, {"currency_code", parameters.CurrencyCode},
        {"order_id", parameters.OrderId},     {"order_description", parameters.OrderDescription},
        {"amount", parameters.Amount},        {"client_email", parameters.ClientEmail},
        {"hash_key", parameters.HashKey},     {"test_mode", isTest ? "1" : parameters.TestMode},
        {"language", parameters.Language},    {"mobile", "1"},
    };
    return Extensions::MiscExt::ToPostBody(fields);
}

engine::Task<PurchaseOutcome> BoaCompraProduct::Purchase(ProductPtr product, PaymentZone zone) {
    const PurchaseOutcome unavailable{PurchaseResult::ProductUnavailable, nullptr};
    const CurrencyPack* const pack = FindPack(*product);
    if (!pack || ConnectionHelpers::GetAuthTokenString().empty()) co_return unavailable;
    const std::int64_t payer = IGameClient::Current().GetPlayerKestrowId();  // may log out at the checkout
    const WebResponse response = co_await RequestParameters(*pack);
    if (response.HasError()) KWLog::E(Log)("[BoaCompra] Error: {0}", response.DisplayError());
    if (response.HasError() || !response.GetResultHash() || !CurrentScene::Get()) co_return unavailable;
    KWLog::L(Log)("[BoaCompra] Got request params");

    const auto parameters = BoaCompraRequestParams::CreateOrEmpty(*response.GetResultHash());
    PurchaseResult result = co_await Pay(parameters);
    // The page knows that nothing was paid: a failure isn't a doubt that somebody has to write letters about.
    if (result == PurchaseResult::Unknown) result = PurchaseResult::PaymentDeclined;
    PurchaseOutcome outcome{result, nullptr};
    // Without a receipt a failure is one: nobody takes it for something that was bought before.
    if (result == PurchaseResult::Success || result == PurchaseResult::UserCancelled)
        outcome.Receipt = std::make_shared<BoaCompraReceipt>(product, zone, payer);
    co_return outcome;
}

engine::Task<PurchaseOutcome> BoaCompraProduct::Verify(PurchaseResult, ProductPtr, ReceiptPtr receipt, PaymentZone) {
    co_return PurchaseOutcome{PurchaseResult::Success, receipt};
}

}  // namespace KestrowLib::Services::InApps::BoaCompra
