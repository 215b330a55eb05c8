#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Where packaged resources lie for this game, as a table of the project says.
class IRedirector : public Neighbour<IRedirector> {
public:
    virtual std::string Redirect(const std::string& path) const { return path; }
    /// The same with the letters that the packaged file has: paths may have others.
    virtual std::string FindFile(const std::string& path) { return Redirect(path); }
    /// The scene to load in place of that one.
    virtual std::string RedirectScene(const std::string& name) const { return name; }
};

}  // namespace KestrowLib
