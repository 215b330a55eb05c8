#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "client/base/core/ioc/service.h"

namespace KestrowLib {

struct SyncCompleteEvent;

namespace Settings {

class Feature;

/// Tells which features of the game are on for this player: `if (features_->IsEnabled("inventory.enabled"))`. One that
/// the server doesn't know is off. Answers stay the same until the settings are synchronised.
class IFeatureService : public IOC::IService {
public:
    virtual bool IsEnabled(const std::string& name) = 0;
    /// On this device, whatever the server says.
    virtual void Enable(const std::string& name, bool value) = 0;
    /// Back to what the server says, for all features.
    virtual void Reset() = 0;
    /// The features that the server knows.
    virtual const std::vector<Feature>& Features() const = 0;
};

class FeatureService : public IFeatureService, public IOC::IPostInjectionHook {
public:
    bool IsEnabled(const std::string& name) override;
    void Enable(const std::string& name, bool value) override;
    void Reset() override;
    const std::vector<Feature>& Features() const override;

    void PostInjection() override;

private:
    void OnSyncComplete(const SyncCompleteEvent& event);

    std::unordered_map<std::string, bool> answers_;
};

}  // namespace Settings
}  // namespace KestrowLib
