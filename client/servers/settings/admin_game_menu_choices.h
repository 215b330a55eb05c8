#pragma once

#include <cstdint>
#include <string>

namespace KestrowLib {

/// What testers have chosen in the panel AdminGameMenu, for those that start before it. Each answers what it is given
/// as long as nobody has chosen.
class AdminGameMenuChoices {
public:
    static constexpr const char* ENV_PROP = "environment";
    static constexpr const char* HOST_URL_PROP = "hosturl";
    static constexpr const char* THEME_PROP = "theme.override";

    /// A BackOfficeEnvironment.
    static std::int32_t ValidateEnvironment(std::int32_t current);
    static std::string ValidateHost(const std::string& current);
    static std::string GetThemeOverride(const std::string& current);

    /// The player's login goes there: nobody on the way may read it.
    static bool MayBeLoggedInAt(const std::string& host);
};

}  // namespace KestrowLib
