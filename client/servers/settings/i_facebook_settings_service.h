#pragma once

#include <string>

#include "client/base/core/ioc/service.h"

namespace KestrowLib {

/// The ids by which the social network knows the game, one for each back office. A game without it has none.
class IFacebookSettingsService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IFacebookSettingsService>& type);
    ~IFacebookSettingsService() override = 0;

    virtual std::string AppId() const { return {}; }
    virtual std::string AppIdDemo() const { return {}; }
    virtual std::string AppIdDev() const { return {}; }
};

}  // namespace KestrowLib
