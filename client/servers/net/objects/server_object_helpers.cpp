#include "client/servers/net/objects/server_object_helpers.h"

namespace KestrowLib {
namespace {

engine::GameServerValue FromValue(const engine::Value& value) {
    if (const auto* table = value.If<engine::Table>()) return ServerObjectHelpers::FromHash(*table);
    if (const auto* text = value.If<std::string>()) return *text;
    if (const auto* flag = value.If<bool>()) return *flag;
    if (value.IsInteger()) {
        const std::int64_t number = value.ToInt64();
        const bool isInt = number == std::int32_t(number);
        return isInt ? engine::GameServerValue(std::int32_t(number)) : engine::GameServerValue(number);
    }
    if (value.IsNumber()) return value.ToDouble();
    const auto* list = value.If<engine::ValueList>();
    if (!list) return nullptr;
    engine::GameServerArray array;
    for (const engine::Value& item : *list) array.Add(FromValue(item));
    return array;
}

}  // namespace

engine::Table ServerObjectHelpers::ToHash(const engine::GameServerObject& object) {
    engine::Table table;
    for (const auto& [key, value] : object) table.Set(key, value.ToValue());
    return table;
}

engine::ValueList ServerObjectHelpers::ToArrayList(const engine::GameServerArray& array) {
    engine::ValueList list;
    for (const auto& value : array) list.push_back(value.ToValue());
    return list;
}

engine::GameServerObject ServerObjectHelpers::FromHash(const engine::Table& table) {
    engine::GameServerObject object;
    for (const auto& [key, value] : table) object.Put(key, FromValue(value));
    return object;
}

}  // namespace KestrowLib
