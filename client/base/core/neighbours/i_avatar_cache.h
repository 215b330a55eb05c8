#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The pictures of players that were downloaded.
class IAvatarCache : public Neighbour<IAvatarCache> {
public:
    /// The pictures of all sizes; the address is that of the avatar service.
    virtual void Forget(std::int64_t /*kestrowId*/, const std::string& /*avatarEndpoint*/) {}
};

}  // namespace KestrowLib
