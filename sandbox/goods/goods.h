#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "engine/net/game_server_object.h"
#include "sandbox/backend/player_records.h"
#include "sandbox/goods/catalogue.h"

namespace sandbox {

class BackendServices;
class GameServer;

/// The inventories of the players. Some items are made of parts: every match that is won brings some, and whoever has
/// enough of them gets the item. What is in use, everybody at the table sees.
class Goods {
public:
    Goods(BackendServices& services, GameServer& game, PlayerRecords& players, std::string catalogueFile);

    /// A new entry for each of these items and parts. The client hears of them at once.
    void Grant(PlayerRecord& player, const std::vector<std::int32_t>& items);
    /// The player has the item, and uses it from now on.
    void Wear(PlayerRecord& player, std::int32_t item);
    /// A part of whatever the player will have next; 0 for one who has everything.
    std::int32_t NextPart(PlayerRecord& player);
    /// So many of such parts.
    void GrantParts(PlayerRecord& player, int count);
    /// How often the player has the item or the part.
    int Count(PlayerRecord& player, std::int64_t item);
    /// One use of something that can be used a few times. False when the player has none.
    bool UseUp(PlayerRecord& player, std::int64_t item);

private:
    void AddTo(BackendServices& services);
    void AddInventoryTo(BackendServices& services);
    void AddOlderCallsTo(BackendServices& services);
    /// The things of these sorts.
    engine::ValueList DescribeTypes(PlayerRecord& player, const GoodsCatalogue& catalogue,
                                    const std::vector<std::string>& types);

    GoodsCatalogue Catalogue(const std::string& language = "en") const { return GoodsCatalogue(file_, language); }
    /// The player's entries. New players get what everybody has.
    engine::ValueList& EntriesOf(PlayerRecord& player);
    engine::Table& AddEntry(PlayerRecord& player, std::int64_t item);
    /// The things with these numbers, as the backend tells of them.
    engine::ValueList Describe(PlayerRecord& player, const GoodsCatalogue& catalogue,
                               const std::vector<std::int64_t>& items);
    /// Uses up the parts. False when there are too few, or the player has the item.
    bool MakeOfParts(PlayerRecord& player, const engine::Table& item);
    /// The item's number; 0 when the entry isn't the player's.
    std::int64_t Use(PlayerRecord& player, std::int64_t entry, bool isUsed);
    engine::GameServerArray BenefitsOf(PlayerRecord& player);

    GameServer& game_;
    PlayerRecords& players_;
    std::string file_;
};

}  // namespace sandbox
