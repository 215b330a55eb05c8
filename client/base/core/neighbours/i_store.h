#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

enum class CurrencyType : int;

class IStore : public Neighbour<IStore> {
public:
    /// Where this currency is sold.
    virtual void OpenWithCurrency(CurrencyType) {}
};

}  // namespace KestrowLib
