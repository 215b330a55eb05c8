#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

enum class CurrencyType : int;

/// The shop, for whoever finds that the player needs something from there.
class IStore : public Neighbour<IStore> {
public:
    /// Opens it where this currency is sold.
    virtual void OpenWithCurrency(CurrencyType) {}
};

}  // namespace KestrowLib
