#include "client/features/buying/shop/popup_store.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/buying/shop/shop_extras.h"
#include "client/features/buying/shop/shop_item_view.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/screens/legacy_ui/texts/label.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/game_controller.h"
#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"
#include "engine/ui/scroll_area.h"

namespace KestrowLib {
namespace {

constexpr float DURATION_MOVEMENT_SELECTOR = 0.05f;
// The selected currency is the larger one.
constexpr float SCALE_LABEL_CURRENCY_SELECTED = 1, SCALE_LABEL_CURRENCY_UNSELECTED = 0.8f;
constexpr float SCALE_ICON_CURRENCY_SELECTED = 1.25f, SCALE_ICON_CURRENCY_UNSELECTED = 1;

struct Tab {
    CurrencyType currency;
    const char *button, *place, *label, *icon, *present;
    const char *opens, *closes;  ///< what campaigns are told
};
constexpr Tab Tabs[] = {
    {CurrencyType::Coins, "ButtonCoinStore", "PlaceSelectorCoinStore", "LabelCoinsValue", "SpriteIconCoinsValue",
     "HourlyCoins", "OPEN_COINS_STORE", "CLOSE_COINS_STORE"},
    {CurrencyType::Credits, "ButtonCreditStore", "PlaceSelectorCreditStore", "LabelCreditsValue",
     "SpriteIconCreditsValue", "HourlyCredits", "OPEN_CREDITS_STORE", "CLOSE_CREDITS_STORE"},
};

/// Outlives the popups.
struct SelectedTab {
    CurrencyType currency = CurrencyType::Coins;
};
CurrencyType& Selected() { return engine::Application::Current().Get<SelectedTab>().currency; }
const Tab& Current() { return Tabs[Selected() == CurrencyType::Coins ? 0 : 1]; }

}  // namespace

void StoreBandWidget::Describe(engine::ClassBuilder<StoreBandWidget>& type) {
    type.Base<Actor>().Field("flag", &StoreBandWidget::flag_).Field("labelFlag", &StoreBandWidget::labelFlag_);
}

void StoreBandWidget::Init(const Model::Store::StorePack& page, std::size_t position) {
    using TandrelRudivirod::Presentation::Shop::BaseShopItemView;
    Get<BaseShopItemView>()->Initialize(page.PaymentMethod, page.CurrencyPacks[page.CurrencyPacks.size() - position],
                                        int(position) - 1, page.PaymentCountryMethodPlatforms);
    flag_->SetActive(position == 1 || position == 3);
    ShowSprite(flag_->Get<engine::SpriteRenderer>(), position == 1 ? "panel_red" : "panel_blue");
    labelFlag_->SetLabelText(position == 1 ? "PopupStore.bestOffer" : "PopupStore.topSeller");
}

void PopupStore::Describe(engine::ClassBuilder<PopupStore>& type) {
    type.Base<Popup>().Field("band", &PopupStore::band_);
}

CurrencyType PopupStore::StoreType() { return Selected(); }

void PopupStore::OpenWithCurrency(CurrencyType currency) {
    const CurrencyType sold = currency == CurrencyType::Coins ? currency : CurrencyType::Credits;
    if (auto* const open = FindPopup<PopupStore>()) return open->Select(sold);
    Selected() = sold;
    IPopups::Current().Open({.popup = "PopupStore", .unique = true});
}

void PopupStore::OnStart() {
    Popup::OnStart();
    IPopups::Current().Close("PopupMenuOptions");
    OnChildTouched("ButtonClose", [this] { Close(); });
    for (const Tab& tab : Tabs) OnChildTouched(tab.button, [this, &tab] { Select(tab.currency); });
    // Packs that come later lie in front, too.
    if (auto* const shop = Children::Get<engine::Canvas>(Object(), "Shop")) shop->SetSortingOrder(DefaultZ() + 50);
    AddEventListener<&PopupStore::OnPurchaseReceived>(this);

    ICampaigns::Current().KnockDecisionPoint(Current().opens);
    OnClosed += Callback::Free([](Popup&) { ICampaigns::Current().KnockDecisionPoint(Current().closes); });
    const auto store = IOC::ActiveContainer::Resolve<Services::InApps::IInAppsService>();
    const auto onInitialized = [store](bool isReady) {
        if (!isReady) store->ShowPurchaseError(Services::InApps::PurchaseResult::StoreNotReady);
    };
    if (!store->IsReady()) store->Init({*this, onInitialized});
    FollowPlayer(Patience::None);
    PrepareTab(false);
    RequestPage();
}

/// What was bought here has been seen here: the counters behind may show it now.
void PopupStore::OnDie() {
    if (auto* const controller = GameController::Instance()) controller->UnMuteNotifications(false, true, true);
    Popup::OnDie();
}

void PopupStore::Select(CurrencyType currency) {
    if (IsClosing() || Selected() == currency) return;
    Selected() = currency;
    PrepareTab(true);
    RequestPage();
}

void PopupStore::PrepareTab(bool moves) {
    for (const Tab& tab : Tabs) {
        const bool isSelected = &tab == &Current();
        const float label = isSelected ? SCALE_LABEL_CURRENCY_SELECTED : SCALE_LABEL_CURRENCY_UNSELECTED;
        const float icon = isSelected ? SCALE_ICON_CURRENCY_SELECTED : SCALE_ICON_CURRENCY_UNSELECTED;
        GetChildTransform(tab.label)->SetLocalScale({label, label, 1});
        GetChildTransform(tab.icon)->SetLocalScale({icon, icon, 1});
        GetChildSceneObject(tab.present)->SetActive(false);
    }
    engine::Transform& selector = *GetChildTransform("SpriteSelectorStore");
    const engine::Vec3 place = GetChildTransform(Current().place)->Position();
    engine::KillTweensOf(selector);
    if (moves)
        engine::MoveTo(selector, place, DURATION_MOVEMENT_SELECTOR);
    else
        selector.SetPosition(place);
    GetChildWidget<engine::ScrollArea>("List")->SetPosition({});
    GetChildWidget<TandrelRudivirod::Presentation::Shop::ShopExtras>("Extras")->Refresh();
    DrawBands({});
    SetLoading(true);
}

void PopupStore::RequestPage() {
    again_.Later();
    GameRequests::RequestCurrencyPacks(Selected());
}

void PopupStore::SetLoading(bool isLoading) {
    GetChildSceneObject("Spinner")->SetActive(isLoading);
    for (const Tab& tab : Tabs) GetChildButton(tab.button)->HasInput = !isLoading;
}

void PopupStore::Refresh(const engine::GameServerObject& params) {
    const auto page = Model::Store::StorePack::CreateOrEmpty(params);
    if (IsClosing() || page.CurrencyPacks.empty()) return;
    // The tab may have changed meanwhile, and others ask for pages, too.
    if (page.CurrencyPacks.front().CurrencyType.value_or(Selected()) != Selected()) return;
    again_.Settle();
    ShowPresent();
    DrawBands(page);
    SetLoading(false);
}

void PopupStore::DrawBands(const Model::Store::StorePack& page) {
    for (const auto& band : bands_)
        if (band) band->DestroyNow();
    bands_.clear();
    engine::SceneObject& list = *GetChildSceneObject("VirtualBandsList");
    std::size_t position = 0;
    for (const auto& slot : list.Children()) {
        const bool isTaken = ++position <= page.CurrencyPacks.size();
        slot->SetActive(isTaken);
        if (!isTaken) continue;
        engine::SceneObject& band = InstantiateObject(*band_, slot.get(), {}, true);
        band.Get<StoreBandWidget>()->Init(page, position);
        bands_.emplace_back(&band);
    }
    list.Get<Kestrow::SDK::UI::Layouts::GridLayoutGroup>()->Rebuild();
}

void PopupStore::ShowPresent() {
    const auto& presents = Settings::DefaultGameServerSettings::Current().StoreHourlyBonus;
    const bool isCoins = Selected() == CurrencyType::Coins;
    const std::string& uid = isCoins ? presents.UidStoreHourlyBonusCoins : presents.UidStoreHourlyBonusCredits;
    GetChildSceneObject(Current().present)->SetActive(!uid.empty());
}

void PopupStore::OnPlayerChanged(const UserVariables& player, bool animate) {
    for (const Tab& tab : Tabs) {
        auto* const label = GetChildWidget<LabelAnimatedNumber>(tab.label);
        const std::int64_t balance = player.GetCurrencyAmount(tab.currency);
        animate ? label->SetNextValue(balance) : label->ForceValue(balance);
    }
}

/// What is sold may depend on what was bought.
void PopupStore::OnPurchaseReceived(const Services::InApps::StoreControllerOnPurchaseReceivedEvent&) {
    PrepareTab(false);
    RequestPage();
}

}  // namespace KestrowLib
