#pragma once

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct AuthenticationsProviderSettings : Record<AuthenticationsProviderSettings> {
    bool Enabled = false;

    static void Describe(ClassBuilder<AuthenticationsProviderSettings>& type);
};

struct AuthenticationsProviders : Record<AuthenticationsProviders> {
    AuthenticationsProviderSettings Guest, Facebook, Apple, GooglePlay, Huawei, Twitter;

    static void Describe(ClassBuilder<AuthenticationsProviders>& type);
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

    static void Describe(ClassBuilder<AuthenticationsServerSettings>& type);
};

}  // namespace KestrowLib::Settings
