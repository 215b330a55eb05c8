#pragma once

#include <vector>

#include "client/features/goods/inventory/granted_items.h"
#include "client/features/goods/records/older_item.h"
#include "client/features/rewards/gifts/show_gift_service.h"

namespace KestrowLib {

/// The player's chests. The backend keeps them in the inventory, and makes presents of those that are opened. A new
/// one comes to the player; those that were left closed wait behind a door, which is there as long as they are.
class ChestsManager : public virtual engine::Tracked {
public:
    static constexpr int MOST_AT_ONCE = 100;

    using Chest = Model::Store::EquipmentInventoryItem;
    /// Chests of packs and of new levels wait apart from the usual ones.
    enum class EquipmentType { Pack, PackPowerUp, Level, Chest };
    /// By which the inventory knows them: "GAME.chest".
    static std::string GetEquipmentType(EquipmentType kind);

    static ChestsManager& Current();

    /// Once the services are there.
    void Start();

    int Count() const;
    /// Each as often as it can be opened. Those of levels go from the lowest one up.
    std::vector<Chest> GetChestsQueue(EquipmentType kind) const;
    /// Asks which ones there are. False when nobody knows.
    engine::Task<bool> GetChests();
    /// Opens the next one or all of them, and tells what was inside. Fails with what the backend says; GetChests tells
    /// then whether they are still there.
    engine::Task<std::vector<BenefitPtr>> OpenChests(EquipmentType kind = EquipmentType::Chest, bool openAll = true);
    /// Shows the usual ones to the player until none is left. True at once when somebody has begun with that already.
    engine::Task<bool> CheckForAllChests();
    /// All of that once more, for a video. Tells what was given: an empty list to those who skip it, none when it comes
    /// later. Fails when there is no video, or when the backend doesn't pay.
    engine::Task<std::optional<std::vector<BenefitPtr>>> DoubleReward(std::vector<BenefitPtr> benefits);

private:
    using Granted = Kestrow::SDK::Services::Feature::Items::Events::GrantInventoryItemsEvent;

    void OnGranted(const Granted&) { ShowNewOnes(); }
    engine::Task<> ShowNewOnes();
    engine::Task<> ShowChests();
    void TakeChests(std::vector<Chest> chests);

    std::vector<Chest> chests_;
    bool isChecking_ = false;
    bool isOffered_ = false;  ///< new ones wait until the player is free
};

}  // namespace KestrowLib
