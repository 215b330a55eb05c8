#pragma once

#include <cstdint>
#include <string>

#include "client/servers/net/users/currency_type.h"

/// What small things cost that players pay for with their coins: the server tries prices out on groups of players.
namespace KestrowLib::CurrencySinks {

struct Price {
    std::int64_t amount = 0;
    CurrencyType currency = CurrencyType::Coins;
};

/// For the stewardess at an older table.
inline constexpr const char* Tip = "vurodizirid";
inline constexpr Price UsualTip{900};

/// For the local player; `usual` for what the server says nothing of.
Price PriceOf(const std::string& name, Price usual = UsualTip);

}  // namespace KestrowLib::CurrencySinks
