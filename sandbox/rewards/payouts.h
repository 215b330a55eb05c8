#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class Goods;
class Pets;

/// What players earn, whoever gives it. The sandbox's data words prizes as {"lobby.coins": 50, "lobby.item": 42,
/// "lobby.generic.generic_3": 2}: a benefit by its name, and how much of it, or which item.
class Payouts {
public:
    static constexpr int WorthOfPart = 100;  ///< in coins

    Payouts(PlayerRecords& players, Goods& goods, Pets& pets, std::string catalogueFile)
        : players_(players), goods_(goods), pets_(pets), catalogueFile_(std::move(catalogueFile)) {}

    void Pay(PlayerRecord& player, const engine::Table& prizes);
    /// The prizes with coins in place of a thing that the player has already, or of a part of it.
    engine::Table UsefulTo(PlayerRecord& player, const engine::Table& prizes) const;
    /// As the backend tells them.
    engine::ValueList Describe(const engine::Table& prizes, const std::string& language) const;

    /// Pays, and tells it with ids by which the player may get the same once more. The oldest ones end some day; a
    /// client may ask late for what a video has earned.
    engine::ValueList PayForDoubling(PlayerRecord& player, const engine::ValueList& prizes,
                                     const std::string& language);
    /// Nothing for an id that isn't open.
    engine::ValueList Double(PlayerRecord& player, const std::string& id, const std::string& language);

private:
    PlayerRecords& players_;
    Goods& goods_;
    Pets& pets_;
    std::string catalogueFile_;
};

}  // namespace sandbox
