#pragma once

#include <algorithm>
#include <string>

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib {

/// The player's language and region as the backend and the names of localized scenes have them: "es_ES".
inline std::string CultureCode() {
    std::string code = ILocales::Current().CI().Name();
    std::ranges::replace(code, '-', '_');
    return code;
}

}  // namespace KestrowLib
