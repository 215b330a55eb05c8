#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace TandrelRudivirod::Presentation {

/// The choice of a pet before a match.
class IPetSelector : public KestrowLib::Neighbour<IPetSelector> {
public:
    /// For the room of this token and stake, which it then plays itself. False where nobody has pets to choose from.
    virtual bool Open(const std::string& /*token*/, std::int64_t /*price*/) { return false; }
};

}  // namespace TandrelRudivirod::Presentation
