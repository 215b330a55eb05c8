#pragma once

#include <any>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_purchase_receipt.h"
#include "engine/data/value.h"
#include "engine/tasks/task.h"

// The words of the store: what is sold, who takes the money for it, who proves that it was paid, and by what.

namespace KestrowLib::Services::InApps {

#define PURCHASE_RESULTS                                                                                  \
    Success, StoreNotReady, ExistingPurchasePending, ProductUnavailable, SignatureInvalid, UserCancelled, \
        PaymentDeclined, DuplicateTransaction, PendingVerify, Unknown
/// What came of a purchase, or of one of its steps. ExistingPurchasePending: it isn't paid yet, but may be later.
/// DuplicateTransaction: the player has the goods already. PendingVerify: paid, but the backend hasn't accepted the
/// receipt yet.
enum class PurchaseResult { PURCHASE_RESULTS };
std::vector<engine::EnumValue> EnumNames(PurchaseResult*);

#define PAYMENT_ZONES                                                                                         \
    COINS_STORE, CREDITS_STORE, CAMPAIGN, SUPER_OFFER, PUSH_NOTIFICATION, TICKET_RECOVER, POPUP_NOADS, PIGGY, \
        PENDING_PURCHASE, NONE
/// Where in the game a purchase began. PENDING_PURCHASE: nowhere, the app store delivered it by itself.
enum class PaymentZone { PAYMENT_ZONES };
std::vector<engine::EnumValue> EnumNames(PaymentZone*);

enum class PurchaseType { Consumable, NonConsumable, Subscription };
std::vector<engine::EnumValue> EnumNames(PurchaseType*);

/// What the catalogue knows of a product.
struct ProductData {
    static constexpr const char* NAME_FIELD = "name";
    static constexpr const char* DESCRIPTION_FIELD = "description";
    static constexpr const char* SKU_FIELD = "sku";
    static constexpr const char* TYPE_FIELD = "type";
    static constexpr const char* PRICE_FIELD = "price";
    static constexpr const char* LOCALIZED_PRICE_FIELD = "localizedPrice";
    static constexpr const char* CURRENCY_CODE_FIELD = "currencyCode";

    std::string Name, Description;
    std::string Sku;    ///< its id at whoever takes the money
    std::string Price;  ///< as the player reads it
    std::string CurrencyCode;
    PurchaseType Type = PurchaseType::Consumable;
    /// What it was made from: a CurrencyPack of the store or of a campaign, or the app store's product.
    std::any Payload;
    double LocalizedPrice = 0;
    bool AvailableToPurchase = false;

    /// What the backend is told of it. Stays what it was at the first call.
    const engine::Table& Serialize() const;
    std::string ToString() const;

private:
    mutable std::optional<engine::Table> serialized_;
};
using ProductDataPtr = std::shared_ptr<const ProductData>;

class IProduct;
class IInAppsService;
using ProductPtr = std::shared_ptr<IProduct>;

/// Proves a purchase.
class IPurchaseReceipt : public KestrowLib::IPurchaseReceipt {
public:
    virtual PaymentZone Zone() const = 0;
    /// The account that has paid.
    virtual std::int64_t UserId() const = 0;
    virtual std::string TransactionId() const = 0;
    /// Without one there is nothing to show to the backend.
    virtual bool HasReceipt() const = 0;
};
using ReceiptPtr = std::shared_ptr<const IPurchaseReceipt>;

struct PurchaseOutcome {
    PurchaseResult Result = PurchaseResult::Unknown;
    ReceiptPtr Receipt;  ///< may be none
};

/// Takes the money.
class IProductPurchaser : public IOC::IService {
public:
    virtual engine::Task<PurchaseOutcome> Purchase(ProductPtr product, PaymentZone zone) = 0;
};
/// Shows a receipt to whoever gives the goods.
class IPurchaseVerifier : public IOC::IService {
public:
    virtual engine::Task<PurchaseOutcome> Verify(PurchaseResult purchase, ProductPtr product, ReceiptPtr receipt,
                                                 PaymentZone zone) = 0;
};

/// A product with one way to pay for it. The way is the qualifier under which its class is registered: "PLAYSTORE".
class IProduct : public IOC::IService, public IOC::IComponent {
public:
    virtual IProductPurchaser& Purchaser() = 0;
    virtual IPurchaseVerifier& Verifier() = 0;
    const ProductData& Data() const { return *data_; }
    void Init(IInAppsService& service, ProductDataPtr data);

protected:
    IInAppsService& Service() const { return *service_; }

private:
    IInAppsService* service_ = nullptr;  ///< outlives all products
    ProductDataPtr data_;
};

/// Paid for in the app store of the device.
class StoreProduct : public IProduct {
public:
    static void Describe(engine::ClassBuilder<StoreProduct>& type);
    IProductPurchaser& Purchaser() override { return purchaser_.Service(); }
    IPurchaseVerifier& Verifier() override { return verifier_.Service(); }

private:
    IOC::ServiceBridge<IProductPurchaser> purchaser_;
    IOC::ServiceBridge<IPurchaseVerifier> verifier_;
};

/// What most receipts have in common.
class BaseReceipt : public IPurchaseReceipt {
public:
    BaseReceipt(ProductPtr product, PaymentZone zone) : product_(std::move(product)), zone_(zone) {}

    const IProduct& Product() const { return *product_; }
    PaymentZone Zone() const override { return zone_; }
    std::string Sku() const override { return product_->Data().Sku; }
    /// Whoever plays now.
    std::int64_t UserId() const override;
    std::string TransactionId() const override { return Sku(); }
    bool HasReceipt() const override { return !Payload().empty(); }
    /// For the log and for the support: nothing that would prove the purchase.
    std::string ToString() const override;

private:
    ProductPtr product_;
    PaymentZone zone_;
};

}  // namespace KestrowLib::Services::InApps

namespace KestrowLib::Services::InApps::Mobile {

// The stores of the devices differ in nothing but their names.

struct PlayStoreProduct : StoreProduct {
    static void Describe(engine::ClassBuilder<PlayStoreProduct>& type);
};
struct HuaweiProduct : StoreProduct {
    static void Describe(engine::ClassBuilder<HuaweiProduct>& type);
};
struct iTunesProduct : StoreProduct {
    static void Describe(engine::ClassBuilder<iTunesProduct>& type);
};

}  // namespace KestrowLib::Services::InApps::Mobile
