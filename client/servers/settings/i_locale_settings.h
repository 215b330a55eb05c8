#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The languages that this game was built with. Without such settings every code is taken as it is.
class ILocaleSettings : public Neighbour<ILocaleSettings> {
public:
    virtual std::string FallbackLocaleCode() const { return {}; }
    virtual std::string FallbackLangCultureName() const { return {}; }
    /// The culture, or language, that the game has instead of the given one.
    virtual std::string ValidateCulture(const std::string& culture) const { return culture; }
    virtual std::string ValidateLocaleCode(const std::string& localeCode) const { return localeCode; }
};

}  // namespace KestrowLib
