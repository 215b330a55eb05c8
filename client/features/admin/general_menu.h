#pragma once

#include "client/features/admin/admin_menu.h"
#include "client/servers/settings/admin_game_menu_choices.h"

namespace KestrowLib {

class ServerChoice;

/// "General": another server, language, theme or resolution of pictures, links, pages, and how the game stands. What is
/// chosen here counts from the next start on, also when the tools are never opened again; ProjectSettings and
/// ThemeManager read it, see AdminGameMenuChoices.
class AdminGameMenu : public AdminMenuCategory<AdminGameMenu>, public AdminGameMenuChoices {
public:
    static constexpr const char *MENU_TITLE = "General", *MENU_TEMPLATE = "AdminMenu/Menus/AdminGameMenu";
    static constexpr const char* LONG_PRESS_INFO_PROP = "admin.ui.longpressinfo";
    static constexpr const char* SSL_ACCEPT_ALL_PROP = "admin.core.ssl_acceptall";
    static constexpr const char* SPRITE_PLATFORM_PROP = "sprite.platform";

    enum class PlatformResolution : std::int32_t { RES_4x, RES_2x, RES_1x };

    static void Describe(engine::ClassBuilder<AdminGameMenu>& type);
    AdminGameMenu();
    ~AdminGameMenu() override;
    /// What was chosen in earlier runs. Before anybody logs in.
    static void UseChoices();

    static bool ShouldShowWidgetInfoOnLongPress();
    /// Chosen by a tester. Certificates are checked all the same.
    static bool SSLAcceptAll();
    static void SetThemeOverride(const std::string& theme);
    static void ClearThemeOverride();
    /// How detailed pictures fit the screen.
    static PlatformResolution CurrentScreenSpritePlatformEnum();
    /// How detailed they are: as chosen, or as fits the screen.
    static PlatformResolution GetSpritePlatformEnum();
    /// "4x", "2x" or "1x".
    static std::string GetSpritePlatform();
    static void SetSpritePlatform(std::optional<PlatformResolution> choice);
    /// Nothing in it lets anybody log in as the player.
    static std::string GenerateInfoText();

    /// What of it isn't as it was delivered, in a few words each.
    static std::vector<std::string> Changes();
    /// The server's change counts from the next start on; so does the login, which is another there.
    static void ResetChoices();

    void OnOpen() override;

protected:
    void Frame() override;

private:
    void AddLooks();
    void AddTheme();
    void SaveLocale();
    void AddPages();
    void OpenPage(const std::string& address);
    void Reconnect();

    std::unique_ptr<ServerChoice> servers_;
    engine::Ref<AdminRow> changes_, language_, theme_, ownTheme_, promo_, page_, info_;
    std::map<std::string, engine::Ref<AdminRow>> pageOptions_;
    double nextInfo_ = 0;
};

}  // namespace KestrowLib
