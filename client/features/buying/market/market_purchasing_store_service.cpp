#include "client/features/buying/market/market_purchasing_store_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/buying/market/market_purchasing_receipt.h"
#include "client/features/buying/pending/store_sku_manager.h"
#include "client/features/buying/pending/store_user_settings.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/popups/popup_loading_register_product.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/tasks/patience.h"

namespace KestrowLib::Services::InApps::MarketPurchasing {
namespace {

constexpr CommonLogCategories StoreLog = CommonLogCategories::Store;
constexpr double BatchSeconds = 0.5;
/// Nobody looks at a loading popup for longer than this.
constexpr double LongestBatch = 10;
constexpr char AnyAppStore[] = "PLAYSTORE";  ///< they differ in nothing but their names
constexpr std::size_t LongestSku = 200;      ///< that the server's pattern is tried on

ProductDataPtr ToProductData(const AppStore::Product& product) {
    auto data = std::make_shared<ProductData>();
    data->Name = product.Title;
    data->Description = product.Description;
    data->Sku = product.Definition.Id;
    data->Price = product.IsAvailable ? product.Price : ILocales::Current().Get("StorePack.NoSKUPrize");
    data->CurrencyCode = product.CurrencyCode;
    data->Type = product.Definition.Type;
    data->Payload = product;
    data->LocalizedPrice = product.LocalizedPrice;
    data->AvailableToPurchase = product.IsAvailable;
    return data;
}

bool Contains(const IMarketIAP::Definitions& products, const std::string& sku) {
    return std::any_of(products.begin(), products.end(), [&](const auto& product) { return product.Id == sku; });
}

}  // namespace

void MarketPurchasingStoreService::Describe(engine::ClassBuilder<MarketPurchasingStoreService>& type) {
    type.Base<BaseInAppsService>().Inject(&MarketPurchasingStoreService::market_);
}

void MarketPurchasingStoreService::PostInjection() {
    BaseInAppsService::PostInjection();
    market_->OnPurchaseComplete.AddListener<&MarketPurchasingStoreService::Recover>(this);
}

// The start

engine::Task<bool> MarketPurchasingStoreService::InitStore() {
    const StoreSKUManager::DevicePayments ofDevice = co_await StoreSKUManager::RequestDevicePayments();
    const IMarketIAP::Definitions initial = ChooseInitialProducts(ofDevice.Products);
    if (initial.empty()) co_return false;
    const bool isStarted = co_await market_->Init(initial);
    if (!isStarted) co_return false;
    for (const AppStore::Product& product : market_->Products()) {
        KWLog::L(StoreLog)("Store initialized with product: {0}", product.Definition.Id);
        AddToCatalogue(product);
    }
    co_return true;
}

/// One product is enough to start the store. Those of unfinished purchases bring the store to deliver them.
IMarketIAP::Definitions MarketPurchasingStoreService::ChooseInitialProducts(const IMarketIAP::Definitions& ofDevice) {
    IMarketIAP::Definitions initial;
    const engine::Regex* const pattern = Settings::DefaultGameServerSettings::Current().Options.InitialSkuRegex();
    for (const AppStore::Definition& product : ofDevice) {
        KWLog::L(StoreLog)("(Init) Product '{0} ({1})' received", product.Id, std::int64_t(product.Type));
        const bool isWanted = pattern && product.Id.size() <= LongestSku && pattern->IsMatch(product.Id);
        if ((initial.empty() || isWanted) && !Contains(initial, product.Id)) initial.push_back(product);
    }
    for (const auto& purchase : Settings::User::StoreUserSettings::Current().ActivePurchases())
        if (!Contains(initial, purchase.Sku)) initial.push_back({purchase.Sku, purchase.Type});
    return initial;
}

void MarketPurchasingStoreService::AddToCatalogue(const AppStore::Product& product) {
    const ProductDataPtr held = GetOrAddProductData(ToProductData(product));
    if (held->AvailableToPurchase)
        KWLog::L(StoreLog)("Product '{0} ({1})' added to store", held->Sku, std::int64_t(held->Type));
    else
        KWLog::E(StoreLog)("Product '{0} ({1})' not available to purchase", held->Sku, std::int64_t(held->Type));
}

// More products. Those that are asked for in quick succession go to the store together.

bool MarketPurchasingStoreService::AreKnown(const std::vector<ProductDataPtr>& products) const {
    return std::all_of(products.begin(), products.end(),
                       [this](const ProductDataPtr& product) { return market_->GetProduct(product->Sku).has_value(); });
}

engine::Task<bool> MarketPurchasingStoreService::RegisterProducts(std::vector<ProductDataPtr> products, bool silent) {
    if (AreKnown(products)) co_return true;
    const bool shows = !silent && CurrentScene::Get() && !NodePopups::IsLoadingShown();
    if (shows) NodePopups::OpenPopupUnique<PopupLoadingRegisterProduct>();
    if (!currentBatch_) {
        currentBatch_ = std::make_shared<RegisterRequest>();
        currentBatch_->LastUpdated = engine::RealSeconds();
        Flush(currentBatch_);
    }
    const std::shared_ptr<RegisterRequest> batch = currentBatch_;
    batch->Products.insert(batch->Products.end(), products.begin(), products.end());
    batch->LastUpdated = engine::RealSeconds();
    const bool success = co_await batch->OnComplete.Task();
    if (shows) NodePopups::ClosePopup<PopupLoadingRegisterProduct>();
    co_return success;
}

/// Nobody waits for ever for a store that hasn't started, or has fallen silent. What it says later still counts.
engine::Task<> MarketPurchasingStoreService::Flush(std::shared_ptr<RegisterRequest> batch) {
    do {
        const double latest = engine::RealSeconds() + LongestBatch;
        const std::function<bool()> isDue = [this, batch, latest] {
            const bool isComplete = engine::RealSeconds() - batch->LastUpdated > BatchSeconds;
            return isComplete && ((IsReady() && !isFetching_) || engine::RealSeconds() >= latest);
        };
        co_await engine::Until(isDue);
        if (!IsReady()) std::exchange(batch->OnComplete, engine::CompletionSource<bool>()).Complete(false);
    } while (!IsReady());
    currentBatch_ = nullptr;
    isFetching_ = true;
    const engine::Task<bool> fetch = Fetch(batch->Products);
    const engine::Task<bool> end = engine::EndsWithin(LongestBatch, fetch);
    const bool isFetched = co_await end;
    isFetching_ = false;
    bool success = false;
    try {
        success = isFetched && fetch.Result();
    } catch (...) {
        KWLog::F(StoreLog, std::current_exception())("The products can't be added to the store");
    }
    batch->OnComplete.Complete(success);
}

engine::Task<bool> MarketPurchasingStoreService::Fetch(std::vector<ProductDataPtr> products) {
    IMarketIAP::Definitions unknown;
    for (const ProductDataPtr& product : products) {
        if (market_->GetProduct(product->Sku) || Contains(unknown, product->Sku)) continue;
        KWLog::L(StoreLog)("Adding product to batch: {0}", product->Sku);
        unknown.push_back({product->Sku, product->Type});
    }
    if (unknown.empty()) co_return true;
    const bool success = co_await market_->FetchAdditionalProducts(unknown);
    for (const AppStore::Definition& wanted : unknown) {
        if (const auto product = market_->GetProduct(wanted.Id))
            AddToCatalogue(*product);
        else
            KWLog::E(StoreLog)("Failed to add sku '{0}' to store", wanted.Id);
    }
    co_return success;
}

// Purchases that nobody waits for

void MarketPurchasingStoreService::Recover(const AppStore::Product& bought) {
    KWLog::L(StoreLog)("Recovering purchase {0}", bought.Definition.Id);
    const ProductPtr product = TryRequestProduct(GetOrAddProductData(ToProductData(bought)), AnyAppStore);
    if (!product) {
        market_->ReleasePurchaseLock(bought.TransactionId);
        return ShowPurchaseError(PurchaseResult::ProductUnavailable);
    }
    constexpr PaymentZone Zone = PaymentZone::PENDING_PURCHASE;
    Purchase(product, MarketPurchasingReceipt::Create(product, bought, Zone), Zone, {}, true);
}

void MarketPurchasingStoreService::OnRequestEnded(const PurchaseOutcome& outcome) {
    if (outcome.Receipt) market_->ReleasePurchaseLock(outcome.Receipt->TransactionId());
}

bool MarketPurchasingStoreService::PutBack(const ReceiptPtr& receipt) {
    const auto own = std::dynamic_pointer_cast<const MarketPurchasingReceipt>(receipt);
    if (!own || own->UserId() == IGameClient::Current().GetPlayerKestrowId()) return false;
    ofOthers_.push_back(own->MarketProduct());
    return true;
}

void MarketPurchasingStoreService::OnAppLoginEvent(const Events::AppLoginEvent& event) {
    BaseInAppsService::OnAppLoginEvent(event);
    for (const AppStore::Product& bought : std::exchange(ofOthers_, {})) Recover(bought);
}

}  // namespace KestrowLib::Services::InApps::MarketPurchasing
