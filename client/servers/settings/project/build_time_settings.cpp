#include "client/servers/settings/project/build_time_settings.h"

namespace KestrowLib::Settings {

void BackOfficeSettings::Describe(ClassBuilder<BackOfficeSettings>& type) {
    type.With(NameAttribute("backoffice"))
        .Field("host", &BackOfficeSettings::GameHost)
        .Field("host_demo", &BackOfficeSettings::GameHostDemo)
        .Field("host_dev", &BackOfficeSettings::GameHostDev)
        .Field("admin_host", &BackOfficeSettings::AdminHost)
        .Field("admin_host_demo", &BackOfficeSettings::AdminHostDemo)
        .Field("admin_host_dev", &BackOfficeSettings::AdminHostDev)
        .Field("micro_services_gateway", &BackOfficeSettings::microServicesGateway_);
}

void DownloaderSettings::Describe(ClassBuilder<DownloaderSettings>& type) {
    type.With(NameAttribute("Downloader"))
        .Field("max_active_bundle_downloads", &DownloaderSettings::MaxActiveBundleDownloads)
        .Field("max_active_downloads", &DownloaderSettings::MaxActiveDownloads)
        .Field("purge_rate", &DownloaderSettings::PurgeRate)
        .Field("max_download_cache_size", &DownloaderSettings::MaxDownloadCacheSize);
}

void IoCSettings::Describe(ClassBuilder<IoCSettings>& type) {
    type.With(NameAttribute("IoC")).Field("loader_cls", &IoCSettings::SubsystemLoaderClass, Empty());
}

void BuildSettings::Describe(ClassBuilder<BuildSettings>& type) {
    type.With(NameAttribute("Build"))
        .Field("build_id", &BuildSettings::BuildID)
        .Field("build_number", &BuildSettings::BuildNumber);
}

void AnalyticsSettings::Describe(ClassBuilder<AnalyticsSettings>& type) {
    type.With(NameAttribute("Analytics"))
        .Field("enable", &AnalyticsSettings::EnableAnalytics)
        .Field("crash_reporting", &AnalyticsSettings::enableCrashReporting_);
}

void AdminMenuSettings::Describe(ClassBuilder<AdminMenuSettings>& type) {
    type.With(NameAttribute("Admin"))
        .Field("open_on_startup", &AdminMenuSettings::OpenOnStartup)
        .Field("build_server", &AdminMenuSettings::BuildServer)
        .Field("address_service", &AdminMenuSettings::AddressService)
        .Field("categories", &AdminMenuSettings::Categories);
}

}  // namespace KestrowLib::Settings
