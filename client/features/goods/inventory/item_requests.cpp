#include "client/features/goods/inventory/item_requests.h"

namespace Kestrow::SDK::Services::Feature::Items {
namespace {

const char* FlagText(bool flag) { return flag ? "True" : "False"; }

/// The key comes once for each of them.
template <class Things, class Write>
engine::ValueList ParameterOf(const Things& things, const Write& write) {
    engine::ValueList texts;
    for (const auto& thing : things) texts.push_back(write(thing));
    return texts;
}

void AddDetails(engine::Table& parameters, const Store::ItemDetails& details) {
    parameters.Set("hasBenefits", FlagText(details.HasBenefits));
    parameters.Set("hasItemCurrencyPrice", FlagText(details.HasItemCurrencyPrice));
    parameters.Set("hasCurrencyPack", FlagText(details.HasCurrencyPack));
    parameters.Set("hasStoreCollection", FlagText(details.HasStoreCollection));
    parameters.Set("hasStoreGraphic", FlagText(details.HasStoreGraphic));
}

}  // namespace

engine::Task<InventoryEntries> Store::BuyItemRequest::SendAsync(BuyItemQueryParams query) {
    return PostRequest("items/" + std::to_string(query.ItemReference->Id) + "/buy",
                       {{"quantity", std::to_string(query.Quantity)},
                        {"priceOption", std::to_string(query.PriceOption)},
                        {"buyUsingItemParts", FlagText(query.BuyUsingItemParts)}});
}

engine::Task<Models::Item> Store::FindItemByIdRequest::SendAsync(FindItemByIdQueryParams query) {
    engine::Table parameters;
    AddDetails(parameters, query.Details);
    return GetRequest("items/" + std::to_string(query.ItemReference->Id), parameters);
}

engine::Task<std::vector<Models::Item>> Store::FindMultipleItemsByIdRequest::SendAsync(
    FindMultipleItemsByIdQueryParams query) {
    engine::Table parameters{
        {"idItems", ParameterOf(query.ItemReferences, [](const auto& item) { return std::to_string(item->Id); })}};
    AddDetails(parameters, query.Details);
    return GetRequest("items", parameters);
}

engine::Task<Inventory::ItemCounts> Inventory::CountItemsInInventoryRequest::SendAsync(
    std::vector<std::int32_t> idItems) {
    return GetRequest("inventoryItems/countByItems",
                      {{"idItems", ParameterOf(idItems, [](std::int32_t id) { return std::to_string(id); })}});
}

engine::Task<InventoryEntries> Inventory::FindItemsInInventoryByEquipmentTypeRequest::SendAsync(
    FindInventoryItemsByEquipmentTypeQueryParams query) {
    engine::Table parameters{
        {"equipmentTypes", ParameterOf(query.EquipmentTypes, [](const std::string& type) { return type; })}};
    if (query.IgnoreVisibility) parameters.Set("ignoreVisibility", FlagText(*query.IgnoreVisibility));
    return GetRequest("inventoryItems/equipmentType", parameters);
}

}  // namespace Kestrow::SDK::Services::Feature::Items
