#pragma once

#include "client/base/core/ioc/service.h"

namespace TandrelRudivirod::Domain::Providers {

/// What was chosen about the dice of this turn. One for each match.
class IDiceIndexProvider : public KestrowLib::IOC::IService {
public:
    /// The roll in use among the pending ones: 0 the first, 1 the first paid re-roll, and so on.
    int DiceIndex = 0;
    /// A re-roll was paid for: the next roll is shown at once.
    bool UpdateDice = false;
};

class DiceIndexProvider : public IDiceIndexProvider {};

/// Whether the offer to roll again is open. One for each match.
class IReRollStateProvider : public KestrowLib::IOC::IService {
public:
    bool ActiveReRollTimer = false;
};

class ReRollStateProvider : public IReRollStateProvider {};

}  // namespace TandrelRudivirod::Domain::Providers
