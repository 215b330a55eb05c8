#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "client/base/core/react/callback_chain.h"
#include "engine/data/value.h"
#include "engine/types/type.h"

namespace KestrowLib {

enum class AdminCommandType : std::int32_t {
    UnkownCommand = -1,
    KillConnection,
    ToggleRemoteLogging,
    GameCommand1,
    GameCommand2,
    GameCommand3,
    GameCommand4,
    GameCommand5,
    GameCommand6,
    GameCommand7,
    GameCommand8,
    GameCommand9,
    GameCommand10
};
std::vector<engine::EnumValue> EnumNames(AdminCommandType*);

/// What an administrator wants the game to do.
struct AdminCommand {
    AdminCommandType Type = AdminCommandType::UnkownCommand;
    engine::Table Data = {};
    std::shared_ptr<engine::Tracked> Client = {};  ///< the line that it came by; none for one of this device
    std::int32_t Id = 0;                           ///< of the request, for its answer

    /// As administrators' programs send it. One that this game doesn't know has the type UnkownCommand.
    static AdminCommand FromHash(const engine::Table& hash, std::shared_ptr<engine::Tracked> client);
};

/// Brings commands of administrators from whatever thread they arrive on to the main one:
///   client.Commands().RegisterAdminCommand(AdminCommandType::GameCommand1, …);
/// Only for administrators: what comes while the player is none, as between two logins, waits until they are one.
class AdminCommands {
public:
    using Listener = engine::Delegate<void(const AdminCommand&)>;

    /// From any thread.
    void SendAdminCommand(AdminCommand command);

    // On the main thread.

    /// Each listener once.
    void RegisterAdminCommand(AdminCommandType type, const Listener& listener);
    void UnregisterAdminCommand(AdminCommandType type, const Listener& listener);
    /// In every frame. In the order of their arrival; those that nobody listens to are gone.
    void HandleAdminCommands();

private:
    std::map<AdminCommandType, Kestrow::SDK::React::CallbackChain<const AdminCommand&>> listeners_;
    std::mutex mutex_;
    std::vector<AdminCommand> deferred_;
    std::atomic<bool> isAnyDeferred_ = false;  ///< so that frames without commands take no lock
};

}  // namespace KestrowLib
