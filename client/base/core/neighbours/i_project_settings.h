#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// What this build of the game is.
class IProjectSettings : public Neighbour<IProjectSettings> {
public:
    virtual std::string GetGameName() const { return {}; }
    virtual std::int32_t GetGameId() const { return 0; }
    /// The back office that this build talks to: "https://…", without a slash at the end.
    virtual std::string GetGameHost() const { return {}; }
    virtual std::string GetDeviceLabel() const { return {}; }
    virtual std::string GetBackofficeEnvironmentLabel() const { return {}; }
    /// The platform that it was built for.
    virtual std::string GetEnvironmentLabel() const { return {}; }
    virtual std::int32_t GetGameVersion() const { return 0; }
    virtual std::string GetGameVersionLabel() const { return {}; }
    /// Older screens are shown between bars where they don't fit.
    virtual bool UsesLetterBox() const { return false; }
    /// Ids of the log categories that "all" means; none without log settings.
    virtual std::vector<std::string> LogCategories() const { return {}; }
    /// See MathUtils::GetAABB.
    virtual bool UseHackyAABB() const { return false; }
};

}  // namespace KestrowLib
