#pragma once

#include <cstdint>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// What playing with a pet costs.
class IPetEnergy : public Neighbour<IPetEnergy> {
public:
    /// 0 until the backend has told it.
    virtual std::int64_t CurrentEnergy() const { return 0; }
};

}  // namespace KestrowLib
