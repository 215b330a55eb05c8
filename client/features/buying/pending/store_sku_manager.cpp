#include "client/features/buying/pending/store_sku_manager.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;
using Services::InApps::PurchaseType;

constexpr CommonLogCategories SkuLog = CommonLogCategories::StoreSKUs;
constexpr int SkuTimeout = 30;

std::string Json(const engine::Value& value) { return engine::WriteJson(value).value_or(""); }

AppStore::Definition ReadDefinition(const engine::Table& element) {
    if (element.IsEmpty()) throw engine::EngineException("It is empty");
    const auto& [sku, type] = *element.begin();
    const auto* text = type.If<std::string>();
    return {sku, StoreSKUManager::GetProductType(text ? *text : "")};
}

}  // namespace

engine::Task<StoreSKUManager::DevicePayments> StoreSKUManager::RequestDevicePayments() {
    KWLog::L(SkuLog)("Requesting SKU's");
    const std::string url = Fmt("{0}/api/payment/{1}/{2}/devicePayments", ProjectSettings::GetGameHost(),
                                ProjectSettings::GetEnvironmentLabel(), ProjectSettings::GetGameName());
    const engine::Table query{{"version", ProjectSettings::GetGameVersionLabel()}};
    const WebResponse response = co_await HTTPClient::GetAsync(url, query, SkuTimeout);
    if (!response.HasError()) co_return ParseResponse(response.GetResultHash());
    KWLog::E(SkuLog)("Requesting SKU's with error: {0}", response.DisplayError());
    co_return DevicePayments();
}

StoreSKUManager::DevicePayments StoreSKUManager::ParseResponse(const std::optional<engine::Table>& response) {
    if (!response) {
        KWLog::E(SkuLog)("Couldn't parse server response");
        return {};
    }
    const auto* elements = (*response)[ProjectSettings::GetPaymentPlatform()].If<engine::ValueList>();
    if (!elements) {
        KWLog::E(SkuLog)("Expecting an array in server response: {0}", Json(*response));
        return {};
    }
    DevicePayments payments{.Success = true};
    for (std::size_t i = 0; i < elements->size(); ++i) {
        const auto* element = (*elements)[i].If<engine::Table>();
        if (!element) {
            KWLog::W(SkuLog)("Expecting an object as array {0}th element of array: {1}", std::int64_t(i),
                             Json(*response));
            continue;
        }
        try {
            payments.Products.push_back(ReadDefinition(*element));
        } catch (const std::exception& error) {
            KWLog::E(SkuLog, KWLog::IsEnabled(SkuLog))("Error parsing product {0} with error: {1}",
                                                       element->IsEmpty() ? Json(*element) : element->begin()->first,
                                                       error.what());
        }
    }
    return payments;
}

PurchaseType StoreSKUManager::GetProductType(const std::string& type) {
    if (type == "InAppProduct") return PurchaseType::Consumable;
    if (type == "SubscriptionProduct") return PurchaseType::Subscription;
    throw engine::EngineException("Invalid product type received");
}

}  // namespace KestrowLib
