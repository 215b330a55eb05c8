/*
 * Turns a list of benefits into counter changes and the particles that celebrate them. The
 * constructor adds the amounts to the updater's last amounts and queues one currency per known
 * benefit; OnConfirmedCurrency later plays the particles.
 */
#include "client/buying/counters/currency_queue.h"

#include "client/buying/counters/currency_updater.h"
#include "engine/culture/culture.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

using KestrowLib::CurrencyType;

CurrencyType CurrencyQueue::CounterOf(const KestrowLib::ServerObject& benefit) {
    const std::string kind = engine::Culture::Invariant().ToLower(benefit.GetString("de"));
    return kind == "lobby.coins"               ? CurrencyType::Coins
           : kind == "lobby.credits"           ? CurrencyType::Credits
           : kind == "lobby.generic.generic_2" ? CurrencyType::Generic2
                                               : CurrencyType::None;
}

CurrencyQueue::CurrencyQueue(CurrencyUpdater& updater, Benefits benefits)
    : updater_(&updater), savedBenefits_(std::move(benefits)) {
    for (const auto& benefit : savedBenefits_) {
        const CurrencyType currency = CounterOf(benefit);
        if (currency == CurrencyType::None) continue;
        // Amounts add up: from 100, coin benefits of 20 and 5 lead to 125. A missing "int" adds 0.
        updater.SetLastAmount(currency, updater.LastAmount(currency) + benefit.GetInt("int", 0));
        queue_.push_back(currency);
    }
}

void CurrencyQueue::OnConfirmedCurrency(CurrencyType currency) {
    if (queue_.empty()) return;
    if (currency != CurrencyType::None) {
        const CurrencyType first = queue_.front();
        queue_.erase(queue_.begin());
        // A currency other than the first uses up that first entry without particles, and the rest
        // stays queued.
        if (first != currency) return;
        updater_->EmitParticles(first);
    } else {
        // None names no counter, so the particles play for whatever is queued.
        for (const CurrencyType queued : queue_)
            for (const auto& benefit : savedBenefits_)
                if (CounterOf(benefit) == queued) updater_->EmitParticles(queued);
    }
    queue_.clear();
    savedBenefits_.clear();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
