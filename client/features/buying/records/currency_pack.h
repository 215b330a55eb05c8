#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/features/goods/records/older_benefit.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/users/currency_type.h"

// What the servers say about packs that are sold for real money, and about payments.

namespace KestrowLib::Model::Store {

/// One pack, as a page of the store lists it.
struct CurrencyPack : ServerObjectWrapper<CurrencyPack> {
    std::int16_t IdCurrencyPack = -1;
    std::int64_t IdCurrencyPackFilter = -1;
    std::int32_t Amount = 0;                               ///< with the promotion
    std::optional<KestrowLib::CurrencyType> CurrencyType;  ///< none for packs of other goods
    std::string Image, Title, Description;
    ServerObject GraphicResource;
    std::int16_t Discount = 0;
    std::int32_t LoyaltyPoints = 0;
    double Value = 0;      ///< the price
    float Multiplier = 1;  ///< other than 1 for a promoted pack: Amount / Multiplier is what there is without it
    std::string FormatPrice = "?", Currency, PaymentDescription, PaymentPlatform;
    /// The pack's id at whoever takes the money: the "sku" of app stores.
    std::string PaymentUID;
    std::vector<FilterBenefitsModel> FilterBenefits;
    std::vector<Core::Benefit> Benefits;

    void UpdateObject(const ServerObject& source);
    bool IsOf(KestrowLib::CurrencyType currency) const { return CurrencyType == currency; }
    /// How many times the numbers of its benefits are given: promotions are for money alone.
    double Promotion() const;
    friend bool operator==(const CurrencyPack& a, const CurrencyPack& b) {
        return a.IdCurrencyPack == b.IdCurrencyPack;
    }
};

struct PaymentCountry : ServerObjectWrapper<PaymentCountry> {
    std::string ISO;
    ServerObject Currency;
    void UpdateObject(const ServerObject& source);
};
struct PaymentMethod : ServerObjectWrapper<PaymentMethod> {
    std::string Uid;
    void UpdateObject(const ServerObject& source) { Uid = source.GetString("uid"); }
};

/// One way to pay, and where it can be used.
struct PaymentCountryMethodPlatform : ServerObjectWrapper<PaymentCountryMethodPlatform> {
    std::optional<Store::PaymentMethod> PaymentMethod;
    std::optional<Store::PaymentCountry> PaymentCountry;
    ServerObject PaymentPlatform;
    void UpdateObject(const ServerObject& source);
};

/// One page of the store: the packs of a currency.
struct StorePack : ServerObjectWrapper<StorePack> {
    /// How the zones of pages begin that were asked for to pay on the web, and not to be shown.
    static constexpr const char* WebZone = "StoreBandWidget.BoaCompraCurrencyPacksRequest_";

    std::string PaymentMethod;
    std::vector<CurrencyPack> CurrencyPacks;
    std::vector<PaymentCountryMethodPlatform> PaymentCountryMethodPlatforms;
    void UpdateObject(const ServerObject& source);
};

/// The player has paid for something, says the game server.
struct Payment : ServerObjectWrapper<Payment> {
    std::int64_t Date = 0;
    std::optional<KestrowLib::CurrencyType> CurrencyType;
    std::string Price, Description;
    ServerObject PaymentPlatform;
    CurrencyPack Pack;
    void UpdateObject(const ServerObject& source);
};
struct UserPayments : ServerObjectWrapper<UserPayments> {
    std::vector<Payment> Payments;
    void UpdateObject(const ServerObject& source) { source.Read("payments", Payments); }
};

}  // namespace KestrowLib::Model::Store

namespace Kestrow::SDK::Campaign::Actors {

/// A pack that the page of a campaign sells.
struct CurrencyPack : KestrowLib::ServerObjectWrapper<CurrencyPack> {
    std::int16_t IdCurrencyPack = -1;
    std::int64_t IdCurrencyPackFilter = -1;
    std::int32_t Amount = 0;
    std::int32_t CurrencyType = -1;  ///< a number of CurrencyType, or of no currency
    std::string Title, Description, Image;
    engine::Table GraphicResource;
    std::int16_t Discount = 0;
    std::int32_t LoyaltyPoints = 0;
    double Value = 0;
    float Multiplier = 1;
    /// Empty for a pack of which the page doesn't say that it can be bought.
    std::string PaymentUID;
    std::string FormatPrice, Currency, PaymentDescription, PaymentPlatform;
    std::vector<KestrowLib::FilterBenefitsModel> FilterBenefits;
    std::vector<KestrowLib::Core::Benefit> Benefits;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace Kestrow::SDK::Campaign::Actors
