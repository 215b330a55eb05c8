#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "client/base/core/diagnostics/log_profiles.h"
#include "client/base/core/react/signal_bus.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

/// A named choice of what KWLog writes, as it is kept on the device.
struct DebugLogProfile : Kestrow::SDK::Serialization::Record<DebugLogProfile> {
    std::string profileName;
    std::vector<std::string> logItems;  ///< ids of categories, in lower case
    bool IsPreinstalled = false;        ///< may be neither overwritten nor deleted

    bool IsLogEnabled(const std::string& category) const;
    void EnableLog(const std::string& category, bool enable);
    void Merge(const DebugLogProfile& other);

    static void Describe(ClassBuilder<DebugLogProfile>& type);
};

struct DebugUserSettingsChangedEvent : BaseSettingsChangedEvent<class DebugUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// What the tools for testers keep on this device: choices of log categories, and the program that listens to this
/// game.
class DebugUserSettings : public SettingsGroup<DebugUserSettings, DebugUserSettingsChangedEvent> {
public:
    using LogProfile = std::shared_ptr<DebugLogProfile>;
    static constexpr const char* CUSTOM_PROFILE = "Custom";
    static constexpr const char* DEFAULT_PROFILE = "Default";

    static void Describe(ClassBuilder<DebugUserSettings>& type);

    // Whom the remote admin client connects to.

    std::string AdminServerHost = "0.0.0.0";
    std::int32_t AdminServerPort = 5050;
    bool AdminServerAutoConnect = false;
    bool AdminServerRemoteLog = true;

    /// In lower and upper case the same; none where there is no such profile.
    LogProfile FindProfile(const std::string& name) const;
    LogProfile Profile() const { return cachedProfile_; }
    /// "Custom" first.
    const std::vector<std::string>& ProfileNames() const { return profileNames_; }
    /// From now on KWLog writes what the profile says.
    bool ChangeProfile(const std::string& name);
    /// Also in this run, if one was chosen in an earlier one.
    void UseLastProfile() { ChangeProfile(lastProfile_); }
    /// KWLog writes what it does for everybody.
    void ForgetProfile();
    void NewProfile(const std::string& name, const std::set<std::string>& categories);
    /// The present one becomes what KWLog writes now.
    void SaveProfile();
    void DeleteProfile();
    /// By hand: also the profile "Custom" remembers it. The next run goes on with the present profile, or with "Custom"
    /// if that is one of those that come with the game and are the same in every run.
    void EnableLog(const std::string& category, bool enable);

    void Deserialize(const engine::Table& hash) override;
    engine::Table Serialize(bool withDefaults) const override;

private:
    void Add(const LogProfile& profile);

    DebugLogProfile customProfile_;          ///< as it was stored
    std::vector<DebugLogProfile> profiles_;  ///< the player's own
    std::string lastProfile_ = "None";
    std::map<std::string, LogProfile> cachedProfiles_;
    std::vector<std::string> profileNames_;
    LogProfile cachedProfile_;
};

}  // namespace KestrowLib::Settings

namespace TandrelRudivirod::Presentation::Helpers {

/// Testers want to see more, or less.
struct DebugToggleSignal : Kestrow::SDK::React::Signal {
    bool Enabled = false;
};

}  // namespace TandrelRudivirod::Presentation::Helpers
