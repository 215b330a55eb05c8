#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Where players write to the people who help them.
class IHelpDesk : public Neighbour<IHelpDesk> {
public:
    /// Its menu covers the screen.
    virtual bool IsShowing() const { return false; }
};

}  // namespace KestrowLib
