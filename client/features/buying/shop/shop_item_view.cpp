#include "client/features/buying/shop/shop_item_view.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/buying/web_payments/payment_choice.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation::Shop {

namespace {

using KestrowLib::CurrencyType;
using KestrowLib::Services::InApps::PaymentZone;

constexpr int PackagedPictures = 6;  ///< of each currency

/// The amount alone, and what it would be without the promotion, struck out below the better one.
struct AmountLook {
    float size;
    engine::Vec2 place;
};
constexpr AmountLook PlainAmount{30, {0, -24}}, FormerAmount{20, {0, -39}};

/// Servers send multipliers with seven digits: what 1.2 makes 600 were 500 before.
std::int64_t WholePartOf(double amount) { return std::int64_t(amount * (1 + 1e-7)); }

/// "+50%", or "3X1" for whole multiples.
std::string OfferOf(double multiplier) {
    if (multiplier == std::floor(multiplier)) return std::to_string(std::int64_t(multiplier)) + "X1";
    return "+" + KestrowLib::Extensions::MiscExt::Percentage(float(multiplier - 1));
}

}  // namespace

void BaseShopItemView::Describe(engine::ClassBuilder<BaseShopItemView>& type) {
    using Self = BaseShopItemView;
    type.Base<Actor>()
        .Inject(&Self::store_)
        .Field("amountText", &Self::amountText_)
        .Field("multiplierText", &Self::multiplierText_)
        .Field("offerText", &Self::offerText_)
        .Field("priceText", &Self::priceText_)
        .Field("decoratorTitle", &Self::decoratorTitle_)
        .Field("priceImage", &Self::priceImage_)
        .Field("promotion", &Self::promotion_)
        .Field("buyButton", &Self::buyButton_)
        .Field("currencyRemoteImage", &Self::currencyRemoteImage_)
        .Field("isInBand", &Self::isInBand_);
}

void BaseShopItemView::OnAwake() {
    Actor::OnAwake();
    buyButton_->OnClick.AddListener({*this, [this] { Buy(); }});
    store_->OnPriced.AddListener({*this, [this](const KestrowLib::Services::InApps::ProductData& product) {
                                      if (product.Sku == pack_.PaymentUID) SetPrice();
                                  }});
}

void BaseShopItemView::Initialize(const std::string& paymentMethod, const CurrencyPack& pack, int position,
                                  PaymentWays paymentMethods) {
    paymentMethod_ = paymentMethod;
    paymentMethods_ = std::move(paymentMethods);
    pack_ = pack;
    SetData();
    decoratorTitle_->SetText(pack.Description);
    decoratorTitle_->Object().SetActive(!pack.Description.empty());
    SetPicture(position);
}

void BaseShopItemView::SetData() {
    SetQuantities();
    SetPrice();
}

std::string BaseShopItemView::Write(std::int64_t amount) const {
    using namespace KestrowLib::Extensions;
    return isInBand_ ? MiscExt::ToStringLocale(amount) : MiscExt::ToStringLocaleShortened(amount);
}

void BaseShopItemView::SetQuantities() {
    const double multiplier = pack_.Multiplier > 0 ? pack_.Multiplier : 1;
    const bool isPromoted = multiplier != 1;
    promotion_->SetActive(isPromoted);
    const AmountLook& look = isPromoted ? FormerAmount : PlainAmount;
    amountText_->Style().size = look.size;
    amountText_->Transform().SetLocalPosition(look.place);
    const double former = pack_.Amount / multiplier;
    amountText_->SetText(Write(isInBand_ ? std::llround(former) : WholePartOf(former)));
    multiplierText_->Object().SetActive(isPromoted);
    if (!isPromoted) return;
    multiplierText_->SetText(Write(pack_.Amount));
    offerText_->SetText(OfferOf(multiplier));
}

void BaseShopItemView::SetPrice() {
    const auto product = store_->GetOrAddProductData(pack_);
    priceText_->SetText(product->Price);
    buyButton_->ToggleInteractable(product->AvailableToPurchase);
    if (priceImage_) priceImage_->SetActive(false);
}

void BaseShopItemView::SetPicture(int position) {
    const bool isSoft = pack_.IsOf(CurrencyType::Coins);
    const int size = isInBand_ ? PackagedPictures - position : position + 1;
    const std::string packaged =
        std::string(isSoft ? "pack_coins_" : "pack_credits_") + std::to_string(std::clamp(size, 1, PackagedPictures));
    currencyRemoteImage_->Get<engine::SpriteRenderer>()->SetSprite(
        engine::Application::Current().Assets().Load<const engine::Sprite>(packaged));
    const std::string& server =
        KestrowLib::Settings::DefaultGameServerSettings::Current().Configuration.StoreCurrencyPackImagesUrl;
    if (server.empty()) return;
    const char* const name = isInBand_ ? isSoft ? URL_SPRITE_PACK_CURRENCY_COINS : URL_SPRITE_PACK_CURRENCY_CREDITS
                             : isSoft  ? URL_SPRITE_PACK_CURRENCY_SOFT
                                       : URL_SPRITE_PACK_CURRENCY_HARD;
    currencyRemoteImage_->Initialize();
    currencyRemoteImage_->SetSprite(server + "/" + URL_SPRITE_PACK_SMALL_SIZE + "/" + name +
                                    std::to_string(position + 1));
}

/// Where the page doesn't say how it is paid, the pack does.
engine::Task<> BaseShopItemView::Buy() {
    if (std::exchange(isBuying_, true)) co_return;
    KestrowLib::ChosenPayment usual{pack_, paymentMethod_.empty() ? pack_.PaymentPlatform : paymentMethod_};
    if (usual.Method.empty()) usual.Method = KestrowLib::ProjectSettings::GetPaymentPlatform();
    const PaymentZone zone = pack_.IsOf(CurrencyType::Coins) ? PaymentZone::COINS_STORE : PaymentZone::CREDITS_STORE;
    const std::optional<KestrowLib::ChosenPayment> chosen =
        co_await KestrowLib::ChoosePayment(std::move(usual), paymentMethods_);
    isBuying_ = false;
    if (chosen) store_->TryPurchase(store_->GetOrAddProductData(chosen->Pack), zone, chosen->Method);
}

}  // namespace TandrelRudivirod::Presentation::Shop
