/*
 * Lays out the login choices of the "authentications" group: one switch for the whole and, under
 * "providers", a record for each kind of account. The records nest, so the switch for guests is
 * "enabled" in "guest" in "providers".
 */
#include "client/servers/settings/server/authentications_server_settings.h"

namespace KestrowLib::Settings {

void AuthenticationsProviderSettings::Describe(ClassBuilder<AuthenticationsProviderSettings>& type) {
    type.Field("enabled", &AuthenticationsProviderSettings::Enabled);
}

void AuthenticationsProviders::Describe(ClassBuilder<AuthenticationsProviders>& type) {
    // A key may differ from its member, as "google_play" does from GooglePlay, so renaming a
    // member must not change the key.
    type.Field("guest", &AuthenticationsProviders::Guest)
        .Field("facebook", &AuthenticationsProviders::Facebook)
        .Field("apple", &AuthenticationsProviders::Apple)
        .Field("google_play", &AuthenticationsProviders::GooglePlay)
        .Field("huawei", &AuthenticationsProviders::Huawei)
        .Field("twitter", &AuthenticationsProviders::Twitter);
}

void AuthenticationsServerSettings::Describe(ClassBuilder<AuthenticationsServerSettings>& type) {
    type.With(NameAttribute("authentications"))
        .With(SettingAttribute())
        .Field("enabled", &AuthenticationsServerSettings::Enabled)
        .Field("providers", &AuthenticationsServerSettings::Providers);
}

}  // namespace KestrowLib::Settings
