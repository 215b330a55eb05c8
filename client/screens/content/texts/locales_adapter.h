#pragma once

#include "client/base/core/extensions/i_localization_service.h"

namespace KestrowLib {

/// The string tables for what takes its services from the container.
class LocalesAdapter : public Kestrow::SDK::Core::Localization::ILocalizationService {
public:
    std::string DeviceLocale() const override;
    std::string Locale() const override;
    std::vector<std::string> LocalesNotifications() const override;
    std::string GetLocalCodeFromLocale(std::string_view cultureName) const override;
    std::string Get(std::string_view key) const override;
};

}  // namespace KestrowLib
