#pragma once

#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"

// The server rolls; the client shows.

namespace TandrelRudivirod::Domain::Models {

struct Dice : KestrowLib::ServerObjectWrapper<Dice> {
    int Value = 0;
    bool Used = false;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// Dice that fell together. A missing roll is one without dice.
struct DiceRoll : KestrowLib::ServerObjectWrapper<DiceRoll> {
    std::vector<Models::Dice> Dice;

    std::string ToString() const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// The rolls of a turn before one of them is accepted: first the plain one, then those that a re-roll would give.
struct DiceRolls : KestrowLib::ServerObjectWrapper<DiceRolls> {
    std::vector<Models::DiceRoll> DiceRoll;

    std::string ToString() const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// What the re-rolls of a turn cost.
struct ReRollInfo : KestrowLib::ServerObjectWrapper<ReRollInfo> {
    std::vector<int> RerollPrices;
    /// The index of the price to pay now. May lie beyond the prices.
    int CurrentReroll = 0;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// The dice of a seat.
struct DiceContainer : KestrowLib::ServerObjectWrapper<DiceContainer> {
    DiceRolls PendingDiceRoll;
    /// The accepted one.
    DiceRoll CurrentDiceRoll;
    DiceRoll LastDiceRoll;
    Models::ReRollInfo ReRollInfo;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
