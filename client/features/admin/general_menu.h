#pragma once

#include "client/features/admin/admin_menu.h"

namespace KestrowLib {

/// "General": another server, language, theme or resolution of pictures, links, pages, and how the game stands. What is
/// chosen here counts from the next start on, also when the tools are never opened again; ProjectSettings and
/// ThemeManager read it.
class AdminGameMenu : public AdminMenuCategory<AdminGameMenu> {
public:
    static constexpr const char* ENV_PROP = "environment";
    static constexpr const char* HOST_URL_PROP = "hosturl";
    static constexpr const char* LONG_PRESS_INFO_PROP = "admin.ui.longpressinfo";
    static constexpr const char* THEME_PROP = "theme.override";

    static void Describe(engine::ClassBuilder<AdminGameMenu>& type);

    static bool ShouldShowWidgetInfoOnLongPress() { return Get(LONG_PRESS_INFO_PROP, false); }
    static void SetThemeOverride(const std::string& theme);
    static void ClearThemeOverride();
    /// Nothing in it lets anybody log in as the player.
    static std::string GenerateInfoText();
    /// Everything as it was delivered, but for who is logged in.
    static void ResetAll();

    void OnOpen() override;

private:
    struct Server {
        std::string name, host;
        int environment = 0;
    };
    void AddServers();
    void FetchServers();
    void ReadServers(const std::string& answer);
    void OnServerChosen(int chosen);
    void SaveEnvironment();
    void ResetEnvironment();
    void AddLanguage();
    void AddTheme();
    void AddPages();
    void OpenPage(const std::string& address);
    void Reconnect();

    std::vector<Server> environments_;
    engine::Ref<AdminRow> server_, host_, language_, theme_, ownTheme_, promo_, page_;
};

}  // namespace KestrowLib
