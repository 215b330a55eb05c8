/*
 * Binds the two times of the "connection" group to their keys; the defaults in the class are whole
 * seconds, 30 and 600.
 */
#include "client/servers/settings/server/connection_settings.h"

namespace KestrowLib::Settings {

void ConnectionSettings::Describe(ClassBuilder<ConnectionSettings>& type) {
    type.With(NameAttribute("connection"))
        .With(SettingAttribute())
        .Field("server_reconnect_time", &ConnectionSettings::ServerReconnectTime)
        .Field("session_inactivity_time", &ConnectionSettings::SessionInactivityTime);
}

}  // namespace KestrowLib::Settings
