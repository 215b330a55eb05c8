#pragma once

#include <cstdint>

#include "client/base/core/events/managed_event.h"

namespace KestrowLib {
enum class CurrencyType : int;
}

// What the command service carries when a value of the player's changes.

namespace KestrowLib::Events {

struct PlayerLevelUpdatedEvent : IManagedEvent {
    explicit PlayerLevelUpdatedEvent(std::int64_t level) : Level(level) {}
    const std::int64_t Level;
};

/// The way to the next level.
struct PlayerNextLevelPctUpdatedEvent : IManagedEvent {
    explicit PlayerNextLevelPctUpdatedEvent(std::int64_t nextLevelPct) : NextLevelPct(nextLevelPct) {}
    const std::int64_t NextLevelPct;
};

/// The player's account with the backend.
struct PlayerKestrowIdUpdatedEvent : IManagedEvent {
    explicit PlayerKestrowIdUpdatedEvent(std::int64_t kestrowId) : KestrowId(kestrowId) {}
    const std::int64_t KestrowId;
};

/// Below 0 when points were lost. Comes before the new value is stored.
struct PlayerUserPointsUpdatedEvent : IManagedEvent {
    explicit PlayerUserPointsUpdatedEvent(std::int64_t increasedAmount) : IncreasedAmount(increasedAmount) {}
    const std::int64_t IncreasedAmount;
};

struct UserCurrencyUpdatedEvent : IManagedEvent {
    UserCurrencyUpdatedEvent(KestrowLib::CurrencyType currencyType, std::int64_t amount, std::int64_t lastUpdate)
        : CurrencyType(currencyType), Amount(amount), LastUpdate(lastUpdate) {}
    const KestrowLib::CurrencyType CurrencyType;
    const std::int64_t Amount;
    const std::int64_t LastUpdate;
};

}  // namespace KestrowLib::Events
