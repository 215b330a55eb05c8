#pragma once

#include <cstdint>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

struct ConnectionSettingsChangedEvent : BaseSettingsChangedEvent<class ConnectionSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Times of the connection to the servers, in seconds.
class ConnectionSettings : public SettingsGroup<ConnectionSettings, ConnectionSettingsChangedEvent> {
public:
    std::int32_t ServerReconnectTime = 30;     ///< of an attempt to find the game server, before the next one
    std::int32_t SessionInactivityTime = 600;  ///< after which the backend has forgotten a session

    static void Describe(ClassBuilder<ConnectionSettings>& type);
};

}  // namespace KestrowLib::Settings
