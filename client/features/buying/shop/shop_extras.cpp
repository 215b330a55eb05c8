#include "client/features/buying/shop/shop_extras.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/buying/shop/popup_store.h"
#include "client/features/buying/web_payments/fortumo_payment_manager.h"
#include "client/servers/settings/server/default_game_server_settings.h"

namespace TandrelRudivirod::Presentation::Shop {

using namespace KestrowLib::Model::FortumoPayment;

namespace {

/// The lobby's shop has both currencies in one list.
bool IsAtCredits() {
    return KestrowLib::Node::FindPopup<KestrowLib::PopupStore>() &&
           KestrowLib::PopupStore::StoreType() == KestrowLib::CurrencyType::Credits;
}

}  // namespace

void ShopExtras::Describe(engine::ClassBuilder<ShopExtras>& type) {
    type.Base<Actor>()
        .Field("promotionalLayer", &ShopExtras::promotionalLayer_)
        .Field("labelPromotionalCode", &ShopExtras::labelPromotionalCode_)
        .Field("buttonApplyCode", &ShopExtras::buttonApplyCode_)
        .Field("buttonBuyFortumo", &ShopExtras::buttonBuyFortumo_)
        .Field("list", &ShopExtras::list_);
}

void ShopExtras::OnAwake() {
    Actor::OnAwake();
    const auto nameField = [this](const std::string&) {
        labelPromotionalCode_->SetPlaceholder(KestrowLib::ILocales::Current().Get("Shop.Code"));
    };
    KestrowLib::ILocales::OnLocalesUpdated.AddListener({*this, nameField});
    nameField({});
    const auto allowCode = [this](const std::string& code) { buttonApplyCode_->ToggleInteractable(!code.empty()); };
    labelPromotionalCode_->OnChanged({*this, allowCode});
    allowCode(labelPromotionalCode_->Text());
    buttonApplyCode_->OnClick.AddListener<&ShopExtras::ApplyCode>(this);
    buttonBuyFortumo_->OnClick.AddListener({*this, [] { FortumoPaymentManager::RequestOpenFortumoPaywall(); }});
    Refresh();
}

void ShopExtras::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (active) Refresh();
}

void ShopExtras::Refresh() {
    promotionalLayer_->SetActive(
        KestrowLib::Settings::DefaultGameServerSettings::Current().Options.EnablePromotionalCode);
    buttonBuyFortumo_->Object().SetActive(FortumoPaymentManager::IsOffered() && !IsAtCredits());
    if (list_) list_->Rebuild();
}

/// What it is worth the campaigns know.
void ShopExtras::ApplyCode() {
    labelPromotionalCode_->Unfocus();
    KestrowLib::ICampaigns::Current().KnockDecisionPoint(
        "DISCOUNT_CODE", {{"code", labelPromotionalCode_->Text()}, {"storeType", IsAtCredits() ? "credits" : "coins"}});
}

}  // namespace TandrelRudivirod::Presentation::Shop
