/*
 * Converts currencies between the enum and the numbers and names that servers use, by searching
 * one table in both directions. None has no row, so each function deals with it, or with a value
 * not found, in its own way.
 */
#include "client/servers/net/users/currency_type.h"

namespace KestrowLib {
namespace {

struct Currency {
    CurrencyType type;
    const char* name;
    // Not always the enum's own value, so a cast won't do: Lives is 5 in the enum but 7 on the
    // wire, and MaxLives is 6 but 8.
    std::int32_t wireNumber;
    std::string_view wireName;
};
constexpr Currency Currencies[] = {
    {CurrencyType::Coins, "Coins", 0, "COINS"},
    {CurrencyType::Credits, "Credits", 1, "CREDITS"},
    {CurrencyType::Exp, "Exp", 2, "EXP"},
    {CurrencyType::ItemPack, "ItemPack", 3, "ITEM_PACK"},
    {CurrencyType::Subscription, "Subscription", 4, "SUBSCRIPTION"},
    {CurrencyType::Lives, "Lives", 7, "LIVES"},
    {CurrencyType::MaxLives, "MaxLives", 8, "MAX_LIVES"},
    {CurrencyType::Generic1, "Generic1", 9, "GENERIC_1"},
    {CurrencyType::Generic2, "Generic2", 10, "GENERIC_2"},
    {CurrencyType::Generic3, "Generic3", 11, "GENERIC_3"},
    {CurrencyType::Generic4, "Generic4", 12, "GENERIC_4"},
    {CurrencyType::Generic5, "Generic5", 13, "GENERIC_5"},
    {CurrencyType::PowerUps, "PowerUps", 252, "POWER_UPS"},
    {CurrencyType::Items, "Items", 253, "ITEMS"},
    {CurrencyType::Points, "Points", 254, "POINTS"},
};

}  // namespace

std::vector<engine::EnumValue> EnumNames(CurrencyType*) {
    std::vector<engine::EnumValue> names;
    for (const Currency& currency : Currencies) names.push_back({currency.name, int(currency.type)});
    // Added by hand, as a row for None would give it a wire number and name.
    names.push_back({"None", int(CurrencyType::None)});
    return names;
}

std::int32_t CurrencyTypeConv::ToInt(CurrencyType type) {
    for (const Currency& currency : Currencies)
        if (currency.type == type) return currency.wireNumber;
    return -1;
}

std::optional<CurrencyType> CurrencyTypeConv::FromInt(std::int32_t wireNumber) {
    for (const Currency& currency : Currencies)
        if (currency.wireNumber == wireNumber) return currency.type;
    // Empty rather than None: 5 and 6 have no row, and neither has the -1 that ToInt gives for
    // None.
    return {};
}

CurrencyType CurrencyTypeConv::FromString(std::string_view wireName) {
    for (const Currency& currency : Currencies)
        if (currency.wireName == wireName) return currency.type;
    // Case counts, so "coins" ends here too.
    return CurrencyType::None;
}

}  // namespace KestrowLib
