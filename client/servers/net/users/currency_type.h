#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/types/type.h"

namespace KestrowLib {

/// Every sort of money and goods. Servers send them by wire numbers or wire names, see CurrencyTypeConv.
enum class CurrencyType : int {
    Coins,
    Credits,
    Exp,
    ItemPack,
    Subscription,
    Lives,
    MaxLives,
    Generic1 = 9,  ///< pet energy; those up to Generic5 are the game's own
    Generic2,      ///< pet experience
    Generic3,
    Generic4,
    Generic5,
    PowerUps = 252,
    Items,
    Points,  ///< experience, where a change of it is announced
    None
};
std::vector<engine::EnumValue> EnumNames(CurrencyType*);

namespace CurrencyTypeConv {

/// The wire number; -1 for None.
std::int32_t ToInt(CurrencyType type);
std::optional<CurrencyType> FromInt(std::int32_t wireNumber);
/// By the exact wire name, such as "ITEM_PACK"; None for any other text.
CurrencyType FromString(std::string_view wireName);
/// The other one of the two main currencies.
inline CurrencyType Inverse(CurrencyType type) {
    return type == CurrencyType::Coins ? CurrencyType::Credits : CurrencyType::Coins;
}
inline bool IsGeneric(std::optional<CurrencyType> type) {
    return type && *type >= CurrencyType::Generic1 && *type <= CurrencyType::Generic5;
}

}  // namespace CurrencyTypeConv
}  // namespace KestrowLib
