#include "client/features/buying/shop/shop_view.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation::Shop {

using KestrowLib::CurrencyType;
using KestrowLib::Model::Store::StorePack;

void BaseShopView::Describe(engine::ClassBuilder<BaseShopView>& type) {
    using Self = BaseShopView;
    type.Base<Actor>()
        .Inject(&Self::store_)
        .Inject(&Self::lobby_)
        .Field("itemTemplate", &Self::itemTemplate_)
        .Field("currencyToRequest", &Self::currencyToRequest_)
        .Field("gridContainer", &Self::gridContainer_)
        .Field("waiting", &Self::waiting_);
}

void BaseShopView::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (!active) return;
    if (!store_->IsReady()) StartStore();
    RequestPage();
    if (std::exchange(isFirstTime_, false)) return;
    const char* const decisionPoint =
        currencyToRequest_ == CurrencyType::Coins ? "OPEN_COINS_STORE" : "OPEN_CREDITS_STORE";
    KestrowLib::ICampaigns::Current().KnockDecisionPoint(decisionPoint);
}

void BaseShopView::RequestPage() {
    if (!IsActive()) return;
    again_.Later();
    lobby_->RequestCurrencyPacks(KestrowLib::CurrencyTypeConv::ToInt(currencyToRequest_));
}

/// What kept it from starting before may be long over.
void BaseShopView::StartStore() {
    const auto onInitialized = [this](bool isReady) {
        if (!isReady && IsActive())
            store_->ShowPurchaseError(KestrowLib::Services::InApps::PurchaseResult::StoreNotReady);
    };
    store_->Init({*this, onInitialized});
}

void BaseShopView::InitializeShop(StorePack page) { Register(std::move(page)); }

/// The prices are there once the app store knows the packs. Whether it does or not, the packs are shown.
engine::Task<> BaseShopView::Register(StorePack page) {
    again_.Settle();
    const int number = ++pages_;
    co_await store_->RegisterProducts(page.CurrencyPacks, true);
    if (number != pages_) co_return;  // a newer one came meanwhile
    shopPack_ = std::move(page);
    ShowPacks();
}

void BaseShopView::ShowPacks() {
    if (shopPack_.CurrencyPacks.empty()) return RudivirodLogger::Rudivirod().Warning()("No shop items found.");
    Resize(shopPack_.CurrencyPacks.size());
    const auto entries = gridContainer_->Object().GetAllInTree<BaseShopItemView>(true);
    for (std::size_t i = 0; i < entries.size(); ++i)
        entries[i]->Initialize(shopPack_.PaymentMethod, shopPack_.CurrencyPacks[i], int(i),
                               shopPack_.PaymentCountryMethodPlatforms);
    if (waiting_) waiting_->SetActive(false);
    gridContainer_->Rebuild();
}

/// Entries that are there show the new packs: nothing flickers when a page comes again.
void BaseShopView::Resize(std::size_t count) {
    auto entries = gridContainer_->Object().GetAllInTree<BaseShopItemView>(true);
    for (std::size_t i = entries.size(); i < count; ++i)
        KestrowLib::IOC::ActiveContainer::Instantiate(itemTemplate_, &gridContainer_->Object(), {}, true, false);
    for (std::size_t i = count; i < entries.size(); ++i) entries[i]->Object().DestroyNow();
}

namespace {

constexpr float RoomForTitle = 102;  ///< above the packs

struct FirstCurrency {
    std::optional<CurrencyType> currency;
};

}  // namespace

void BaseShopRequests::BeginWith(CurrencyType currency) {
    engine::Application::Current().Get<FirstCurrency>().currency = currency;
}

void BaseShopRequests::Describe(engine::ClassBuilder<BaseShopRequests>& type) {
    type.Base<Actor>()
        .Inject(&BaseShopRequests::lobby_)
        .Field("softShop", &BaseShopRequests::softShop_)
        .Field("hardShop", &BaseShopRequests::hardShop_)
        .Field("list", &BaseShopRequests::list_);
}

void BaseShopRequests::OnAwake() {
    Actor::OnAwake();
    lobby_->CurrencyPacksReceived.AddListener<&BaseShopRequests::OnCurrencyPacks>(this);
    lobby_->PaymentReceived.AddListener<&BaseShopRequests::OnPayment>(this);
}

/// Once all packs are there: before that the list may be too short to begin there. The coins have nothing above them
/// but presents.
void BaseShopRequests::LateFrame() {
    auto& first = engine::Application::Current().Get<FirstCurrency>().currency;
    if (!first || !list_ || !softShop_->HasPacks() || !hardShop_->HasPacks()) return;
    if (std::exchange(first, {}) != CurrencyType::Credits) return list_->SetPosition({});
    const auto& grid = dynamic_cast<const engine::RectTransform&>(hardShop_->Transform());
    const float top = -grid.LocalPosition().y - grid.LocalRect().Max().y;
    list_->SetPosition({0, std::clamp(top - RoomForTitle, 0.f, list_->Range().y)});
}

void BaseShopRequests::OnCurrencyPacks(const engine::GameServerObject& params) {
    if (KestrowLib::ServerObject(params).GetString("zone").starts_with(StorePack::WebZone)) return;
    StorePack page = StorePack::CreateOrEmpty(params);
    if (page.CurrencyPacks.empty()) return;
    for (BaseShopView* shop : {softShop_.Get(), hardShop_.Get()})
        if (shop && page.CurrencyPacks.front().IsOf(shop->Currency())) return shop->InitializeShop(std::move(page));
}

void BaseShopRequests::OnPayment(const engine::GameServerObject&) {
    for (BaseShopView* shop : {softShop_.Get(), hardShop_.Get()})
        if (shop) shop->RequestPage();
}

}  // namespace TandrelRudivirod::Presentation::Shop
