#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings {

class WebPageSettings;
struct WebPageSettingsChangedEvent : BaseSettingsChangedEvent<WebPageSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Whose pages the game shows.
class WebPageSettings : public ProjectSettingsGroup<WebPageSettings, WebPageSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<WebPageSettings>& type);

    /// Besides the maker's servers: "pay.example.com", or "*.example.com" for all below it. By https only.
    std::vector<std::string> Hosts;
    /// Those of them whose pages get the player's login, such as a content server that the item shop comes from.
    std::vector<std::string> LoginHosts;

    /// Where the terms and the privacy policy are, without a slash at its end; where the servers are if it isn't named.
    static std::string MakerHost();
    /// In the browser. The key is that of its address in the texts, such as "system.tos.url".
    static void OpenMakerPage(const std::string& key);
    /// The address may be shown within the game. Everything else is for the browser.
    static bool IsKnown(const std::string& address);
    /// It is one of the static content, which may say what the game is to do. Nobody on the way may have put another in
    /// its place.
    static bool MayCommandGame(const std::string& address);
    /// The player's login is for the game's own pages and those that the build trusts with it, never for whatever the
    /// server's settings name. Nobody on the way may read along.
    static bool MayGetLogin(const std::string& address);
    /// From now on pages of the web obey these settings.
    static void Apply();

private:
    std::string makerHost_;
};

}  // namespace KestrowLib::Settings
