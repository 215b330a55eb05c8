#include "client/features/buying/shop/popup_store.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/render/canvas.h"

namespace KestrowLib {
namespace {

constexpr const char* CurrencyKey = "currency";

}  // namespace

void PopupStore::Describe(engine::ClassBuilder<PopupStore>& type) { type.Base<Popup>(); }

void PopupStore::OpenWithCurrency(CurrencyType currency) {
    IPopups::Current().Open(
        {.popup = "PopupStore", .data = {{CurrencyKey, CurrencyTypeConv::ToInt(currency)}}, .unique = true});
}

/// Campaigns hear of either end.
void PopupStore::ShowData(const engine::Table& data) {
    const bool isCredits = data[CurrencyKey].ToInt64() == CurrencyTypeConv::ToInt(CurrencyType::Credits);
    ICampaigns::Current().KnockDecisionPoint(isCredits ? "OPEN_CREDITS_STORE" : "OPEN_COINS_STORE");
    OnClosed += Callback::Free([isCredits](Popup&) {
        ICampaigns::Current().KnockDecisionPoint(isCredits ? "CLOSE_CREDITS_STORE" : "CLOSE_COINS_STORE");
    });
}

void PopupStore::OnStart() {
    Popup::OnStart();
    OnChildTouched("ButtonClose", [this] { Close(); });
    // Packs that come later lie in front, too.
    if (auto* const shop = Children::Get<engine::Canvas>(Object(), "Shop")) shop->SetSortingOrder(DefaultZ() + 50);
}

}  // namespace KestrowLib
