#pragma once

#include "client/base/core/events/managed_event.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// An advert has earned tickets for the wheel of extra bonuses: the benefits as the backend wrote them.
struct ExtraBonusRewardTicketEvent : Events::IManagedEvent {
    explicit ExtraBonusRewardTicketEvent(engine::ValueList prizes) : Prizes(std::move(prizes)) {}
    const engine::ValueList Prizes;
};

}  // namespace KestrowLib
