#include "client/features/buying/market/app_store_stand_in.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/web/web_request.h"

namespace KestrowLib::AppStore {
namespace {

using engine::Table;
using engine::ValueList;
using Extensions::MiscExt::Fmt;
using Extensions::MiscExt::GetString;

constexpr int TimeOut = 30;

std::string StoreFile() { return engine::Application::Current().Settings().data + "/app_store.json"; }

/// Nothing when the test servers don't answer.
engine::Task<std::optional<Table>> AskServers(std::string what, Table query, Table headers = {}) {
    const std::string url = ProjectSettings::GetGameHost() + "/sandbox/store/" + what;
    headers.Set("Accept-Language", ILocales::Current().CI().Name());
    const WebResponse response = co_await HTTPClient::GetAsync(url, query, TimeOut, headers);
    if (response.HasError()) co_return std::nullopt;
    co_return response.GetResultHash();
}

Product ReadProduct(const Table& table) {
    Product product;
    product.Definition = {GetString(table, "id"), Services::InApps::PurchaseType(table["type"].ToInt64())};
    product.Title = GetString(table, "title");
    product.CurrencyCode = GetString(table, "currency");
    product.LocalizedPrice = table["price"].ToDouble();
    product.Price = ILocales::Current().CI().Format(product.LocalizedPrice, "N2") + " " + product.CurrencyCode;
    product.IsAvailable = table["available"] != engine::Value(false);
    return product;
}

}  // namespace

void AppStoreStandIn::Describe(engine::ClassBuilder<AppStoreStandIn>& type) { type.Inject(&AppStoreStandIn::dialogs_); }

void AppStoreStandIn::PostInjection() {
    Load();
    AddEventListener<&AppStoreStandIn::OnAppPause>(this);
}

engine::Task<bool> AppStoreStandIn::Start(std::vector<Definition> products) {
    const bool isOpen = co_await Add(products);
    if (isOpen) Deliver();
    co_return isOpen;
}

/// What is sold may have changed since the game was started.
engine::Task<bool> AppStoreStandIn::Add(std::vector<Definition> products) {
    const Table noQuery;
    const std::optional<Table> answer = co_await AskServers("products", noQuery);
    const auto* range = answer ? (*answer)["products"].If<ValueList>() : nullptr;
    if (!range) co_return false;
    range_.clear();
    for (const engine::Value& product : *range)
        if (const auto* table = product.If<Table>()) range_.push_back(ReadProduct(*table));
    for (const Definition& product : products) known_.push_back(product.Id);
    co_return true;
}

std::vector<Product> AppStoreStandIn::Products() const {
    std::vector<Product> known;
    for (const Product& product : range_)
        if (std::find(known_.begin(), known_.end(), product.Definition.Id) != known_.end()) known.push_back(product);
    return known;
}

const Product* AppStoreStandIn::Find(const std::string& id) const {
    const auto found =
        std::find_if(range_.begin(), range_.end(), [&](const auto& it) { return it.Definition.Id == id; });
    return found == range_.end() ? nullptr : &*found;
}

// What the person does

bool AppStoreStandIn::Buy(const std::string& id, const std::string& developerPayload) {
    const Product* const product = Find(id);
    if (!product || !product->IsAvailable) return false;
    Product wanted = *product;
    wanted.DeveloperPayload = developerPayload;
    Sell(std::move(wanted));
    return true;
}

engine::Task<> AppStoreStandIn::Sell(Product product) {
    const auto isOpen = [](const Product& purchase) { return !purchase.HasReceipt(); };
    const auto open = std::find_if(purchases_.begin(), purchases_.end(), isOpen);
    if (open != purchases_.end()) {
        const Product old = *open;
        purchases_.erase(open);
        const Answer answer = co_await AskPerson(old, true);
        if (answer == Answer::Later) purchases_.push_back(old);
        if (answer == Answer::Pay) co_await Pay(old);
        Save();
    }
    const Answer answer = co_await AskPerson(product, false);
    if (answer == Answer::Cancel) co_return Failed.InvokeSafe(product, FailureReason::UserCancelled);
    if (answer == Answer::Later) {
        purchases_.push_back(product);
        Save();
        co_return Failed.InvokeSafe(product, FailureReason::ExistingPurchasePending);
    }
    const bool isPaid = co_await Pay(product);
    if (!isPaid) Failed.InvokeSafe(product, FailureReason::PurchasingUnavailable);
}

engine::Task<AppStoreStandIn::Answer> AppStoreStandIn::AskPerson(Product product, bool isOld) {
    const ILocales& texts = ILocales::Current();
    engine::CompletionSource<int> button;
    const auto answered = [button](int pressed) mutable { button.Complete(pressed); };
    dialogs_->Ask(texts.Get("AppStore.StandIn.Title"),
                  texts.Get(isOld ? "AppStore.StandIn.OpenPurchase" : "AppStore.StandIn.Purchase",
                            {product.Title, product.Price}),
                  {texts.Get("AppStore.StandIn.Pay"), texts.Get("Generic.Cancel"), texts.Get("AppStore.StandIn.Later")},
                  engine::Delegate<void(int)>::Free(answered));
    const int pressed = co_await button.Task();
    co_return Answer(pressed);
}

/// The money has gone when the file says so. Whatever happens from here on, the purchase is delivered until somebody
/// confirms it.
engine::Task<bool> AppStoreStandIn::Pay(Product product) {
    const Table sale{{"product", product.Definition.Id}, {"payload", product.DeveloperPayload}};
    const Table paysOnce{{engine::ArrivesOnceHeader, ""}};
    const std::optional<Table> receipt = co_await AskServers("receipt", sale, paysOnce);
    if (!receipt) co_return false;
    product.TransactionId = GetString(*receipt, "TransactionID");
    product.Receipt = engine::WriteJson(*receipt).value();
    purchases_.push_back(product);
    Save();
    for (int delivery = 0; delivery < 2; ++delivery) Bought.InvokeSafe(product);
    co_return true;
}

engine::Task<> AppStoreStandIn::Deliver() {
    co_await engine::NextFrame();
    const std::vector<Product> unfinished = purchases_;
    for (const Product& purchase : unfinished)
        if (purchase.HasReceipt()) Bought.InvokeSafe(purchase);
}

void AppStoreStandIn::OnAppPause(const Events::AppLifeCyclePauseEvent& event) {
    if (!event.PauseState && !range_.empty()) Deliver();
}

void AppStoreStandIn::Confirm(const std::string& transactionId) {
    std::erase_if(purchases_, [&](const Product& it) { return it.HasReceipt() && it.TransactionId == transactionId; });
    Save();
}

// What it remembers

void AppStoreStandIn::Load() {
    const auto json = engine::ParseJson(engine::ReadTextFile(StoreFile()).value_or("[]"));
    const auto* purchases = json ? json->If<ValueList>() : nullptr;
    if (!purchases) return KWLog::E(CommonLogCategories::Store)("The app store has forgotten its purchases");
    for (const engine::Value& value : *purchases) {
        const auto* table = value.If<Table>();
        if (!table) continue;
        Product purchase = ReadProduct(*table);
        purchase.TransactionId = GetString(*table, "transaction");
        purchase.Receipt = GetString(*table, "receipt");
        purchase.DeveloperPayload = GetString(*table, "payload");
        purchases_.push_back(std::move(purchase));
    }
}

void AppStoreStandIn::Save() const {
    ValueList purchases;
    for (const Product& purchase : purchases_)
        purchases.push_back(Table{{"id", purchase.Definition.Id},
                                  {"type", std::int64_t(purchase.Definition.Type)},
                                  {"title", purchase.Title},
                                  {"price", purchase.LocalizedPrice},
                                  {"currency", purchase.CurrencyCode},
                                  {"transaction", purchase.TransactionId},
                                  {"receipt", purchase.Receipt},
                                  {"payload", purchase.DeveloperPayload}});
    if (const auto problem = engine::ReplaceFile(StoreFile(), engine::WriteJson(purchases, true).value()))
        KWLog::E(CommonLogCategories::Store)("The app store can't keep its purchases: {0}", *problem);
}

}  // namespace KestrowLib::AppStore
