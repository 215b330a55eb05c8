#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// Reads game-server data without caring how wide the server stored a number, or whether it sent it at all:
///   const int zone = ServerObjectUtils::GetInt(status, "playerTurnZone", -1);
///   const auto id = ServerObjectUtils::GetLong(backendIds, 3, 0);
/// Each read takes an object and a key, or an array and an index, and gives the default when there is nothing that
/// reads as the wanted type. Only a number too large for it throws a std::overflow_error: cut off it would be a lie.
class ServerObjectUtils {
public:
    using Value = engine::GameServerValue;
    using Array = engine::GameServerArray;
    using Object = engine::GameServerObject;

    /// A stored int counts as true unless it is 0.
    template <class Source, class Key>
    static bool GetBool(const Source& source, const Key& key, bool def) {
        return TryGetBoolean(source.FindValue(key)).value_or(def);
    }
    template <class Source, class Key>
    static std::uint8_t GetByte(const Source& source, const Key& key, std::uint8_t def) {
        return TryGetByte(source.FindValue(key)).value_or(def);
    }
    template <class Source, class Key>
    static std::int16_t GetShort(const Source& source, const Key& key, std::int16_t def) {
        return TryGetShort(source.FindValue(key)).value_or(def);
    }
    template <class Source, class Key>
    static std::int32_t GetInt(const Source& source, const Key& key, std::int32_t def) {
        return TryGetInt(source.FindValue(key)).value_or(def);
    }
    /// Without a default it gives 0.
    template <class Source, class Key>
    static std::int32_t GetInt(const Source& source, const Key& key, std::optional<std::int32_t> def) {
        return GetInt(source, key, def.value_or(0));
    }
    template <class Source, class Key>
    static std::int64_t GetLong(const Source& source, const Key& key, std::int64_t def) {
        return TryGetLong(source.FindValue(key)).value_or(def);
    }
    template <class Source, class Key>
    static float GetFloat(const Source& source, const Key& key, float def) {
        return TryGetFloat(source.FindValue(key)).value_or(def);
    }
    template <class Source, class Key>
    static double GetDouble(const Source& source, const Key& key, double def) {
        return TryGetDouble(source.FindValue(key)).value_or(def);
    }

    // These have one stored type each. A stored null gives the default.

    template <class Source, class Key>
    static std::string GetString(const Source& source, const Key& key, std::string def) {
        return GetExact(source, key, std::move(def));
    }
    template <class Source, class Key>
    static std::vector<std::int32_t> GetIntArray(const Source& source, const Key& key, std::vector<std::int32_t> def) {
        return GetExact(source, key, std::move(def));
    }
    template <class Source, class Key>
    static std::vector<std::int64_t> GetLongArray(const Source& source, const Key& key, std::vector<std::int64_t> def) {
        return GetExact(source, key, std::move(def));
    }
    template <class Source, class Key>
    static std::vector<std::string> GetStringArray(const Source& source, const Key& key, std::vector<std::string> def) {
        return GetExact(source, key, std::move(def));
    }
    /// An array of values with types of their own; a typed array is not one.
    template <class Source, class Key>
    static Array GetArray(const Source& source, const Key& key, Array def) {
        return GetExact(source, key, std::move(def));
    }
    template <class Source, class Key>
    static Object GetObject(const Source& source, const Key& key, Object def) {
        return GetExact(source, key, std::move(def));
    }

    // One value that may be none, such as room->variables.FindValue("step"): nothing when it doesn't read as the type.

    static std::optional<bool> TryGetBoolean(const Value* value);
    static std::optional<std::uint8_t> TryGetByte(const Value* value);
    static std::optional<std::int16_t> TryGetShort(const Value* value);
    static std::optional<std::int32_t> TryGetInt(const Value* value);
    static std::optional<std::int64_t> TryGetLong(const Value* value);
    static std::optional<float> TryGetFloat(const Value* value);
    static std::optional<double> TryGetDouble(const Value* value);

    static bool IsNotNullNorEmpty(const Array& array) { return !array.IsEmpty(); }

private:
    template <class Source, class Key, class T>
    static T GetExact(const Source& source, const Key& key, T def) {
        const T* stored = source.template Find<T>(key);
        return stored ? *stored : std::move(def);
    }
};

/// The name by which most records know these reads.
using ServerObjectExt = ServerObjectUtils;
/// As source files call it: Read::GetLong(params, "id", 0).
using Read = ServerObjectUtils;

}  // namespace KestrowLib
