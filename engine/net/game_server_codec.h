#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/net/game_server_object.h"

namespace engine {

/// Game-server data as bytes. A value is the byte of its kind and then its content: numbers in little-endian order;
/// lengths and counts in groups of seven bits, the lowest first, with the eighth bit set on all but the last.
class GameServerCodec {
public:
    static constexpr int MaxDepth = 32;
    /// All values of one message, at whatever depth.
    static constexpr std::size_t MaxValues = 100'000;

    /// Appends the object. Throws an EngineException when it is nested too deeply to be read again.
    static void Encode(const GameServerObject& object, std::vector<std::uint8_t>& out);

    /// Nothing unless the bytes are exactly one object within the limits. Takes no more time or memory than bytes of
    /// that number can ask for honestly.
    static std::optional<GameServerObject> Decode(std::span<const std::uint8_t> bytes);

private:
    class Writer;
    class Reader;
};

}  // namespace engine
