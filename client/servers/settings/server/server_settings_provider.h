#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"
#include "engine/data/value.h"

namespace KestrowLib {

class ISettingsGroup;

namespace Settings {

/// Where the global properties come from.
class IServerSettingsProvider : public IOC::IService {
public:
    /// With the properties and their checksum; without properties when they are still those of the given checksum.
    using OnLoaded = engine::Delegate<void(bool success, const std::string& checksum,
                                           const std::optional<engine::Table>& properties)>;
    using Groups = std::vector<std::shared_ptr<ISettingsGroup>>;

    virtual void Load(const std::string& checksum, OnLoaded onFinished) = 0;
    /// Fills groups that have a document of their own. The source is its address, or the name of the address among the
    /// game's sources; without one the groups get their defaults.
    virtual void LoadExternal(const std::string& source, const Groups& targets,
                              engine::Delegate<void(bool success)> onFinished) = 0;
};

/// Asks the backend.
class DefaultServerSettingsProvider : public IServerSettingsProvider {
public:
    void Load(const std::string& checksum, OnLoaded onFinished) override;
    void LoadExternal(const std::string& source, const Groups& targets,
                      engine::Delegate<void(bool success)> onFinished) override;

    static std::string GetPropertiesUrl(const std::string& checksum);
};

}  // namespace Settings
}  // namespace KestrowLib
