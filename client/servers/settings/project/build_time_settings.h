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
    static void Describe(ClassBuilder<BackOfficeSettings>& type) {
        type.With(NameAttribute("backoffice"))
            .Field("host", &BackOfficeSettings::GameHost)
            .Field("host_demo", &BackOfficeSettings::GameHostDemo)
            .Field("host_dev", &BackOfficeSettings::GameHostDev)
            .Field("admin_host", &BackOfficeSettings::AdminHost)
            .Field("admin_host_demo", &BackOfficeSettings::AdminHostDemo)
            .Field("admin_host_dev", &BackOfficeSettings::AdminHostDev)
            .Field("micro_services_gateway", &BackOfficeSettings::microServicesGateway_);
    }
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
    static void Describe(ClassBuilder<DownloaderSettings>& type) {
        type.With(NameAttribute("Downloader"))
            .Field("max_active_bundle_downloads", &DownloaderSettings::MaxActiveBundleDownloads)
            .Field("max_active_downloads", &DownloaderSettings::MaxActiveDownloads)
            .Field("purge_rate", &DownloaderSettings::PurgeRate)
            .Field("max_download_cache_size", &DownloaderSettings::MaxDownloadCacheSize);
    }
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

    static void Describe(ClassBuilder<IoCSettings>& type) {
        type.With(NameAttribute("IoC")).Field("loader_cls", &IoCSettings::SubsystemLoaderClass, Empty());
    }
    std::string SubsystemLoaderClass = DEFAULT_LOADER_CLASS_NAME;
};

struct BuilderSettingsChangedEvent : BaseSettingsChangedEvent<class BuildSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
/// Which build this is, for people.
class BuildSettings : public ProjectSettingsGroup<BuildSettings, BuilderSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<BuildSettings>& type) {
        type.With(NameAttribute("Build"))
            .Field("build_id", &BuildSettings::BuildID)
            .Field("build_number", &BuildSettings::BuildNumber);
    }
    std::string BuildID;
    std::int32_t BuildNumber = 0;
};

struct AnalyticsSettingsChangedEvent : BaseSettingsChangedEvent<class AnalyticsSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
class AnalyticsSettings : public ProjectSettingsGroup<AnalyticsSettings, AnalyticsSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<AnalyticsSettings>& type) {
        type.With(NameAttribute("Analytics"))
            .Field("enable", &AnalyticsSettings::EnableAnalytics)
            .Field("crash_reporting", &AnalyticsSettings::enableCrashReporting_);
    }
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
    static void Describe(ClassBuilder<AdminMenuSettings>& type) {
        type.With(NameAttribute("Admin"))
            .Field("open_on_startup", &AdminMenuSettings::OpenOnStartup)
            .Field("categories", &AdminMenuSettings::Categories);
    }
    bool OpenOnStartup = false;
    std::vector<engine::Table> Categories;
};

}  // namespace KestrowLib::Settings
