#include "client/servers/net/transport/game_server_log_helper.h"

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib {

bool GameServerLogHelper::IsEventLogEnabled() { return KWLog::IsEnabled(CommonLogCategories::GameServerEventLog); }

void GameServerLogHelper::LogEvent(const engine::MultiplayerEvent& event) {
    if (!IsEventLogEnabled() || event.parameters.IsEmpty()) return;
    const auto* command = event.parameters.Find<std::string>("cmd");
    KWLog::L(CommonLogCategories::GameServerEventLog)("[<-] [{0}]\nSelect log line to see detailed information\n{1}",
                                                      command ? *command : event.type,
                                                      [&] { return event.parameters.ToJson(); });
}

void GameServerLogHelper::ConnectToClientLog(engine::IMultiplayerClient& client) {
    using Client = engine::IMultiplayerClient;
    const auto log = [](const engine::MultiplayerEventPtr& event) {
        KWLog::L(CommonLogCategories::GameServer)("[multiplayer client] {0}", event->parameters.GetString("message"));
    };
    // The event log tells the rest.
    client.AddLogListener(IsEventLogEnabled() ? Client::LogLevel::Warning : Client::LogLevel::Debug,
                          Client::Listener::Free(log));
}

}  // namespace KestrowLib
