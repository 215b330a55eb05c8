#pragma once

#include "client/base/core/neighbours/neighbour.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// Where the backend's services are, as the server's global properties say.
class IBackendEndpoints : public Neighbour<IBackendEndpoints> {
public:
    /// Base addresses by the names of the services: {"web": "https://…"}.
    virtual engine::Table Endpoints() const { return {}; }
};

}  // namespace KestrowLib
