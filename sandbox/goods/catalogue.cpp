#include "sandbox/goods/catalogue.h"

#include "sandbox/backend/json_reading.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

GoodsCatalogue::GoodsCatalogue(const std::string& file, std::string language) : language_(std::move(language)) {
    const Object catalogue = ReadJsonTable(file);
    const auto list = [&catalogue](const char* key) {
        const auto* found = catalogue[key].If<ValueList>();
        return found ? *found : ValueList();
    };
    groups_ = list("groups");
    items_ = list("items");
    conditions_ = TableOf(catalogue["conditions"]);
}

const Object& GoodsCatalogue::Find(std::int64_t item) const {
    for (const Value& known : items_)
        if (NumberIn(TableOf(known), "id") == item % PartOffset) return TableOf(known);
    return TableOf({});
}

const Object& GoodsCatalogue::GroupOf(const Object& item) const {
    for (const Value& group : groups_)
        if (NumberIn(TableOf(group), "id") == NumberIn(item, "group")) return TableOf(group);
    return TableOf({});
}

std::vector<std::int64_t> GoodsCatalogue::ItemsOf(const Object& group) const {
    std::vector<std::int64_t> items;
    for (const Value& item : items_)
        if (NumberIn(TableOf(item), "group") == NumberIn(group, "id")) items.push_back(NumberIn(TableOf(item), "id"));
    return items;
}

std::string GoodsCatalogue::Translate(const Value& texts) const { return InLanguage(TableOf(texts), language_); }

Value GoodsCatalogue::Describe(const Object& item) const {
    const std::int64_t id = NumberIn(item, "id"), parts = NumberIn(item, "parts");
    Object told{{"id", id},
                {"storeGraphic", Object{{"id", id}, {"path", TextIn(item, "picture")}}},
                {"equipable", true},
                {"translated", Object{{"shortDescription", Translate(item["name"])},
                                      {"description", Translate(conditions_[TextIn(item, "condition")])}}},
                {"itemCurrencyPrices", ValueList()},
                {"benefits", ValueList()},
                {"equipmentTypes", ValueList{Object{{"id", TextIn(GroupOf(item), "type")}},
                                             Object{{"id", "rarity." + TextIn(item, "rarity")}}}},
                {"requiredAmountOfParts", parts}};
    // Clients read a colour from the name of its picture.
    if (item.Contains("color"))
        told["storeGraphic"].If<Object>()->Set("name",
                                               "chat.color_" + Translate(item["name"]) + "_" + TextIn(item, "color"));
    if (parts > 0) told.Set("itemPart", Object{{"id", id + PartOffset}});
    if (item.Contains("uses")) told.Set("maxUses", item["uses"]);
    if (item.Contains("pack")) told.Set("currencyPack", Object{{"uid", item["pack"]}});
    return told;
}

Value GoodsCatalogue::Describe(std::int64_t item) const {
    Value told = Describe(Find(item));
    if (item < PartOffset) return told;
    Object& part = *told.If<Object>();
    part.Set("id", item);
    // Clients call a thing by the first of its tags that they know.
    ValueList& tags = *part["equipmentTypes"].If<ValueList>();
    tags.insert(tags.begin(), Object{{"id", "item.part"}});
    return told;
}

}  // namespace sandbox
