#include "client/features/buying/shop/store_manager.h"

#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using engine::ValueList;

/// Of this game; the rest has places for more.
std::string PathOf(const char* rest, std::initializer_list<std::string_view> more = {}) {
    return RESTClient::MakePath("/game/{0}/{1}/",
                                {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()}) +
           RESTClient::MakePath(rest, more);
}

/// Its words need not be JSON.
std::string ReadWords(const IRESTClientResponse& response) {
    const auto json = engine::ParseJson(response.GetResultString());
    const auto* const text = json ? json->If<std::string>() : nullptr;
    return text ? *text : response.GetResultString();
}

Task<std::string> Use(std::int64_t entry, const char* what) {
    const std::string path = PathOf(what, {std::to_string(entry)});
    engine::CompletionSource<std::string> words;
    const auto onAnswer = [words](const IRESTClientResponse& response) mutable {
        if (const std::exception_ptr error = RestClientErrorParser::ParseException(response))
            words.Fail(error);
        else
            words.Complete(ReadWords(response));
    };
    IOC::ActiveContainer::Resolve<IRestClientService>()->Post(path, {}, {}, {}, BackendWebService::WebApi,
                                                              OnRESTRequestCompleted::Free(onAnswer));
    co_return co_await words.Task();
}

template <class Record>
Task<std::vector<Record>> AskForType(std::string equipmentType) {
    const std::string path = PathOf("equipmentType");
    const Table query{{"equipmentTypes", equipmentType}};
    const ValueList answer = co_await Backend::Get<ValueList>(path, query);
    co_return Record::CreateFromArray(engine::Value(answer));
}

}  // namespace

Task<Model::Store::EquipmentTypeSummary> StoreManager::RequestEquipmentTypeSummary(std::string equipmentTypes) {
    const std::string path = PathOf("equipmentTypeSummary");
    Table query;
    if (!equipmentTypes.empty()) query.Set("equipmentTypes", equipmentTypes);
    const Table answer = co_await Backend::Get<Table>(path, query);
    co_return Model::Store::EquipmentTypeSummary::CreateOrEmpty(answer);
}

Task<std::vector<Model::Store::UserInventoryItem>> StoreManager::RequestInventoryByEquipmentType(
    std::string equipmentType) {
    return AskForType<Model::Store::UserInventoryItem>(std::move(equipmentType));
}

Task<Model::Store::EquipmentItem> StoreManager::RequestItemById(std::int32_t itemId) {
    const std::string path = PathOf("item/{0}", {std::to_string(itemId)});
    const Table answer = co_await Backend::Get<Table>(path);
    co_return Model::Store::EquipmentItem::CreateOrEmpty(answer);
}

Task<std::string> StoreManager::SendUseItem(std::int64_t entry) { return Use(entry, "inventory/{0}/use"); }
Task<std::string> StoreManager::SendUnUseItem(std::int64_t entry) { return Use(entry, "inventory/{0}/unUse"); }

Task<std::vector<Model::Store::EquipmentInventoryItem>> TicketManager::GetTickets(std::string ticketId) {
    return AskForType<Model::Store::EquipmentInventoryItem>(std::move(ticketId));
}

}  // namespace KestrowLib
