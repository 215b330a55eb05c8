#pragma once

#include "client/base/core/ioc/service.h"
#include "client/match/model/model/dice.h"

namespace TandrelRudivirod::Domain::Systems::Rulesets {

namespace Common {

/// Which rolls count as doubles, and how many of them a turn may have.
class IDoubleDiceRule : public KestrowLib::IOC::IService {
public:
    /// False for a roll without dice.
    virtual bool IsDoubles(const Models::DiceRoll& roll) const = 0;
    /// Whether this one, rolled by a seat with these dice, is the third in a row, which ends the turn.
    virtual bool EndsTurn(const Models::DiceContainer& dice, const Models::DiceRoll& roll) const = 0;
};

}  // namespace Common

namespace Classic {

/// All dice show the same.
class DoubleDiceRule : public Common::IDoubleDiceRule {
public:
    bool IsDoubles(const Models::DiceRoll& roll) const override;
    bool EndsTurn(const Models::DiceContainer& dice, const Models::DiceRoll& roll) const override;
};

}  // namespace Classic

namespace Ludo {

/// The first die shows a six.
class DoubleDiceRule : public Common::IDoubleDiceRule {
public:
    bool IsDoubles(const Models::DiceRoll& roll) const override;
    bool EndsTurn(const Models::DiceContainer& dice, const Models::DiceRoll& roll) const override;
};

}  // namespace Ludo

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets
