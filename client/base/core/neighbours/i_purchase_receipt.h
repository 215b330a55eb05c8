#pragma once

#include <string>

namespace KestrowLib {

/// A purchase as the store proves it.
class IPurchaseReceipt {
public:
    virtual ~IPurchaseReceipt() = default;
    /// The product.
    virtual std::string Sku() const = 0;
    virtual std::string Payload() const = 0;
    virtual std::string ToString() const = 0;
};

}  // namespace KestrowLib
