#pragma once

#include <functional>
#include <map>

#include "client/servers/net/transport/server_command.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Requests {

/// The game server refused, and this is why.
class GameServerResultException : public engine::EngineException {
public:
    using engine::EngineException::EngineException;
};

/// The calls of a request that wait for their answers.
class PendingCalls : public virtual engine::Tracked {
public:
    using Callback = KestrowLib::ExtensionRequestCallback;

    /// `send` gets the callback to send with; its answer completes the task. `onAnswered` hears before anybody else
    /// whether the server accepted, also when the call was cancelled in the meantime.
    engine::Task<bool> Start(const std::function<void(Callback)>& send,
                             engine::Delegate<void(bool isAccepted)> onAnswered = {});
    void CancelAll();

private:
    std::map<int, engine::CompletionSource<bool>> calls_;
    int lastId_ = 0;
};

}  // namespace TandrelRudivirod::Domain::Requests
