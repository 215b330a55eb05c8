#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/match/model/model/currency_parser.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace TandrelRudivirod::Domain::Models {

/// Something that raised a reward.
struct MatchBonus : KestrowLib::ServerObjectWrapper<MatchBonus> {
    std::string Id;

    void UpdateObject(const KestrowLib::ServerObject& source) { Id = source.GetString("id"); }
};

struct MatchReward : KestrowLib::ServerObjectWrapper<MatchReward> {
    using CurrencyParser = Application::ServerRequests::RESTApi::Utils::CurrencyParser;

    /// As the server names it.
    std::string Currency;
    CurrencyParser::ParsedCurrency ParsedCurrency = CurrencyParser::ParsedCurrency::Unknown;
    /// Without the bonuses.
    std::int64_t Base = 0;
    double Total = 0;
    std::vector<MatchBonus> Bonuses;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// How the match ended for one player.
struct MatchResult : KestrowLib::ServerObjectWrapper<MatchResult> {
    /// The account with the backend.
    std::int64_t IdUser = -1;
    bool IsWinner = false;
    std::string Reason;
    std::vector<MatchReward> Rewards;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
