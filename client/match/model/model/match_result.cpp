#include "client/match/model/model/match_result.h"

namespace TandrelRudivirod::Domain::Models {

void MatchReward::UpdateObject(const KestrowLib::ServerObject& source) {
    Currency = source.GetString("currency");
    ParsedCurrency = CurrencyParser::Convert(Currency);
    Base = source.GetLong("base", 0);
    Total = source.GetDouble("total", 0);
    source.Read("bonus", Bonuses);
}

void MatchResult::UpdateObject(const KestrowLib::ServerObject& source) {
    IdUser = source.GetLong("idUser", -1);
    IsWinner = source.GetBool("isWinner", false);
    Reason = source.GetString("reason");
    source.Read("rewards", Rewards);
}

}  // namespace TandrelRudivirod::Domain::Models
