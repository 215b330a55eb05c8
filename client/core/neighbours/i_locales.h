#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/core/neighbours/neighbour.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

/// The player's language: the string tables and the culture for numbers and dates. Without string tables every key
/// stands for itself, and the culture is that of the device.
class ILocales : public Neighbour<ILocales> {
public:
    /// The text under the key with its numbered places filled; the key itself when there is none.
    virtual std::string Get(std::string_view key, const engine::ValueList& /*arguments*/ = {}) const {
        return std::string(key);
    }
    virtual bool HasKey(std::string_view /*key*/) const { return false; }
    virtual engine::Culture CI() const { return engine::Culture::Current(); }
    /// The languages that push messages are written in: "es", "en".
    virtual std::vector<std::string> NotificationLocales() const { return {}; }
    /// Of the language alone: "es".
    virtual std::string LocaleCode() const { return CI().Name().substr(0, CI().Name().find('-')); }
};

}  // namespace KestrowLib
