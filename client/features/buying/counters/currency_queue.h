#pragma once

#include <cstdint>
#include <vector>

#include "client/features/buying/records/currency_pack.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

class CurrencyUpdater;

/// A reward that the player hasn't confirmed yet. The counters' amounts include it from the start, so that the new
/// balance changes nothing on the screen; its particles fly when it is confirmed.
class CurrencyQueue {
public:
    using Benefits = std::vector<KestrowLib::Core::Benefit>;

    /// With a promotion more is given than the benefits say.
    CurrencyQueue(CurrencyUpdater& updater, Benefits benefits, double promotion = 1);
    /// The counter that a reward fills; None for a reward without one.
    static KestrowLib::CurrencyType CounterOf(const KestrowLib::Core::Benefit& benefit);
    static std::int64_t GainOf(const KestrowLib::Core::Benefit& benefit, double promotion);

    /// None: everything. Another currency than the first one ends the wait of that one alone.
    void OnConfirmedCurrency(KestrowLib::CurrencyType currency);
    bool IsEmpty() const { return queue_.empty(); }

private:
    CurrencyUpdater* updater_;  ///< owns it
    std::vector<KestrowLib::CurrencyType> queue_;
    Benefits savedBenefits_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
