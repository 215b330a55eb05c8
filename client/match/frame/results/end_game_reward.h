#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "client/match/model/model/match_result.h"

namespace TandrelRudivirod::Presentation {

/// What a match has brought the local player, in one currency.
struct EndGameReward {
    using ParsedCurrency = Domain::Models::MatchReward::CurrencyParser::ParsedCurrency;
    /// Copies of a reward share them.
    using BonusList = std::shared_ptr<const std::vector<Domain::Models::MatchBonus>>;

    EndGameReward() = default;
    EndGameReward(std::int64_t baseAmount, double totalAmount, ParsedCurrency currencyType, BonusList bonuses)
        : BaseAmount(baseAmount), TotalAmount(totalAmount), CurrencyType(currencyType), Bonuses(std::move(bonuses)) {}

    std::int64_t BaseAmount = 0;  ///< without the bonuses
    double TotalAmount = 0;
    ParsedCurrency CurrencyType = ParsedCurrency::Coins;
    BonusList Bonuses;

    bool HasBonuses() const { return Bonuses && !Bonuses->empty(); }
    friend bool operator==(const EndGameReward&, const EndGameReward&) = default;
};

}  // namespace TandrelRudivirod::Presentation
