#pragma once

#include "client/features/admin/admin_menu.h"

namespace KestrowLib {

/// "Legacy Log Settings": what KWLog writes, and named choices of it.
class AdminLogMenu : public AdminMenuCategory<AdminLogMenu> {
public:
    static constexpr const char *MENU_TITLE = "Legacy Log Settings", *MENU_TEMPLATE = "AdminMenu/Menus/AdminLogMenu";

    static void Describe(engine::ClassBuilder<AdminLogMenu>& type);
    void OnOpen() override;

private:
    void RefreshProfileDropdown();
    void OnProfileNameChanged(const std::string& name);
    void OnProfileChanged(int chosen);
    void UpdateLogItems();
    void SwitchAll(bool isOn);

    engine::Ref<AdminRow> profile_, name_, save_, create_, remove_;
    std::vector<std::pair<std::string, engine::Ref<AdminRow>>> logItems_;  ///< by the ids of their categories
};

/// "Log Settings": the newer loggers, from which level on each writes, and about what.
class AdminLogNewMenu : public AdminMenuCategory<AdminLogNewMenu> {
public:
    static constexpr const char *MENU_TITLE = "Log Settings", *MENU_TEMPLATE = "AdminMenu/Menus/AdminLogNewMenu";

    static void Describe(engine::ClassBuilder<AdminLogNewMenu>& type);
    void OnOpen() override;
};

}  // namespace KestrowLib
