/*
 * Turns what the servers send about packs, ways to pay and payments into records. A StorePack
 * reads its packs one by one through ReadPacks, and a Payment carries a pack of the same type. The
 * campaign's CurrencyPack is a type of its own that reads nearly the same keys, but treats a
 * missing currency, price text and payment id differently. The helpers at the top choose between
 * long and short keys and make up payment ids for both types.
 */
#include "client/features/buying/records/currency_pack.h"

#include <stdexcept>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib::Model::Store {
namespace {

// Without the key there is no currency, and IsOf then answers false whichever currency it is asked
// for.
std::optional<KestrowLib::CurrencyType> ReadCurrency(const ServerObject& source) {
    if (!source.ContainsKey("currencyType")) return {};
    return CurrencyTypeConv::FromInt(source.GetByte("currencyType", 255));
}

/// The game server has shorter names for some entries.
std::string EitherKey(const ServerObject& source, const char* key, const char* shortKey) {
    // The long name wins if both are there. The short one is returned unchecked, so with neither
    // of them the caller reads a key that is missing and gets what its getter gives for that.
    return source.ContainsKey(key) ? key : shortKey;
}

/// Where whoever takes the money has no id of his own for a pack.
template <class Pack>
std::string MakePaymentUID(const Pack& pack) {
    // Pack 12 with filter 345 on PLAYSTORE becomes "PLAYSTORE.pack12.filter345". The platform and
    // both numbers must have been read before this is called.
    return Extensions::MiscExt::Fmt("{0}.pack{1}.filter{2}", pack.PaymentPlatform, std::int64_t(pack.IdCurrencyPack),
                                    pack.IdCurrencyPackFilter);
}

/// One with a number that makes no sense is left out: the others can still be bought.
std::vector<CurrencyPack> ReadPacks(const ServerArray& source) {
    std::vector<CurrencyPack> packs;
    for (std::size_t i = 0; i < source.Size(); ++i) {
        try {
            // Only an overflow drops a single pack; any other exception gives up the whole page.
            // The number in the log is the place in the server's list, which differs from the
            // place in the result once a pack is left out.
            packs.push_back(CurrencyPack::CreateOrEmpty(source.GetObject(i)));
        } catch (const std::overflow_error& error) {
            KWLog::W(CommonLogCategories::Store)("The pack {0} of the page is left out: {1}", i, error.what());
        }
    }
    return packs;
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
    // Has to stay below the platform and the two ids, from which the id is made. A missing key and
    // an empty text are treated alike, so a pack of the store always ends up with an id.
    if (PaymentUID.empty()) PaymentUID = MakePaymentUID(*this);
    source.Read("filterBenefits", FilterBenefits);
    source.Read("be", Benefits);
}

// Coins with a multiplier of 1.5 give 1.5, a pack without a currency gives 1 whatever its
// multiplier. A multiplier of 0 counts as 1, so that benefits multiplied by it don't vanish.
double CurrencyPack::Promotion() const {
    const bool isMoney = IsOf(KestrowLib::CurrencyType::Coins) || IsOf(KestrowLib::CurrencyType::Credits);
    return isMoney && Multiplier != 0 ? Multiplier : 1;
}

void PaymentCountry::UpdateObject(const ServerObject& source) {
    ISO = source.GetString("iso");
    Currency = source.GetObject("currency");
}

void PaymentCountryMethodPlatform::UpdateObject(const ServerObject& source) {
    // The name is chosen for each field by itself, so one object may mix long and short keys.
    source.Read(EitherKey(source, "paymentMethod", "method"), PaymentMethod);
    source.Read(EitherKey(source, "paymentCountry", "country"), PaymentCountry);
    PaymentPlatform = source.GetObject(EitherKey(source, "paymentPlatform", "platform"));
}

void StorePack::UpdateObject(const ServerObject& source) {
    PaymentMethod = source.GetString(EitherKey(source, "paymentMethodUID", "pm"));
    // Read through ReadPacks, so that a pack with a number out of range costs only itself and not
    // the page.
    CurrencyPacks = ReadPacks(source.GetCollection(EitherKey(source, "currencyPacks", "cp")));
    source.Read(EitherKey(source, "paymentCountryMethodPlatforms", "pcmp"), PaymentCountryMethodPlatforms);
}

void Payment::UpdateObject(const ServerObject& source) {
    Date = source.GetLong("date", 0);
    CurrencyType = ReadCurrency(source);
    Price = source.GetString("price");
    Description = source.GetString("description");
    // An object here, whereas the pack below holds its platform as plain text.
    PaymentPlatform = source.GetObject("paymentPlatform");
    source.Read("pack", Pack);
}

}  // namespace KestrowLib::Model::Store

namespace Kestrow::SDK::Campaign::Actors {

// The currency stays a plain number, with -1 where the key is missing, and a missing price text
// isn't replaced by "?" as it is for the store's packs.
void CurrencyPack::UpdateObject(const KestrowLib::ServerObject& source) {
    using namespace KestrowLib::Model::Store;
    IdCurrencyPack = source.GetShort("idCurrencyPack", -1);
    IdCurrencyPackFilter = source.GetLong("idCurrencyPackFilter", -1);
    Amount = source.GetInt("amount", 0);
    CurrencyType = source.GetInt("currencyType", -1);
    Title = source.GetString("title");
    Description = source.GetString("description");
    Image = source.GetString("image");
    GraphicResource = source.GetHash("currencyPackFilterGr");
    Discount = source.GetShort("discount", 0);
    LoyaltyPoints = source.GetInt("loyaltyPoints", 0);
    Value = source.GetDouble("value", 0);
    Multiplier = source.GetFloat("multiplierf", 1);
    FormatPrice = source.GetString("formatPrice");
    Currency = source.GetString("currency");
    PaymentDescription = source.GetString("paymentDescription");
    PaymentPlatform = source.GetString(EitherKey(source, "paymentPlatform", "pp"));
    PaymentUID = source.GetString("paymentUid");
    // Unlike in the store, an id is made up only if the key is there but empty. Without the key
    // the id stays empty, which marks a pack that the page doesn't offer for sale.
    if (PaymentUID.empty() && source.ContainsKey("paymentUid")) PaymentUID = MakePaymentUID(*this);
    source.Read("filterBenefits", FilterBenefits);
    source.Read("be", Benefits);
}

}  // namespace Kestrow::SDK::Campaign::Actors
