#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "client/servers/net/http/backend_web_service.h"

namespace KestrowLib {

/// Knows the addresses of the backend. They may change whenever the global properties are loaded: ask for each request.
class IBackendWebServiceEndpointResolverService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IBackendWebServiceEndpointResolverService>& type);

    /// Throws an engine::MissingReferenceException for a service that the global properties don't have.
    virtual std::string ResolveEndpoint(BackendWebService service) const = 0;
    /// Whether the address belongs to the backend, and may get to know who the player is.
    virtual bool IsSecureUrl(const std::string& url) const = 0;
};

class BackendWebServiceEndpointResolverService : public IBackendWebServiceEndpointResolverService {
public:
    std::string ResolveEndpoint(BackendWebService service) const override;
    bool IsSecureUrl(const std::string& url) const override { return FindServiceFromUrl(url) != nullptr; }
    /// None for an address elsewhere.
    const BackendWebServiceData* FindServiceFromUrl(const std::string& url) const;
};

}  // namespace KestrowLib
