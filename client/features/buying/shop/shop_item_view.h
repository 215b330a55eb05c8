#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Shop {

/// One pack of the shop: what is in it, and a button with its price.
class BaseShopItemView : public Kestrow::SDK::Behaviour::Actor {
public:
    using CurrencyPack = KestrowLib::Model::Store::CurrencyPack;
    using PaymentWays = std::vector<KestrowLib::Model::Store::PaymentCountryMethodPlatform>;

    /// The folder of its pictures on the content server, and what they are called there.
    static constexpr const char* URL_SPRITE_PACK_SMALL_SIZE = "small";
    static constexpr const char* URL_SPRITE_PACK_CURRENCY_SOFT = "soft_";
    static constexpr const char* URL_SPRITE_PACK_CURRENCY_HARD = "hard_";
    static constexpr const char* URL_SPRITE_PACK_CURRENCY_COINS = "coins_";
    static constexpr const char* URL_SPRITE_PACK_CURRENCY_CREDITS = "credits_";

    static void Describe(engine::ClassBuilder<BaseShopItemView>& type);

    /// Also in place of another pack. The position is that on the page, from 0.
    void Initialize(const std::string& paymentMethod, const CurrencyPack& pack, int position,
                    PaymentWays paymentMethods = {});
    /// Shows the amounts and the price anew.
    void SetData();

protected:
    void OnAwake() override;

private:
    std::string Write(std::int64_t amount) const;
    void SetQuantities();
    void SetPrice();
    void SetPicture(int position);
    engine::Task<> Buy();

    KestrowLib::IOC::ServiceBridge<KestrowLib::Services::InApps::IInAppsService> store_;
    engine::Ref<engine::TextRenderer> amountText_, multiplierText_, offerText_, priceText_, decoratorTitle_;
    engine::Ref<engine::SceneObject> priceImage_;  ///< until the price is known
    engine::Ref<engine::SceneObject> promotion_;   ///< seen for promoted packs only
    engine::Ref<Kestrow::SDK::UI::Button> buyButton_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> currencyRemoteImage_;
    bool isInBand_ = false;  ///< of the popup: amounts in full, pictures of its own, and the largest pack first
    std::string paymentMethod_;
    PaymentWays paymentMethods_;
    CurrencyPack pack_;
    bool isBuying_ = false;
};

}  // namespace TandrelRudivirod::Presentation::Shop
