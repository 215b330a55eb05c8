#pragma once

#include <map>
#include <string>

#include "client/base/core/behaviour/singleton.h"
#include "client/features/admin/admin_menu.h"
#include "client/servers/settings/environment.h"

namespace KestrowLib {

/// Which services of others the game speaks with; each can be switched off on this device, for a test. Who wraps one
/// derives from IntegrationProxy, and is in the list from its start on.
class IntegrationSettings {
public:
    static bool IsEnabled(const std::string& integration);
    static void SetEnabled(const std::string& integration, bool isEnabled);
    /// By name. Those that nobody has switched off are on.
    static const std::map<std::string, bool>& All() { return State(); }
    static void Add(const std::string& integration);

private:
    static std::map<std::string, bool>& State();
    static engine::Table ReadSavedSettings();
};

/// The versions of somebody's library, by the platforms that it supports.
using IntegrationVersions = std::map<Environment, std::string>;

/// Writes to the log what is wrapped, and in which version.
void AnnounceIntegration(const std::string& name, const std::string& proxyVersion, const IntegrationVersions& versions);

template <class Self>
class IntegrationProxy : public SingletonDefault<Self> {
public:
    virtual std::string Name() const = 0;
    virtual IntegrationVersions SdkVersions() const = 0;
    virtual std::string ProxyVersion() const = 0;

protected:
    void Initialize() override {
        SingletonDefault<Self>::Initialize();
        IntegrationSettings::Add(Name());
        AnnounceIntegration(Name(), ProxyVersion(), SdkVersions());
    }
};

/// "Integrations Settings": a switch for each.
class AdminIntegrationsMenu : public AdminMenuCategory<AdminIntegrationsMenu> {
public:
    static constexpr const char *MENU_TITLE = "Integrations Settings",
                                *MENU_TEMPLATE = "AdminMenu/Menus/AdminIntegrationsMenu";
    static constexpr bool ADMIN_ONLY = true;

    static void Describe(engine::ClassBuilder<AdminIntegrationsMenu>& type);
    void OnOpen() override;
};

}  // namespace KestrowLib
