#pragma once

#include <string>

#include "client/core/ioc/service.h"

namespace KestrowLib {

/// The ids by which the social network knows the game, one for each back office.
class IFacebookSettingsService : public IOC::IService {
public:
    virtual std::string AppId() const = 0;
    virtual std::string AppIdDemo() const = 0;
    virtual std::string AppIdDev() const = 0;
};

}  // namespace KestrowLib
