#pragma once

#include <string>

#include "client/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The engine's own small store of values that outlive a run. Empty until client/settings brings one.
class IEnginePreferences : public Neighbour<IEnginePreferences> {
public:
    virtual int GetInt(const std::string& /*key*/, int defaultValue) const { return defaultValue; }
};

}  // namespace KestrowLib
