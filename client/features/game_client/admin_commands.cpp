#include "client/features/game_client/admin_commands.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/neighbours/i_game_client.h"

namespace KestrowLib {

std::vector<engine::EnumValue> EnumNames(AdminCommandType*) {
    std::vector<engine::EnumValue> names{{"UnkownCommand", -1}, {"KillConnection", 0}, {"ToggleRemoteLogging", 1}};
    const auto first = std::int64_t(AdminCommandType::GameCommand1);
    for (std::int64_t i = 0; i < 10; ++i) names.push_back({"GameCommand" + std::to_string(i + 1), first + i});
    return names;
}

AdminCommand AdminCommand::FromHash(const engine::Table& hash, std::shared_ptr<engine::Tracked> client) {
    using namespace Kestrow::SDK::Extensions::HashtableExtensions;
    const auto type = AdminCommandType(Get(hash, "type", std::int32_t(AdminCommandType::UnkownCommand)));
    const bool isKnown = type >= AdminCommandType::KillConnection && type <= AdminCommandType::GameCommand10;
    return {isKnown ? type : AdminCommandType::UnkownCommand, GetHash(hash, "data"), std::move(client)};
}

void AdminCommands::SendAdminCommand(AdminCommand command) {
    const std::lock_guard lock(mutex_);
    deferred_.push_back(std::move(command));
    isAnyDeferred_ = true;
}

void AdminCommands::RegisterAdminCommand(AdminCommandType type, const Listener& listener) {
    listeners_[type].Remove(listener);
    listeners_[type] += listener;
}

void AdminCommands::UnregisterAdminCommand(AdminCommandType type, const Listener& listener) {
    listeners_[type].Remove(listener);
}

void AdminCommands::HandleAdminCommands() {
    if (!isAnyDeferred_ || !IGameClient::Current().IsPlayerAdmin()) return;
    std::vector<AdminCommand> commands;
    {
        const std::lock_guard lock(mutex_);
        commands.swap(deferred_);
        isAnyDeferred_ = false;
    }
    for (const AdminCommand& command : commands)
        if (const auto listeners = listeners_.find(command.Type); listeners != listeners_.end())
            listeners->second(command);
}

}  // namespace KestrowLib
