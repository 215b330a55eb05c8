/*
 * Lets other features sell single packs through the in-app service. Packs are fetched from the
 * backend and registered with the service; price and purchase then find the product by its data
 * and the pack's payment platform. Nothing is kept here: the service is resolved anew for each
 * call.
 */
#include "client/features/buying/shop/packs_manager.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib {

using Services::InApps::IInAppsService;
using Services::InApps::PaymentZone;

IInAppsService& PacksManager::Store() { return IOC::ActiveContainer::Resolve<IInAppsService>().Service(); }

engine::Task<std::vector<PacksManager::Pack>> PacksManager::RequestPackByUId(std::string packUid) {
    const std::string path =
        RESTClient::MakePath("payment/{0}/{1}/pack/uid/{2}",
                             {ProjectSettings::GetEnvironmentLabel(), ProjectSettings::GetGameName(), packUid});
    const engine::Table answer = co_await Backend::Get<engine::Table>(path);
    std::vector<Pack> packs = Pack::CreateFromArray(ServerObject(answer).GetCollection("currencyPacks"));
    // Awaited before the packs are handed out, so that the caller can ask for their prices at
    // once. Its answer doesn't change what is returned.
    co_await Store().RegisterProducts(packs, false);
    co_return packs;
}

engine::Task<bool> PacksManager::RegisterPacksWithStore(std::vector<Pack> packs) {
    return Store().RegisterProducts(std::move(packs), false);
}

std::string PacksManager::GetExternalPrice(const Pack& pack) {
    // The platform picks the way to pay; with none for it there is no product, and so no price.
    const auto product = Store().TryRequestProduct(Store().GetOrAddProductData(pack), pack.PaymentPlatform);
    if (product) return product->Data().Price;
    KWLog::E(CommonLogCategories::Store)("StoreBandWidget: Unknown payment method for ({0})", pack.PaymentUID);
    return "???";
}

void PacksManager::BeginPurchase(const Pack& pack, engine::Delegate<void(PurchaseResult)> onComplete) {
    IInAppsService& store = Store();
    if (!store.IsReady()) return store.ShowPurchaseError(PurchaseResult::StoreNotReady);
    // Whatever isn't coins counts as the credits store, even a pack without a currency.
    const PaymentZone zone = pack.IsOf(CurrencyType::Coins) ? PaymentZone::COINS_STORE : PaymentZone::CREDITS_STORE;
    // Holds its own copy of onComplete, as the purchase ends after this function has returned, and
    // drops the second argument, which callers here don't get.
    const auto tell = [onComplete](PurchaseResult result, const auto&) { onComplete(result); };
    store.TryPurchase(store.GetOrAddProductData(pack), zone, pack.PaymentPlatform,
                      Services::InApps::OnPurchaseCompleteDelegate::Free(tell));
}

}  // namespace KestrowLib
