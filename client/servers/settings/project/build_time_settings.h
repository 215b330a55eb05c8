#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/project/project_settings_group.h"

// The small groups of the project settings.

namespace KestrowLib::Settings {

struct BackOfficeSettingsChangedEvent : BaseSettingsChangedEvent<class BackOfficeSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
/// Where the servers of each back office are.
class BackOfficeSettings : public ProjectSettingsGroup<BackOfficeSettings, BackOfficeSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<BackOfficeSettings>& type);
    std::string GameHost, GameHostDemo, GameHostDev;
    std::string AdminHost, AdminHostDemo, AdminHostDev;

private:
    std::string microServicesGateway_;  // kept for the tools that write the file
};

struct DownloaderSettingsChangedEvent : BaseSettingsChangedEvent<class DownloaderSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
/// Limits for whoever downloads content.
class DownloaderSettings : public ProjectSettingsGroup<DownloaderSettings, DownloaderSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<DownloaderSettings>& type);
    std::int32_t MaxActiveBundleDownloads = 5;
    std::int32_t MaxActiveDownloads = 5;
    std::int32_t PurgeRate = 5;
    std::int32_t MaxDownloadCacheSize = 10 * 1024 * 1024;  ///< bytes kept in memory
};

struct IOCSettingsChangedEvent : BaseSettingsChangedEvent<class IoCSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
/// Which of the program's loaders fills the service container.
class IoCSettings : public ProjectSettingsGroup<IoCSettings, IOCSettingsChangedEvent> {
public:
    static constexpr const char* DEFAULT_LOADER_CLASS_NAME = "KestrowLib.IOC.DefaultSubsystemLoader";

    static void Describe(ClassBuilder<IoCSettings>& type);
    std::string SubsystemLoaderClass = DEFAULT_LOADER_CLASS_NAME;
};

struct BuilderSettingsChangedEvent : BaseSettingsChangedEvent<class BuildSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
/// Which build this is, for people.
class BuildSettings : public ProjectSettingsGroup<BuildSettings, BuilderSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<BuildSettings>& type);
    std::string BuildID;
    std::int32_t BuildNumber = 0;
};

struct AnalyticsSettingsChangedEvent : BaseSettingsChangedEvent<class AnalyticsSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
class AnalyticsSettings : public ProjectSettingsGroup<AnalyticsSettings, AnalyticsSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<AnalyticsSettings>& type);
    bool EnableAnalytics = true;

private:
    bool enableCrashReporting_ = true;  // kept for the tools that write the file
};

struct AdminMenuSettingsChangedEvent : BaseSettingsChangedEvent<class AdminMenuSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
/// The screens for administrators: a table for each, which the admin menu understands.
class AdminMenuSettings : public ProjectSettingsGroup<AdminMenuSettings, AdminMenuSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<AdminMenuSettings>& type);
    bool OpenOnStartup = false;
    std::string BuildServer;  ///< the list of the makers' test servers; whoever reaches it gets the tools. None: nobody
    std::string AddressService;  ///< answers with the caller's address; a path is one of the game's own servers
    std::vector<engine::Table> Categories;
};

}  // namespace KestrowLib::Settings
