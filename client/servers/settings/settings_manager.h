#pragma once

#include "client/base/core/ioc/active_container.h"
#include "client/servers/settings/i_settings_manager.h"

namespace KestrowLib {

/// Base of the services that own a settings definition:
///   class ServerSettingsManager : public SettingsManager<ServerSettingsDefinition>, public IServerSettingsManager {};
/// A game that has more groups gives its manager a definition of its own.
template <std::derived_from<ISettingsDefinition> TDefinition,
          std::derived_from<ISettingsManager> Base = ISettingsManager>
class SettingsManager : public Base {
protected:
    std::shared_ptr<ISettingsDefinition> CreateDefinition() const override {
        return IOC::ActiveContainer::CreateInstance<TDefinition>();
    }
    TDefinition& Definition() const { return static_cast<TDefinition&>(Base::Definition()); }
};

}  // namespace KestrowLib
