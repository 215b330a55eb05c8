#pragma once

#include "client/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The tools of the administrators.
class IAdminMenu : public Neighbour<IAdminMenu> {
public:
    /// Nothing while it is open, unless forced.
    virtual void Open(bool /*full*/, bool /*force*/ = false) {}
};

}  // namespace KestrowLib
