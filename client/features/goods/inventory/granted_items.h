#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "client/base/core/events/i_command_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "engine/net/game_server_object.h"

// The game server says when the player gets something, wherever that happens. Everybody hears it from the command
// service:
//   commands_->Register<&Pass::OnGranted>(this);      // void OnGranted(const GrantInventoryItemsEvent&)

namespace Kestrow::SDK::Services::Feature::Items::Events {

struct AddedItemDto {
    std::int32_t IdItem = 0;           ///< an item, or a part of one
    std::int64_t IdInventoryItem = 0;  ///< the new entry of the inventory
};

struct GrantInventoryItemsDto {
    std::optional<std::int64_t> IdSender;  ///< who gave it, if anybody did
    std::vector<AddedItemDto> AddedItems;
};

struct GrantInventoryItemsEvent : KestrowLib::Events::IManagedEvent {
    explicit GrantInventoryItemsEvent(GrantInventoryItemsDto data) : Data(std::move(data)) {}

    GrantInventoryItemsDto Data;
};

}  // namespace Kestrow::SDK::Services::Feature::Items::Events

namespace Kestrow::SDK::Services::Feature::Items::GameServer {

namespace GrantInventoryItemsEventMapper {

Events::GrantInventoryItemsEvent MapGrantInventoryItemsEvent(const engine::GameServerObject& params);
/// What is no object in the list is left out.
std::vector<Events::AddedItemDto> MapAddedItems(const engine::GameServerArray& items);

}  // namespace GrantInventoryItemsEventMapper

/// Hears the game server from the start of the program on.
class IInventoryEventsSubscriberService : public KestrowLib::IOC::IService {};

class InventoryEventsSubscriberService : public IInventoryEventsSubscriberService,
                                         public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<InventoryEventsSubscriberService>& type);
    void PostInjection() override;

private:
    void OnGrantInventoryItems(const engine::GameServerObject& params);

    KestrowLib::IOC::ServiceBridge<KestrowLib::IServerEvents> server_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::Events::ICommandService> commands_;
};

}  // namespace Kestrow::SDK::Services::Feature::Items::GameServer
