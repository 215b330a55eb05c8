#include "client/features/goods/inventory/granted_items.h"

#include "client/servers/net/objects/server_object_utils.h"

namespace Kestrow::SDK::Services::Feature::Items::GameServer {

using KestrowLib::ServerObjectUtils;

std::vector<Events::AddedItemDto> GrantInventoryItemsEventMapper::MapAddedItems(const engine::GameServerArray& items) {
    std::vector<Events::AddedItemDto> added;
    for (std::size_t i = 0; i < items.Size(); ++i)
        if (const auto* item = items.Find<engine::GameServerObject>(i); item && *item)
            added.push_back({ServerObjectUtils::GetInt(*item, "idItem", 0),
                             ServerObjectUtils::GetLong(*item, "idInventoryItem", 0)});
    return added;
}

Events::GrantInventoryItemsEvent GrantInventoryItemsEventMapper::MapGrantInventoryItemsEvent(
    const engine::GameServerObject& params) {
    Events::GrantInventoryItemsDto data;
    if (params.ContainsKey("idSender")) data.IdSender = ServerObjectUtils::GetLong(params, "idSender", 0);
    data.AddedItems = MapAddedItems(ServerObjectUtils::GetArray(params, "addedItems", {}));
    return Events::GrantInventoryItemsEvent(std::move(data));
}

void InventoryEventsSubscriberService::Describe(engine::ClassBuilder<InventoryEventsSubscriberService>& type) {
    type.Inject(&InventoryEventsSubscriberService::server_).Inject(&InventoryEventsSubscriberService::commands_);
}

void InventoryEventsSubscriberService::PostInjection() {
    using Handler = KestrowLib::ServerExtensionHandler;
    server_->SubscribeToServerExtension(*this, "lobby.grantInventoryItems",
                                        Handler::Of<&InventoryEventsSubscriberService::OnGrantInventoryItems>(this));
}

void InventoryEventsSubscriberService::OnGrantInventoryItems(const engine::GameServerObject& params) {
    commands_->Trigger(GrantInventoryItemsEventMapper::MapGrantInventoryItemsEvent(params));
}

}  // namespace Kestrow::SDK::Services::Feature::Items::GameServer
