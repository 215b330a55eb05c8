#pragma once

#include <cstdint>

#include "client/base/core/react/i_signal_bus.h"
#include "client/servers/net/users/currency_type.h"

namespace KestrowLib::Ui::Currencies {

/// The counter of the currency shows so much less, before the server has confirmed that it was spent. What the server
/// says then holds, whatever that is.
struct CurrencyFakeUpdateSignal : Kestrow::SDK::React::Signal {
    CurrencyFakeUpdateSignal(KestrowLib::CurrencyType currencyType, std::int64_t fakeAmount)
        : CurrencyType(currencyType), FakeAmount(fakeAmount) {}
    KestrowLib::CurrencyType CurrencyType;
    std::int64_t FakeAmount;
};

}  // namespace KestrowLib::Ui::Currencies
