#include "client/screens/content/texts/locales_adapter.h"

#include "client/screens/content/texts/locale_codes.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/settings/server/default_game_server_settings.h"

namespace KestrowLib {

std::string LocalesAdapter::DeviceLocale() const { return engine::Culture::Current().Name(); }
std::string LocalesAdapter::Locale() const { return Locales::Instance().LocaleCultureCode(); }
std::vector<std::string> LocalesAdapter::LocalesNotifications() const {
    return Settings::DefaultGameServerSettings::Current().Configuration.Notifications.KnownLangs;
}
std::string LocalesAdapter::GetLocalCodeFromLocale(std::string_view cultureName) const {
    return LocaleCodes::LocaleCode(std::string(cultureName));
}
std::string LocalesAdapter::Get(std::string_view key) const { return Locales::Instance().GetDefault(key, key); }

}  // namespace KestrowLib
