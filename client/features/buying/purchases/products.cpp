/*
 * Describes products and receipts as names, tables and text, and registers a product type for each
 * of three mobile payment methods. BaseInAppsService::RequestProduct finds a type by the qualifier
 * in its Describe method, then calls Init, which ties the product to the service and its data.
 */
#include "client/features/buying/purchases/products.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/collections/enum_extensions.h"
#include "engine/culture/culture.h"

namespace KestrowLib::Services::InApps {

using Extensions::MiscExt::Fmt;
using Kestrow::SDK::Extensions::EnumExtensions::ToString;

std::vector<engine::EnumValue> EnumNames(PurchaseResult*) { return NAMES_OF_LIST(PURCHASE_RESULTS); }
std::vector<engine::EnumValue> EnumNames(PaymentZone*) { return NAMES_OF_LIST(PAYMENT_ZONES); }
// These numbers are written by hand and have to follow the enum. The pointer only selects the
// overload.
std::vector<engine::EnumValue> EnumNames(PurchaseType*) {
    return {{"Consumable", 0}, {"NonConsumable", 1}, {"Subscription", 2}};
}

// Built at the first call and kept, so the fields have to be filled in before: a price changed
// afterwards doesn't reach the table.
const engine::Table& ProductData::Serialize() const {
    // The type is upper-cased independently of the device's language; by Turkish rules the i in
    // Subscription would become a dotted capital.
    if (!serialized_)
        serialized_ = engine::Table{{NAME_FIELD, Name},
                                    {DESCRIPTION_FIELD, Description},
                                    {SKU_FIELD, Sku},
                                    {TYPE_FIELD, engine::Culture::Invariant().ToUpper(InApps::ToString(Type))},
                                    {PRICE_FIELD, Price},
                                    {LOCALIZED_PRICE_FIELD, LocalizedPrice},
                                    {CURRENCY_CODE_FIELD, CurrencyCode}};
    return *serialized_;
}

std::string ProductData::ToString() const {
    return Fmt("<{0};formatPrice:{1},currency:{2},price:{3},type:{4}, availableToPurchase:{5}>", Sku, Price,
               CurrencyCode, LocalizedPrice, InApps::ToString(Type), AvailableToPurchase);
}

void IProduct::Init(IInAppsService& service, ProductDataPtr data) {
    // Only a pointer is kept, so the service has to outlive the product.
    service_ = &service;
    data_ = std::move(data);
}

void StoreProduct::Describe(engine::ClassBuilder<StoreProduct>& type) {
    type.Inject(&StoreProduct::purchaser_).Inject(&StoreProduct::verifier_);
}

// The player at the time of the call, not of the purchase: the answer changes when somebody else
// logs in.
std::int64_t BaseReceipt::UserId() const { return IGameClient::Current().GetPlayerKestrowId(); }

std::string BaseReceipt::ToString() const {
    return Fmt("<Receipt;zone:{0},transaction:{1},product:{2}>", InApps::ToString(zone_), TransactionId(),
               product_->Data().ToString());
}

}  // namespace KestrowLib::Services::InApps

namespace KestrowLib::Services::InApps::Mobile {

using IOC::ServiceQualifierAttribute;

void PlayStoreProduct::Describe(engine::ClassBuilder<PlayStoreProduct>& type) {
    // RequestProduct has to be given this same text as the payment method; one without a
    // registered type ends in MissingPaymentMethod.
    type.Base<StoreProduct>().With(ServiceQualifierAttribute("PLAYSTORE"));
}
void HuaweiProduct::Describe(engine::ClassBuilder<HuaweiProduct>& type) {
    type.Base<StoreProduct>().With(ServiceQualifierAttribute("HUAWEI"));
}
void iTunesProduct::Describe(engine::ClassBuilder<iTunesProduct>& type) {
    type.Base<StoreProduct>().With(ServiceQualifierAttribute("ITUNES"));
}

}  // namespace KestrowLib::Services::InApps::Mobile
