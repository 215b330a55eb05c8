#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/connection/answer_in_time.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/connection/connection_state_service.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "engine/culture/culture.h"

// The game servers that the player can be on.

namespace KestrowLib {

/// As the lobby lists them: [?, host, port, id] each. Their numbers on the screen are their places in the list.
std::vector<HostItem> ConnectionStateService::GetAvailableHosts() const {
    using Read = ServerObjectUtils;
    const auto room = server_->GetLastJoinedRoom();
    std::vector<HostItem> hosts;
    if (!room || room->isGame) return hosts;
    std::int32_t place = 0;
    for (const auto& entry : Read::GetArray(room->variables, "s", {})) {
        ++place;
        const auto* host = entry.If<engine::GameServerArray>();
        const std::int16_t id = host ? Read::GetShort(*host, std::size_t(3), -1) : std::int16_t(-1);
        if (id == -1) continue;
        hosts.push_back({.Name = ILocales::Current().Get("Generic.Room", {place}),
                         .Host = Read::GetString(*host, std::size_t(1), "0.0.0.0"),
                         .Port = Read::GetInt(*host, std::size_t(2), 0),
                         .Id = id});
    }
    return hosts;
}

bool ConnectionStateService::IsOnHost(const HostItem& host) const {
    const auto server = context_->data->GetCachedGameServerConfiguration();
    const auto& culture = engine::Culture::Invariant();
    return server && server->Port == host.Port && culture.ToLower(server->Host) == culture.ToLower(host.Host);
}

void ConnectionStateService::MigrateHost(std::int32_t hostId, engine::Delegate<void(bool)> onMigrated) {
    if (CurrentState() == GameConnectedState::Name && !context_->IsLeaving() && !waiting_)
        return static_cast<void>(Migrate(hostId, std::move(onMigrated)));
    ConnectionLogger::Service().Error()("Cannot migrate to host because we are not connected yet. Current SM state {0}",
                                        CurrentState());
    onMigrated(false);
}

/// The backend is asked before the player leaves: whoever may not go there stays where they are.
engine::Task<> ConnectionStateService::Migrate(std::int32_t hostId, engine::Delegate<void(bool)> onMigrated) {
    IConnectionData& data = context_->data.Service();
    const auto isThere = [&data, hostId] {
        const auto server = data.GetCachedGameServerConfiguration();
        return !server || server->Id == hostId;
    };
    const auto former = data.GetCachedGameServerConfiguration();
    data.QueueHostMigration(hostId);
    bool isAllowed = false;
    try {
        co_await InTime(data.FetchGameServerConfiguration());
        isAllowed = isThere();
    } catch (const ConnectionException& error) {
        ConnectionLogger::Service().Warning()("There is no way to the server {0}: {1}", hostId, error.what());
    } catch (const Kestrow::SDK::Http::Exceptions::PlayerGoneException&) {
        // Whoever asked hears below that nobody moves.
    }
    const bool isStillHere = CurrentState() == GameConnectedState::Name && !context_->IsLeaving() && !waiting_;
    if (!isAllowed || !isStillHere) co_return onMigrated(false);
    WaitForLogin({*this, [isThere, onMigrated] { onMigrated(isThere()); }},
                 {*this, [&data, former, onMigrated](const RequestError&) {
                      if (former) data.QueueHostMigration(former->Id);
                      onMigrated(false);
                  }});
    co_await context_->LeaveGameServer();
    if (CurrentState() == GameConnectedState::Name) machine_.GoTo(GameServerRequestConnectionState::Name);
}

}  // namespace KestrowLib
