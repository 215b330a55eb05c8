#pragma once

#include <optional>
#include <string>

#include "client/servers/net/records/server_object_wrapper.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// Why the game server refused.
struct Error : KestrowLib::ServerObjectWrapper<Error> {
    /// Often there is none.
    std::string Message;

    void UpdateObject(const KestrowLib::ServerObject& source) { Message = source.GetString("message"); }
};

/// What the game server answered to a request of the match.
class RudivirodResultAdapter {
public:
    /// The parameters of the answer; none when there was no answer.
    explicit RudivirodResultAdapter(engine::GameServerObject parameters);

    const engine::GameServerObject& Parameters() const { return parameters_; }
    /// None unless the server refused.
    const std::optional<GameFramework::Error>& Error() const { return error_; }
    /// Nothing when there was no answer.
    std::optional<bool> Success() const;

private:
    engine::GameServerObject parameters_;
    std::optional<GameFramework::Error> error_;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
