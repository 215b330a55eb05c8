#pragma once

#include <string>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/buying/purchases/products.h"

/// The app store of the device. Nothing else in the game knows its kit. On a computer without one AppStoreStandIn plays
/// its part.
namespace KestrowLib::AppStore {

struct Definition {
    std::string Id;
    Services::InApps::PurchaseType Type = Services::InApps::PurchaseType::Consumable;
    friend bool operator==(const Definition&, const Definition&) = default;
};

/// What it sells. In an event also the purchase itself.
struct Product {
    AppStore::Definition Definition;
    std::string Title, Description;
    std::string Price;  ///< as the player reads it
    std::string CurrencyCode;
    double LocalizedPrice = 0;
    bool IsAvailable = false;

    std::string TransactionId;
    std::string Receipt;           ///< JSON with the text "Payload"; empty while it isn't paid. A secret
    std::string DeveloperPayload;  ///< what the game said when it bought this
    bool HasReceipt() const { return !Receipt.empty(); }
};

enum class FailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,  ///< also of a purchase that is to be paid later
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};

/// Real stores say things twice, late, and about purchases that nobody remembers:
/// - what hasn't been confirmed is told again, at each start and at any other time;
/// - a purchase may be paid hours later, while something else is being bought.
/// Everything comes on the main thread.
class IAppStore : public IOC::IService {
public:
    Kestrow::SDK::React::Event<const Product&> Bought;
    Kestrow::SDK::React::Event<const Product&, FailureReason> Failed;

    /// Has it know these products. False when it can't be used, now or ever.
    virtual engine::Task<bool> Start(std::vector<Definition> products) = 0;
    virtual engine::Task<bool> Add(std::vector<Definition> products) = 0;
    virtual std::vector<Product> Products() const = 0;

    /// Lets the player pay. False when it doesn't come to that; else Bought or Failed follows.
    virtual bool Buy(const std::string& id, const std::string& developerPayload) = 0;
    /// The player has the goods: the store forgets the purchase.
    virtual void Confirm(const std::string& transactionId) = 0;
};

}  // namespace KestrowLib::AppStore
