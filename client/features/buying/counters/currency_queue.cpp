/*
 * Books a reward into the updater's amounts at once and keeps the currencies whose particles are
 * still owed. The constructor does the booking; OnConfirmedCurrency later emits the particles
 * through the same updater and empties the queue.
 */
#include "client/features/buying/counters/currency_queue.h"

#include <cmath>

#include "client/features/buying/counters/currency_updater.h"

namespace TandrelRudivirod::Presentation::Ui::Currencies {

using KestrowLib::CurrencyType;

CurrencyType CurrencyQueue::CounterOf(const KestrowLib::Core::Benefit& benefit) {
    const CurrencyType currency = benefit.CurrencyType();
    const bool hasCounter =
        currency == CurrencyType::Coins || currency == CurrencyType::Credits || currency == CurrencyType::Generic2;
    return hasCounter ? currency : CurrencyType::None;
}

std::int64_t CurrencyQueue::GainOf(const KestrowLib::Core::Benefit& benefit, double promotion) {
    // Rounds to the nearest whole: 25 with a promotion of 1.5 is 37.5 and counts as 38.
    return std::llround(benefit.IntValue() * promotion);
}

CurrencyQueue::CurrencyQueue(CurrencyUpdater& updater, Benefits benefits, double promotion)
    : updater_(&updater), savedBenefits_(std::move(benefits)) {
    for (const auto& benefit : savedBenefits_) {
        const CurrencyType currency = CounterOf(benefit);
        if (currency == CurrencyType::None) continue;
        // From 100, a reward of 50 at 1.5 makes 175. When the balance arrives as 175 the updater
        // finds no gain, so nothing flies twice.
        updater.SetLastAmount(currency, updater.LastAmount(currency) + GainOf(benefit, promotion));
        queue_.push_back(currency);
    }
}

void CurrencyQueue::OnConfirmedCurrency(CurrencyType currency) {
    if (queue_.empty()) return;
    if (currency != CurrencyType::None) {
        const CurrencyType first = queue_.front();
        queue_.erase(queue_.begin());
        // The others stay queued, and the next call is compared with the new front.
        if (first != currency) return;
        updater_->EmitParticles(first);
    } else {
        for (const CurrencyType queued : queue_)
            for (const auto& benefit : savedBenefits_)
                if (CounterOf(benefit) == queued) updater_->EmitParticles(queued);
    }
    queue_.clear();
    savedBenefits_.clear();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Currencies
