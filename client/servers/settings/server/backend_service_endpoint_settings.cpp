/*
 * Registers the "endpoints" group without fields, since the class handles its table as a whole.
 */
#include "client/servers/settings/server/backend_service_endpoint_settings.h"

namespace KestrowLib::Settings {

void BackendServiceEndpointSettings::Describe(ClassBuilder<BackendServiceEndpointSettings>& type) {
    type.With(NameAttribute("endpoints")).With(SettingAttribute());
}

}  // namespace KestrowLib::Settings
