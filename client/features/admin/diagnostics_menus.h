#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/admin/admin_menu.h"
#include "client/servers/settings/server/feature_service.h"

// Panels that look into the running game.

namespace KestrowLib {

/// "Performance": how long things took, and the pictures and sounds in memory, the largest first.
class AdminPerfMenu : public AdminMenuCategory<AdminPerfMenu> {
public:
    static constexpr const char *MENU_TITLE = "Performance", *MENU_TEMPLATE = "AdminMenu/Menus/AdminPerfMenu";
    static constexpr std::size_t MAX_LINES = 100;  ///< of one row

    static void Describe(engine::ClassBuilder<AdminPerfMenu>& type);
    void OnOpen() override;

private:
    void AddTimes();
    /// From the last one to the first.
    void AddLines(const std::vector<std::string>& lines);
};

/// "Asset Bundles": what this device has fetched; what is in use is green.
class AdminBundlesMenu : public AdminMenuCategory<AdminBundlesMenu> {
public:
    static constexpr const char *MENU_TITLE = "Asset Bundles", *MENU_TEMPLATE = "AdminMenu/Menus/AdminBundlesMenu";

    static void Describe(engine::ClassBuilder<AdminBundlesMenu>& type);
    void OnOpen() override;
};

/// "Global Properties Viewer": where they came from, and what they are.
class AdminGlobalPropertiesMenu : public AdminMenuCategory<AdminGlobalPropertiesMenu> {
public:
    static constexpr const char *MENU_TITLE = "Global Properties Viewer",
                                *MENU_TEMPLATE = "AdminMenu/Menus/AdminGlobalPropertiesMenu";

    static void Describe(engine::ClassBuilder<AdminGlobalPropertiesMenu>& type);
    void OnOpen() override;
};

/// What the game has written to its log, the newest lines first; also those of the run before. Behind a button of the
/// panel "QA".
class AdminLogViewer : public AdminMenuCategory<AdminLogViewer> {
public:
    static void Describe(engine::ClassBuilder<AdminLogViewer>& type);
    void OnOpen() override { Show("game.log"); }

private:
    void Show(const std::string& file);
};

/// "Features": each with a switch that counts on this device, whatever the server says.
class AdminFeatureFlagsMenu : public AdminMenuCategory<AdminFeatureFlagsMenu> {
public:
    static constexpr const char *MENU_TITLE = "Features", *MENU_TEMPLATE = "AdminMenu/Menus/AdminFeatureFlagMenu";

    static void Describe(engine::ClassBuilder<AdminFeatureFlagsMenu>& type);
    void OnOpen() override;

private:
    IOC::ServiceBridge<Settings::IFeatureService> features_;
};

}  // namespace KestrowLib
