/*
 * Lets choices stored in the preferences replace the environment, host and theme that callers pass
 * in, each under its own key.
 */
#include "client/servers/settings/admin_game_menu_choices.h"

#include "client/servers/settings/prefs.h"
#include "engine/web/web_address.h"

namespace KestrowLib {
namespace {

/// Where the panel keeps it.
std::string KeyOf(const char* choice) { return std::string("game.admin.KestrowLib.AdminGameMenu.") + choice; }

}  // namespace

std::int32_t AdminGameMenuChoices::ValidateEnvironment(std::int32_t current) {
    return Prefs::Get(KeyOf(ENV_PROP), current);
}

// A stored host that fails MayBeLoggedInAt is ignored, and the caller's host is used.
std::string AdminGameMenuChoices::ValidateHost(const std::string& current) {
    const std::string chosen = Prefs::Get(KeyOf(HOST_URL_PROP), "");
    return MayBeLoggedInAt(chosen) ? chosen : current;
}

std::string AdminGameMenuChoices::GetThemeOverride(const std::string& current) {
    return Prefs::Get(KeyOf(THEME_PROP), current);
}

bool AdminGameMenuChoices::MayBeLoggedInAt(const std::string& host) {
    const auto address = engine::WebAddress::Parse(host);
    // An address that can't be parsed is refused; a scheme other than https passes only for this
    // very machine.
    return address && (address->scheme == "https" || address->IsLoopback());
}

}  // namespace KestrowLib
