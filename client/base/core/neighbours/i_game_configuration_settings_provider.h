#pragma once

#include <string>

#include "client/base/core/ioc/service.h"

namespace KestrowLib {

/// What the servers say about the game, as far as the shared libraries need it.
class IGameConfigurationSettingsProvider : public IOC::IService {
public:
    /// The base address of the static content.
    virtual std::string StaticContentServerUrl() const = 0;
};

}  // namespace KestrowLib
