#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/bucket.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/buying/counters/counters_in_front.h"
#include "client/features/buying/counters/currency_updater.h"
#include "client/features/buying/counters/older_currency_widgets.h"
#include "client/features/buying/market/app_store_stand_in.h"
#include "client/features/buying/market/market_purchaser.h"
#include "client/features/buying/market/market_purchasing_store_service.h"
#include "client/features/buying/market/verifiers.h"
#include "client/features/buying/pending/store_user_settings.h"
#include "client/features/buying/shop/popup_no_ads.h"
#include "client/features/buying/shop/popup_purchase_feedback.h"
#include "client/features/buying/shop/popup_store.h"
#include "client/features/buying/shop/shop_extras.h"
#include "client/features/buying/shop/shop_view.h"
#include "client/features/buying/web_payments/boa_compra_product.h"
#include "client/features/buying/web_payments/payment_choice.h"
#include "client/features/buying/web_payments/popup_boacompra_webview.h"
#include "client/features/buying/web_payments/popup_store_webview.h"
#include "client/features/lobby/footer.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

using namespace KestrowLib::Services::InApps;

/// What the scenes and the start of the game want of the store.
class Purchases : public KestrowLib::IPurchases {
public:
    void StartStore() override { Store().Init({}); }
    void RegisterProducts(const engine::GameServerArray& currencyPacks,
                          engine::Delegate<void()> onRegistered) override {
        using Pack = IInAppsService::StorePackRecord;
        Store().RegisterProducts(Pack::CreateFromArray(currencyPacks), true).OnDone([onRegistered] { onRegistered(); });
    }
    void RefreshStore(const engine::GameServerObject& params) override {
        if (auto* const open = KestrowLib::Node::FindPopup<KestrowLib::PopupStore>()) open->Refresh(params);
    }

private:
    static IInAppsService& Store() { return KestrowLib::IOC::ActiveContainer::Resolve<IInAppsService>().Service(); }
};

/// Seconds that the way to the lobby may take.
constexpr double LongestWayToLobby = 10;

/// In its first moment the lobby's tabs don't listen yet.
engine::Task<> OpenShopTab() {
    using namespace TandrelRudivirod::Presentation;
    const std::function<bool()> hasTabs = [] {
        const auto* const footer = engine::Application::Current().Scenes().FindFirst<FooterLobbyController>(true);
        return footer && footer->CurrentTab();
    };
    co_await engine::UntilOrAfter(LongestWayToLobby, hasTabs);
    OpenTabSignal signal;
    signal.TabType = LobbyTab::Shop;
    KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()->Publish(signal);
}

/// The lobby has a tab for it; in matches and in scenes of the older family it is a popup.
class ShopTab : public KestrowLib::IStore {
public:
    void OpenWithCurrency(KestrowLib::CurrencyType currency) override {
        auto* const scene = KestrowLib::CurrentScene::Get();
        if (KestrowLib::ICurrentScene::Current().IsGame() || dynamic_cast<KestrowLib::SpriteScene*>(scene))
            return KestrowLib::PopupStore::OpenWithCurrency(currency);
        TandrelRudivirod::Presentation::Shop::BaseShopRequests::BeginWith(currency);
        OpenShopTab();
    }
};

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::Settings::User::StoreUserSettings>();
    using namespace TandrelRudivirod::Presentation;
    types.Add<Shop::BaseShopItemView, Shop::BaseShopRequests, Shop::BaseShopView, Shop::ShopExtras>();
    types.Add<Ui::Currencies::CountersInFront, Ui::Currencies::CurrencyEnabler, Ui::Currencies::CurrencyUpdater>();
    using namespace KestrowLib;
    types.Add<CurrencyIndicator, WidgetLifeHeart, ParticlesCoins, ParticlesCredits, ParticlesExperience, PopupStore>();
    types.Add<StoreBandWidget>();
    types.Add<PopupBoacompraWebview, PopupStoreWebview, PopupPaymentMethod, PopupNoAds, PopupPurchaseFeedback>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace MarketPurchasing;
    services.Add<KestrowLib::AppStore::IAppStore, KestrowLib::AppStore::AppStoreStandIn>()
        .Add<KestrowLib::IMarketIAP, KestrowLib::MarketIAP>()
        .Add<IProductPurchaser, MarketPurchaser>()
        .Add<IPurchaseVerifier, MarketVerifier>()
        .Add<IInAppsService, MarketPurchasingStoreService>()
        .Add<IProduct, Mobile::PlayStoreProduct>()
        .Add<IProduct, Mobile::HuaweiProduct>()
        .Add<IProduct, BoaCompra::BoaCompraProduct>();
}

void StartServices() {
    static Purchases purchases;
    if (!KestrowLib::IPurchases::HasCurrent()) KestrowLib::IPurchases::SetCurrent(&purchases);
    static ShopTab shop;
    if (!KestrowLib::IStore::HasCurrent()) KestrowLib::IStore::SetCurrent(&shop);
}

}  // namespace

const Subsystem Subsystems::Buying{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
