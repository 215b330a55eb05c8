#include "client/features/rooms/room_items.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

/// The answer to this very question, of which the store repeats the key. One may still come that an earlier question
/// has given up on; and nothing can be asked while somebody else waits for an answer of the same name.
engine::Task<ServerObject> AskStore(std::string command, engine::GameServerObject question, std::string key) {
    constexpr int MostTries = 6;
    constexpr float Pause = 1;  // in seconds
    auto& server = IGameServerClient::Current();
    for (int i = 0; i < MostTries; ++i) {
        const auto result = co_await server.Ask(command, question);
        if (result.Success()) {
            const engine::GameServerObject answer = result.Result->Params();
            const auto* const told = answer.FindValue(key);
            if (!told || *told == *question.FindValue(key)) co_return ServerObject(answer);
        } else if (result.Error == AsyncExtensionRequestResult::Repeated) {
            co_await engine::Delay(Pause);
        } else {
            break;
        }
    }
    co_return ServerObject();
}

/// Nothing when the store doesn't answer: whoever has it already would pay again.
engine::Task<std::optional<bool>> IsInInventory(std::int32_t item, std::string equipment, std::int32_t scope) {
    const std::string command = "store.inventory", key = "c";
    const engine::GameServerObject question{{"s", scope}, {"t", false}, {key, item}, {"et", equipment}};
    const ServerObject answer = co_await AskStore(command, question, key);
    if (!answer) co_return std::nullopt;
    const ServerArray inventory = answer.GetCollection("inventory");
    for (std::size_t i = 0; i < inventory.Size(); ++i) {
        const auto kinds = inventory.GetObject(i).GetObject("item").GetStringArray("equipmentTypes");
        if (!kinds.empty() && kinds.front() == equipment) co_return true;
    }
    co_return false;
}

}  // namespace

engine::Task<std::optional<RoomItem>> FindRoomItem(std::string equipment) {
    const engine::GameServerObject question = GameRequests::RequestItemsByEquipmentType.Params(equipment);
    const std::string command = GameRequests::RequestItemsByEquipmentType.command, key = "et";
    const ServerObject answer = co_await AskStore(command, question, key);
    const ServerArray items = answer.GetCollection("items");
    if (!answer) co_return std::nullopt;
    if (items.Size() == 0) co_return RoomItem();
    const ServerObject item = items.GetObject(0);
    const bool inCredits = Settings::DefaultGameServerSettings::Current().Options.CreateGameItemsPreferCredits;
    RoomItem found{.id = item.GetInt("id", 0), .price = item.GetInt(inCredits ? "costCredits" : "costCoins", 0)};
    if (item.GetStringArray("equipmentTypes").size() != 1) {
        KWLog::L(CommonLogCategories::Inventory)("RequestInventory: Not the item you're looking for: {0}",
                                                 item.ToJson());
        co_return found;
    }
    const std::int32_t scope = item.GetInt("scope", std::int32_t(GameRequests::ItemScope::Lobby));
    const std::optional<bool> isOwned = co_await IsInInventory(found.id, equipment, scope);
    if (!isOwned) co_return std::nullopt;
    found.isOwned = *isOwned;
    co_return found;
}

}  // namespace KestrowLib
