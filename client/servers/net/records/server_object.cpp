#include "client/servers/net/records/server_object.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/serialization/hashable.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/collections/list_extensions.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "engine/data/json.h"

namespace KestrowLib {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Table;
using engine::ValueList;
namespace HashtableExtensions = Kestrow::SDK::Extensions::HashtableExtensions;
namespace ListExtensions = Kestrow::SDK::Extensions::ListExtensions;
namespace EnumExtensions = Kestrow::SDK::Extensions::EnumExtensions;
using Kestrow::SDK::Serialization::Hashable;

namespace {

/// What stands under the key, or an empty value.
const engine::Value& Find(const Table* table, std::string_view key) {
    static const engine::Value nothing;
    const engine::Value* value = table ? HashtableExtensions::FindPath(*table, key) : nullptr;
    return value ? *value : nothing;
}

}  // namespace

ServerObject::ServerObject(GameServerObject object) {
    if (object) data_ = std::move(object);
}

ServerObject::ServerObject(const Hashable& record) : data_(record.ToHash(true)) {}

ServerObject ServerObject::FromJson(std::string_view text) {
    if (text.empty()) return {};
    return engine::ParseJsonTable(text).value_or(Table());
}

template <class T>
T ServerObject::FromTable(std::string_view key, T defaultValue) const {
    const Table* table = Hash();
    return table ? HashtableExtensions::Get<T>(*table, key, std::move(defaultValue)) : defaultValue;
}

template <class T>
std::vector<T> ServerObject::ArrayFromTable(std::string_view key, std::vector<T> defaultValue) const {
    const auto* list = Find(Hash(), key).If<ValueList>();
    return list ? ListExtensions::To<T>(*list).value_or(std::vector<T>()) : defaultValue;
}

bool ServerObject::ContainsKey(std::string_view key) const {
    if (const auto* object = GameServer()) return object->ContainsKey(key);
    const Table* table = Hash();
    return table && table->Contains(key);
}

std::string ServerObject::GetString(std::string_view key, std::string defaultValue) const {
    if (const auto* object = GameServer()) return Read::GetString(*object, key, std::move(defaultValue));
    return FromTable(key, std::move(defaultValue));
}

bool ServerObject::GetBool(std::string_view key, bool defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetBool(*object, key, defaultValue) : FromTable(key, defaultValue);
}

std::int64_t ServerObject::GetLong(std::string_view key, std::int64_t defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetLong(*object, key, defaultValue) : FromTable(key, defaultValue);
}

std::int32_t ServerObject::GetInt(std::string_view key, std::int32_t defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetInt(*object, key, defaultValue) : FromTable(key, defaultValue);
}

std::optional<std::int32_t> ServerObject::GetInt(std::string_view key, std::optional<std::int32_t> defaultValue) const {
    if (const auto* object = GameServer()) return Read::GetInt(*object, key, defaultValue);
    try {
        const engine::Value& value = Find(Hash(), key);
        return value.IsNothing() ? defaultValue : Kestrow::SDK::Extensions::ConvertValue<std::int32_t>(value);
    } catch (const std::exception& error) {
        HashtableExtensions::LogFailedRead(key, error);
        return defaultValue;
    }
}

std::int16_t ServerObject::GetShort(std::string_view key, std::int16_t defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetShort(*object, key, defaultValue) : FromTable(key, defaultValue);
}

std::uint8_t ServerObject::GetByte(std::string_view key, std::uint8_t defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetByte(*object, key, defaultValue) : FromTable(key, defaultValue);
}

double ServerObject::GetDouble(std::string_view key, double defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetDouble(*object, key, defaultValue) : FromTable(key, defaultValue);
}

float ServerObject::GetFloat(std::string_view key, float defaultValue) const {
    const auto* object = GameServer();
    return object ? Read::GetFloat(*object, key, defaultValue) : FromTable(key, defaultValue);
}

std::vector<std::int32_t> ServerObject::GetIntArray(std::string_view key,
                                                    std::vector<std::int32_t> defaultValue) const {
    if (const auto* object = GameServer()) return Read::GetIntArray(*object, key, std::move(defaultValue));
    return ArrayFromTable(key, std::move(defaultValue));
}

std::vector<std::int64_t> ServerObject::GetLongArray(std::string_view key,
                                                     std::vector<std::int64_t> defaultValue) const {
    if (const auto* object = GameServer()) return Read::GetLongArray(*object, key, std::move(defaultValue));
    return ArrayFromTable(key, std::move(defaultValue));
}

std::vector<std::string> ServerObject::GetStringArray(std::string_view key,
                                                      std::vector<std::string> defaultValue) const {
    if (const auto* object = GameServer()) return Read::GetStringArray(*object, key, std::move(defaultValue));
    return ArrayFromTable(key, std::move(defaultValue));
}

engine::Color ServerObject::GetColor(std::string_view key, const engine::Color& defaultValue) const {
    const std::string hex = GetString(key);
    return hex.empty() ? defaultValue : Kestrow::SDK::Extensions::ColorExtensions::HexToColor(hex, defaultValue);
}

ServerObject ServerObject::GetObject(std::string_view key) const {
    if (const auto* object = GameServer()) {
        const auto* nested = object->Find<GameServerObject>(key);
        return nested ? ServerObject(*nested) : ServerObject();
    }
    return FromValue(Find(Hash(), key));
}

ServerArray ServerObject::GetCollection(std::string_view key) const {
    if (const auto* object = GameServer()) {
        const auto* array = object->Find<GameServerArray>(key);
        return array ? ServerArray(*array) : ServerArray();
    }
    return Find(Hash(), key);
}

Table ServerObject::GetHash(std::string_view key, Table defaultValue) const {
    return FromTable(key, std::move(defaultValue));
}

std::optional<std::int64_t> ServerObject::GetMember(std::string_view key, const engine::Type& type) const {
    const std::string name = GetString(key);
    if (name.empty()) return {};
    if (const auto member = EnumExtensions::TryParse(name, type)) return member;
    EnumExtensions::ThrowUnknownName(name, type);
}

std::optional<std::int64_t> ServerObject::GetMemberInAnyCase(std::string_view key, const engine::Type& type) const {
    const std::string name = GetString(key);
    if (name.empty()) return {};
    const auto member = EnumExtensions::TryParse(name, type, true);
    return member ? member : EnumExtensions::EnumValues(type).at(0).number;
}

bool ServerObject::ForEachMember(std::string_view key, const engine::Type& type,
                                 const std::function<void(std::int64_t)>& take) const {
    const auto takeAll = [&](const std::vector<std::string>& names) {
        return std::all_of(names.begin(), names.end(), [&](const std::string& name) {
            const auto member = EnumExtensions::TryParse(name, type, true);
            if (member) take(*member);
            return member.has_value();
        });
    };
    if (const auto* object = GameServer()) {
        const auto* names = object->Find<std::vector<std::string>>(key);
        return names && takeAll(*names);
    }
    const auto* list = Find(Hash(), key).If<ValueList>();
    const auto names = list ? ListExtensions::To<std::string>(*list) : std::nullopt;
    return names && takeAll(*names);
}

void ServerObject::SetBool(std::string_view key, bool value) {
    if (auto* object = std::get_if<GameServerObject>(&data_)) object->Put(key, value);
    if (auto* table = std::get_if<Table>(&data_)) table->Set(key, value);
}

Table ServerObject::ToHash() const {
    if (const auto* object = GameServer()) return ServerObjectHelpers::ToHash(*object);
    const Table* table = Hash();
    return table ? *table : Table();
}

std::string ServerObject::ToJson() const {
    if (const auto* object = GameServer()) return object->ToJson();
    return engine::WriteJson(ToHash()).value_or("{}");
}

std::string ServerObject::GetDump() const {
    const auto* object = GameServer();
    return object ? object->Dump() : ToJson();
}

ServerObject ServerObject::FromValue(const engine::Value& value) {
    if (const Table* table = value.If<Table>()) return *table;
    const auto* record = dynamic_cast<const Hashable*>(value.If<engine::Tracked>());
    return record ? ServerObject(*record) : ServerObject();
}

ServerArray::ServerArray(GameServerArray array) {
    if (array) data_ = std::move(array);
}

ServerArray::ServerArray(engine::Value list) {
    if (list.IsList()) data_ = std::move(list);
}

std::size_t ServerArray::Size() const {
    if (const auto* array = std::get_if<GameServerArray>(&data_)) return array->Size();
    const ValueList* list = Backend();
    return list ? list->size() : 0;
}

ServerObject ServerArray::GetObject(std::size_t index) const {
    if (const auto* array = std::get_if<GameServerArray>(&data_)) {
        const auto* object = array->Find<GameServerObject>(index);
        return object ? ServerObject(*object) : ServerObject();
    }
    return index < Size() ? ServerObject::FromValue((*Backend())[index]) : ServerObject();
}

ServerArray ServerArray::GetCollection(std::size_t index) const {
    if (const auto* array = std::get_if<GameServerArray>(&data_)) {
        const auto* nested = array->Find<GameServerArray>(index);
        return nested ? ServerArray(*nested) : ServerArray();
    }
    return index < Size() ? ServerArray((*Backend())[index]) : ServerArray();
}

}  // namespace KestrowLib
