#pragma once

#include "client/base/core/ioc/service.h"

namespace KestrowLib {

/// Stands for HTTPClient in the service container, where it has its place beside the other services of the network.
/// Whoever sends requests calls HTTPClient itself.
class IHttpClientService : public IOC::IService {};
class HTTPClientServiceProxy : public IHttpClientService {};

}  // namespace KestrowLib
