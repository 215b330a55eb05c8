#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/ioc/service.h"

namespace Kestrow::SDK::Core::Localization {

/// The texts of the player's language for everything that lives in the service container.
class ILocalizationService : public KestrowLib::IOC::IService {
public:
    /// As the device reports it.
    virtual std::string DeviceLocale() const = 0;
    /// Language and region in use: "es_ES".
    virtual std::string Locale() const = 0;
    /// Languages that push notifications are written in.
    virtual std::vector<std::string> LocalesNotifications() const = 0;
    virtual std::string GetLocalCodeFromLocale(std::string_view cultureName) const = 0;
    /// The key itself when there is no text under it.
    virtual std::string Get(std::string_view key) const = 0;
};

}  // namespace Kestrow::SDK::Core::Localization
