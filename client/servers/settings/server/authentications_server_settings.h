#pragma once

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct AuthenticationsProviderSettings : Record<AuthenticationsProviderSettings> {
    bool Enabled = false;

    static void Describe(ClassBuilder<AuthenticationsProviderSettings>& type) {
        type.Field("enabled", &AuthenticationsProviderSettings::Enabled);
    }
};

struct AuthenticationsProviders : Record<AuthenticationsProviders> {
    AuthenticationsProviderSettings Guest, Facebook, Apple, GooglePlay, Huawei, Twitter;

    static void Describe(ClassBuilder<AuthenticationsProviders>& type) {
        type.Field("guest", &AuthenticationsProviders::Guest)
            .Field("facebook", &AuthenticationsProviders::Facebook)
            .Field("apple", &AuthenticationsProviders::Apple)
            .Field("google_play", &AuthenticationsProviders::GooglePlay)
            .Field("huawei", &AuthenticationsProviders::Huawei)
            .Field("twitter", &AuthenticationsProviders::Twitter);
    }
};

struct AuthenticationsSettingsChangedEvent : BaseSettingsChangedEvent<class AuthenticationsServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The accounts that the login screens offer to log in with. The providers count only while the whole is enabled.
class AuthenticationsServerSettings
    : public SettingsGroup<AuthenticationsServerSettings, AuthenticationsSettingsChangedEvent> {
public:
    bool Enabled = false;
    AuthenticationsProviders Providers;

    static void Describe(ClassBuilder<AuthenticationsServerSettings>& type) {
        type.With(NameAttribute("authentications"))
            .With(SettingAttribute())
            .Field("enabled", &AuthenticationsServerSettings::Enabled)
            .Field("providers", &AuthenticationsServerSettings::Providers);
    }
};

}  // namespace KestrowLib::Settings
