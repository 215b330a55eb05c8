#include "client/servers/net/objects/server_object_utils.h"

#include <stdexcept>
#include <utility>

namespace KestrowLib {
namespace {

/// The value as the first of the stored types that it has, nothing when it has none of them.
template <class T, class... Stored>
std::optional<T> ReadAs(const engine::GameServerValue* value) {
    std::optional<T> result;
    const auto take = [&](const auto* stored) {
        if (!stored) return false;
        if constexpr (std::integral<T> && !std::same_as<T, bool>) {
            if (!std::in_range<T>(*stored)) throw std::overflow_error("A number of the game server is out of range");
        }
        result = T(*stored);
        return true;
    };
    if (value) (take(value->If<Stored>()) || ...);
    return result;
}

}  // namespace

std::optional<bool> ServerObjectUtils::TryGetBoolean(const Value* value) {
    return ReadAs<bool, bool, std::int32_t>(value);
}

std::optional<std::uint8_t> ServerObjectUtils::TryGetByte(const Value* value) {
    return ReadAs<std::uint8_t, std::uint8_t, std::int64_t, std::int32_t>(value);
}

std::optional<std::int16_t> ServerObjectUtils::TryGetShort(const Value* value) {
    return ReadAs<std::int16_t, std::int16_t>(value);
}

std::optional<std::int32_t> ServerObjectUtils::TryGetInt(const Value* value) {
    return ReadAs<std::int32_t, std::int32_t, std::uint8_t, std::int64_t>(value);
}

std::optional<std::int64_t> ServerObjectUtils::TryGetLong(const Value* value) {
    return ReadAs<std::int64_t, std::int64_t, std::int32_t, std::uint8_t>(value);
}

std::optional<float> ServerObjectUtils::TryGetFloat(const Value* value) { return ReadAs<float, float, double>(value); }

std::optional<double> ServerObjectUtils::TryGetDouble(const Value* value) {
    return ReadAs<double, double, float>(value);
}

}  // namespace KestrowLib
