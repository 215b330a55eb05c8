#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/data/value.h"
#include "engine/net/game_server_object.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::Serialization {
class Hashable;
}

namespace KestrowLib {

class ServerArray;

/// What a server sent about one thing, whichever way it came: as an object of the game server or as JSON of the
/// backend. Copies share their content. Reads take a default for what is missing or makes no sense as the wanted type:
///   const auto answer = ServerObject::FromJson(body);
///   const int level = answer.GetInt("player.level", 1);
/// Only a number of the game server that is too large for the wanted type throws, a std::overflow_error.
class ServerObject {
public:
    enum class DataType { None, GameServer, Hashtable };

    /// None: every read gives its default.
    ServerObject() = default;
    ServerObject(engine::GameServerObject object);
    ServerObject(engine::Table table) : data_(std::move(table)) {}
    ServerObject(const Kestrow::SDK::Serialization::Hashable& record);
    /// None for an empty text; an empty table for one that is no JSON object.
    static ServerObject FromJson(std::string_view text);

    DataType WrapperType() const { return DataType(data_.index()); }
    explicit operator bool() const { return WrapperType() != DataType::None; }

    bool ContainsKey(std::string_view key) const;
    std::string GetString(std::string_view key, std::string defaultValue = {}) const;
    bool GetBool(std::string_view key, bool defaultValue) const;
    std::int64_t GetLong(std::string_view key, std::int64_t defaultValue) const;
    std::int32_t GetInt(std::string_view key, std::int32_t defaultValue) const;
    /// An object of the game server always has a number: 0 where neither it nor the default says anything.
    std::optional<std::int32_t> GetInt(std::string_view key, std::optional<std::int32_t> defaultValue) const;
    std::int16_t GetShort(std::string_view key, std::int16_t defaultValue) const;
    std::uint8_t GetByte(std::string_view key, std::uint8_t defaultValue) const;
    double GetDouble(std::string_view key, double defaultValue) const;
    float GetFloat(std::string_view key, float defaultValue) const;
    std::vector<std::int32_t> GetIntArray(std::string_view key, std::vector<std::int32_t> defaultValue = {}) const;
    std::vector<std::int64_t> GetLongArray(std::string_view key, std::vector<std::int64_t> defaultValue = {}) const;
    std::vector<std::string> GetStringArray(std::string_view key, std::vector<std::string> defaultValue = {}) const;
    /// From "RRGGBB" or "RRGGBBAA".
    engine::Color GetColor(std::string_view key, const engine::Color& defaultValue) const;
    /// None when there is no object.
    ServerObject GetObject(std::string_view key) const;
    ServerArray GetCollection(std::string_view key) const;
    /// A table as the backend sent it. The game server sends none.
    engine::Table GetHash(std::string_view key, engine::Table defaultValue = {}) const;

    /// By number, declared or not.
    template <class Enum>
    Enum GetEnum(std::string_view key, Enum defaultValue) const {
        return Enum(GetInt(key, std::int32_t(defaultValue)));
    }
    /// By its exact name. Throws an engine::EngineException for an unknown one.
    template <engine::NamedEnum Enum>
    Enum GetEnumStr(std::string_view key, Enum defaultValue) const {
        return Enum(GetMember(key, engine::TypeOf<Enum>()).value_or(std::int64_t(defaultValue)));
    }
    /// By its name in any case. An unknown one gives the lowest member, not the default.
    template <engine::NamedEnum Enum>
    Enum GetEnumFromStr(std::string_view key, Enum defaultValue) const {
        return Enum(GetMemberInAnyCase(key, engine::TypeOf<Enum>()).value_or(std::int64_t(defaultValue)));
    }
    /// By their names in any case. Nothing when there is no list, or an unknown name in it.
    template <engine::NamedEnum Enum>
    std::optional<std::vector<Enum>> GetEnumListFromStrArray(std::string_view key) const {
        std::optional<std::vector<Enum>> members(std::in_place);
        const auto add = [&](std::int64_t member) { members->push_back(Enum(member)); };
        if (!ForEachMember(key, engine::TypeOf<Enum>(), add)) members.reset();
        return members;
    }

    // Records inside this one, see ServerObjectWrapper. Those that are there already are refreshed in their place.

    /// A missing object leaves the record with its defaults.
    template <class Record>
    void Read(std::string_view key, Record& record) const;
    /// None when the object is missing.
    template <class Record>
    void Read(std::string_view key, std::optional<Record>& record) const;
    /// Made when there is an object for it. One that is there stays, for others may hold it.
    template <class Record>
    void Read(std::string_view key, std::shared_ptr<Record>& record) const;
    /// A record for each element of the array.
    template <class Item>
    void Read(std::string_view key, std::vector<Item>& list) const;

    /// Changes this copy alone.
    void SetBool(std::string_view key, bool value);

    std::string ToJson() const;
    engine::Table ToHash() const;
    /// Text for people.
    std::string GetDump() const;

    friend bool operator==(const ServerObject&, const ServerObject&) = default;

private:
    friend class ServerArray;
    static ServerObject FromValue(const engine::Value& value);

    const engine::GameServerObject* GameServer() const { return std::get_if<engine::GameServerObject>(&data_); }
    const engine::Table* Hash() const { return std::get_if<engine::Table>(&data_); }
    template <class T>
    T FromTable(std::string_view key, T defaultValue) const;
    template <class T>
    std::vector<T> ArrayFromTable(std::string_view key, std::vector<T> defaultValue) const;
    std::optional<std::int64_t> GetMember(std::string_view key, const engine::Type& type) const;
    std::optional<std::int64_t> GetMemberInAnyCase(std::string_view key, const engine::Type& type) const;
    bool ForEachMember(std::string_view key, const engine::Type& type,
                       const std::function<void(std::int64_t)>& take) const;

    std::variant<std::monostate, engine::GameServerObject, engine::Table> data_;
};

/// An array that a server sent, in either of the two forms.
class ServerArray {
public:
    /// None: as good as empty.
    ServerArray() = default;
    ServerArray(engine::GameServerArray array);
    /// None when the value is no list.
    ServerArray(engine::Value list);

    explicit operator bool() const { return data_.index() != 0; }
    std::size_t Size() const;
    bool IsEmpty() const { return Size() == 0; }

    /// None when the element is no object, or there is none at the index.
    ServerObject GetObject(std::size_t index) const;
    /// None when the element is no array.
    ServerArray GetCollection(std::size_t index) const;

    /// One record for each element, refreshed in its place where the list has one already.
    template <class Record>
    void Read(std::vector<Record>& list) const {
        list.resize(Size());
        for (std::size_t i = 0; i < list.size(); ++i) list[i].Refresh(GetObject(i));
    }
    template <class Record>
    void Read(std::vector<std::shared_ptr<Record>>& list) const {
        list.resize(Size());
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (!list[i]) list[i] = std::make_shared<Record>();
            list[i]->Refresh(GetObject(i));
        }
    }
    /// One list for each element that is an array; others are left out.
    template <class Item>
    void Read(std::vector<std::vector<Item>>& matrix) const {
        std::size_t rows = 0;
        for (std::size_t i = 0; i < Size(); ++i) {
            const ServerArray row = GetCollection(i);
            if (!row) continue;
            if (matrix.size() == rows) matrix.emplace_back();
            row.Read(matrix[rows++]);
        }
        matrix.resize(rows);
    }

private:
    const engine::ValueList* Backend() const {
        const auto* list = std::get_if<engine::Value>(&data_);
        return list ? list->If<engine::ValueList>() : nullptr;
    }

    std::variant<std::monostate, engine::GameServerArray, engine::Value> data_;
};

template <class Record>
void ServerObject::Read(std::string_view key, Record& record) const {
    record.Refresh(GetObject(key));
}

template <class Record>
void ServerObject::Read(std::string_view key, std::optional<Record>& record) const {
    record.reset();
    if (const ServerObject source = GetObject(key)) record.emplace().Refresh(source);
}

template <class Record>
void ServerObject::Read(std::string_view key, std::shared_ptr<Record>& record) const {
    const ServerObject source = GetObject(key);
    if (!record && source) record = std::make_shared<Record>();
    if (record) record->Refresh(source);
}

template <class Item>
void ServerObject::Read(std::string_view key, std::vector<Item>& list) const {
    GetCollection(key).Read(list);
}

}  // namespace KestrowLib
