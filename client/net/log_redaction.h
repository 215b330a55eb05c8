#pragma once

#include <string_view>

#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// The step that everything passes which the network layer writes to a log: what stands under a name that speaks of a
/// secret is replaced by "<hidden>".
class LogRedaction {
public:
    static constexpr const char* Hidden = "<hidden>";

    /// Names with "password", "token", "secret", "session", "authorization" or "receipt" in them, in any case.
    static bool IsSecret(std::string_view name);
    /// Also within the objects and arrays that it holds.
    static engine::GameServerObject Redact(const engine::GameServerObject& object);

private:
    static engine::GameServerValue Redact(const engine::GameServerValue& value);
};

}  // namespace KestrowLib
