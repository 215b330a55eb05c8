#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Where packaged resources lie for this game, as a table of the project says.
class IRedirector : public Neighbour<IRedirector> {
public:
    virtual std::string Redirect(const std::string& path) const { return path; }
};

}  // namespace KestrowLib
