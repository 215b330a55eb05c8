#include "client/match/model/model/currency_parser.h"

#include <algorithm>
#include <array>

namespace TandrelRudivirod::Application::ServerRequests::RESTApi::Utils {

CurrencyParser::ParsedCurrency CurrencyParser::Convert(std::string_view currency) {
    // At the place of their numbers.
    static constexpr std::array<std::string_view, 14> names = {
        "COINS", "CREDITS",   "POINTS",    "ITEMPACK",  "SUBSCRIPTIONPACK", "TROPHIES",  "STRING",
        "LIVES", "MAX_LIVES", "GENERIC_1", "GENERIC_2", "GENERIC_3",        "GENERIC_4", "GENERIC_5"};
    const auto found = std::find(names.begin(), names.end(), currency);
    return found == names.end() ? ParsedCurrency::Unknown : ParsedCurrency(found - names.begin());
}

}  // namespace TandrelRudivirod::Application::ServerRequests::RESTApi::Utils
