#include "client/features/buying/records/currency_pack.h"

#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib::Model::Store {
namespace {

std::optional<KestrowLib::CurrencyType> ReadCurrency(const ServerObject& source) {
    if (!source.ContainsKey("currencyType")) return {};
    return CurrencyTypeConv::FromInt(source.GetByte("currencyType", 255));
}

/// The game server has shorter names for some entries.
std::string EitherKey(const ServerObject& source, const char* key, const char* shortKey) {
    return source.ContainsKey(key) ? key : shortKey;
}

}  // namespace

void CurrencyPack::UpdateObject(const ServerObject& source) {
    IdCurrencyPack = source.GetShort("idCurrencyPack", -1);
    IdCurrencyPackFilter = source.GetLong("idCurrencyPackFilter", -1);
    Amount = source.GetInt("amount", 0);
    CurrencyType = ReadCurrency(source);
    Image = source.GetString("image");
    Title = source.GetString("title");
    Description = source.GetString("description");
    GraphicResource = source.GetObject("currencyPackFilterGr");
    Discount = source.GetShort("discount", 0);
    LoyaltyPoints = source.GetInt("loyaltyPoints", 0);
    Value = source.GetDouble("value", 0);
    Multiplier = source.GetFloat("multiplierf", 1);
    FormatPrice = source.GetString("formatPrice", "?");
    Currency = source.GetString("currency");
    PaymentDescription = source.GetString("paymentDescription");
    PaymentPlatform = source.GetString(EitherKey(source, "paymentPlatform", "pp"));
    PaymentUID = source.GetString("paymentUid");
    if (PaymentUID.empty())
        PaymentUID = Extensions::MiscExt::Fmt("{0}.pack{1}.filter{2}", PaymentPlatform, std::int64_t(IdCurrencyPack),
                                              IdCurrencyPackFilter);
    source.Read("filterBenefits", FilterBenefits);
    source.Read("be", Benefits);
}

void PaymentCountry::UpdateObject(const ServerObject& source) {
    ISO = source.GetString("iso");
    Currency = source.GetObject("currency");
}

void PaymentCountryMethodPlatform::UpdateObject(const ServerObject& source) {
    source.Read(EitherKey(source, "paymentMethod", "method"), PaymentMethod);
    source.Read(EitherKey(source, "paymentCountry", "country"), PaymentCountry);
    PaymentPlatform = source.GetObject(EitherKey(source, "paymentPlatform", "platform"));
}

void StorePack::UpdateObject(const ServerObject& source) {
    PaymentMethod = source.GetString(EitherKey(source, "paymentMethodUID", "pm"));
    source.Read(EitherKey(source, "currencyPacks", "cp"), CurrencyPacks);
    source.Read(EitherKey(source, "paymentCountryMethodPlatforms", "pcmp"), PaymentCountryMethodPlatforms);
}

void Payment::UpdateObject(const ServerObject& source) {
    Date = source.GetLong("date", 0);
    CurrencyType = ReadCurrency(source);
    Price = source.GetString("price");
    Description = source.GetString("description");
    PaymentPlatform = source.GetObject("paymentPlatform");
    source.Read("pack", Pack);
}

}  // namespace KestrowLib::Model::Store
