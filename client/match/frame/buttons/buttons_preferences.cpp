#include "client/match/frame/buttons/buttons_preferences.h"

#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/logged_call.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib::ButtonsPreferencesManager {

std::vector<engine::EnumValue> EnumNames(GameUIZones*) { return {{"LOBBY", 0}, {"ROOMS", 1}, {"GAME", 2}}; }

engine::Task<Settings::ButtonsConfiguration> GetButtonsConfiguration(GameUIZones zone) {
    const std::string path = RESTClient::MakePath(
        "/gameui/{0}/{1}/preferences", {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()});
    const engine::Table query{{"zone", Kestrow::SDK::Extensions::EnumExtensions::ToString(zone)}};
    return Backend::Logged(Backend::Get<Settings::ButtonsConfiguration>(path, query),
                           "Error receiving ButtonsConfiguration");
}

}  // namespace KestrowLib::ButtonsPreferencesManager
