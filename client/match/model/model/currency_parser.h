#pragma once

#include <string_view>

namespace TandrelRudivirod::Application::ServerRequests::RESTApi::Utils {

/// Currencies as the records of matches and pets name them.
struct CurrencyParser {
    enum class ParsedCurrency {
        Unknown = -1,
        Coins,
        Credits,
        Points,
        ItemPack,
        SubscriptionPack,
        Trophies,
        String,
        Lives,
        MaxLives,
        Energy,
        PetExperience,
        Generic3,
        Generic4,
        Generic5
    };

    /// From the server's name: "COINS". Any other text is Unknown.
    static ParsedCurrency Convert(std::string_view currency);
};

}  // namespace TandrelRudivirod::Application::ServerRequests::RESTApi::Utils
