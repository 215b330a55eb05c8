#pragma once

#include "client/features/buying/records/store_items.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What features want to know of a sort of things, and to do with them: chat colours, chests.
///   const auto colours = co_await StoreManager::RequestInventoryByEquipmentType("chatcolor");
///   co_await StoreManager::SendUseItem(colours.front().Id);
/// All of it fails with a RestResponseException.
namespace StoreManager {

/// What there is of these sorts, and what the player has; without any of all sorts.
engine::Task<Model::Store::EquipmentTypeSummary> RequestEquipmentTypeSummary(std::string equipmentTypes = {});
engine::Task<std::vector<Model::Store::UserInventoryItem>> RequestInventoryByEquipmentType(std::string equipmentType);
engine::Task<Model::Store::EquipmentItem> RequestItemById(std::int32_t itemId);
/// Answer with the backend's words for it.
engine::Task<std::string> SendUseItem(std::int64_t idInventoryItem);
engine::Task<std::string> SendUnUseItem(std::int64_t idInventoryItem);

}  // namespace StoreManager

namespace TicketManager {

/// The player's tickets of this sort.
engine::Task<std::vector<Model::Store::EquipmentInventoryItem>> GetTickets(std::string ticketId);

}  // namespace TicketManager
}  // namespace KestrowLib
