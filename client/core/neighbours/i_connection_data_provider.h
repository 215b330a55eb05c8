#pragma once

#include <string>

#include "client/core/ioc/service.h"

namespace KestrowLib {

/// Who this client is to the servers, as far as the network layer needs it. Texts are empty until they are known.
class IConnectionDataProvider : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IConnectionDataProvider>& type);

    virtual std::string SessionId() const = 0;
    virtual std::string CountryCode() const = 0;
    /// As the backend issued it.
    virtual std::string KestrowDeviceId() const = 0;
    /// Of the current login; a secret.
    virtual std::string GetCachedAuthTokenString() const = 0;
};

}  // namespace KestrowLib
