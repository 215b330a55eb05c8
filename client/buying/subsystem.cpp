/*
 * Connects the store with the rest of the game: its user settings, its services and an adapter
 * behind IPurchases. The adapter holds no store itself but looks it up in the active container on
 * each call, so the services added here must be in that container before StartStore.
 */
#include "client/buying/market/app_store_stand_in.h"
#include "client/buying/market/market_purchaser.h"
#include "client/buying/market/market_purchasing_store_service.h"
#include "client/buying/market/verifiers.h"
#include "client/buying/pending/store_user_settings.h"
#include "client/core/ioc/active_container.h"
#include "client/core/ioc/bucket.h"
#include "client/subsystems.h"

namespace {

using namespace KestrowLib::Services::InApps;

/// What the scenes and the start of the game want of the store.
class Purchases : public KestrowLib::IPurchases {
public:
    void StartStore() override { Store().Init({}); }
    void RegisterProducts(const engine::GameServerArray& currencyPacks,
                          engine::Delegate<void()> onRegistered) override {
        using Pack = IInAppsService::StorePackRecord;
        // The callback is captured by value, because the registration may finish after this call
        // has returned.
        Store().RegisterProducts(Pack::CreateFromArray(currencyPacks), true).OnDone([onRegistered] { onRegistered(); });
    }

private:
    static IInAppsService& Store() { return KestrowLib::IOC::ActiveContainer::Resolve<IInAppsService>().Service(); }
};

void AddTypes(engine::TypeRegistry& types) {
    // Static, since SetCurrent gets a bare pointer and the object has to outlive this function.
    static Purchases purchases;
    // An implementation that was set earlier stays in charge.
    if (!KestrowLib::IPurchases::HasCurrent()) KestrowLib::IPurchases::SetCurrent(&purchases);
    types.Add<KestrowLib::Settings::User::StoreUserSettings>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace MarketPurchasing;
    // IProduct is bound twice, once for each store's kind of product.
    services.Add<KestrowLib::AppStore::IAppStore, KestrowLib::AppStore::AppStoreStandIn>()
        .Add<KestrowLib::IMarketIAP, KestrowLib::MarketIAP>()
        .Add<IProductPurchaser, MarketPurchaser>()
        .Add<IPurchaseVerifier, MarketVerifier>()
        .Add<IInAppsService, MarketPurchasingStoreService>()
        .Add<IProduct, Mobile::PlayStoreProduct>()
        .Add<IProduct, Mobile::HuaweiProduct>();
}

}  // namespace

const Subsystem Subsystems::Buying{.addTypes = AddTypes, .addServices = AddServices};
