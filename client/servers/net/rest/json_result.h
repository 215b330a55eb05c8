#pragma once

#include <concepts>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/serialization/hashable.h"
#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// The result of a request whose answer carries nothing.
struct VoidResponse {
    static const VoidResponse Default;
};
inline const VoidResponse VoidResponse::Default{};

/// What a request without query data is sent with.
struct VoidQueryParam {
    static const VoidQueryParam Default;
};
inline const VoidQueryParam VoidQueryParam::Default{};

/// An answer's JSON as the result that a caller awaits: a record (of either sort, see Hashable and
/// ServerObjectWrapper), a list of results or a map of them, a table, a text, a number, or true and false. An optional
/// result is nothing for "null". Throws an engine::InvalidCastException when the JSON is something else.
template <class T>
T FromJson(const engine::Value& json) {
    if constexpr (std::derived_from<T, Kestrow::SDK::Serialization::Hashable>) {
        return T::template CreateOrNull<T>(FromJson<engine::Table>(json), true);
    } else if constexpr (requires { T::CreateOrEmpty(ServerObject()); }) {
        return T::CreateOrEmpty(FromJson<engine::Table>(json));
    } else if constexpr (std::same_as<T, engine::Value>) {
        return json;
    } else if constexpr (requires { requires std::same_as<T, std::vector<typename T::value_type>>; } &&
                         !std::same_as<T, engine::ValueList>) {
        T results;
        for (const engine::Value& item : FromJson<engine::ValueList>(json))
            results.push_back(FromJson<typename T::value_type>(item));
        return results;
    } else if constexpr (requires { requires std::same_as<T, std::map<std::string, typename T::mapped_type>>; }) {
        T results;
        for (const auto& [key, item] : FromJson<engine::Table>(json))
            results.emplace(key, FromJson<typename T::mapped_type>(item));
        return results;
    } else if constexpr (requires { requires std::same_as<T, std::optional<typename T::value_type>>; }) {
        return json.IsNothing() ? T() : T(FromJson<typename T::value_type>(json));
    } else {
        return Kestrow::SDK::Extensions::ConvertValue<T>(json);
    }
}

}  // namespace KestrowLib
