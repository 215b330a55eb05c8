#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/ioc/service.h"
#include "client/base/util/text/sem_ver.h"
#include "client/servers/settings/base_settings.h"
#include "client/servers/settings/environment.h"

namespace KestrowLib {

/// Written into each build: the game's identity, its versions, and the environments that it was built for.
class ProjectSettingsRuntimeAsset : public BaseSettings<ProjectSettingsRuntimeAsset> {
public:
    static void Describe(engine::ClassBuilder<ProjectSettingsRuntimeAsset>& type);

    const std::string& GameName() const { return gameName_; }
    std::int32_t GameId() const { return gameId_; }
    const Kestrow::SDK::Versioning::SemVer& Version() const { return version_; }
    /// What the backend knows this version by.
    std::int32_t GameVersion() const { return gameVersion_; }
    /// What the store knows this version by.
    std::int32_t VersionCode() const { return versionCode_; }
    const std::string& BundleIdentifier() const { return bundleIdentifier_; }
    KestrowLib::Environment Environment() const { return environment_; }
    // What follows from the environment, see EnvironmentUtils.
    std::string EnvironmentLabel() const { return EnvironmentUtils::ToPlatformString(environment_); }
    DeviceType Device() const { return EnvironmentUtils::GetDeviceType(environment_); }
    std::string PaymentPlatform() const { return EnvironmentUtils::ToPaymentPlatformString(environment_); }
    std::string PaymentEndpoint() const { return EnvironmentUtils::ToPaymentEndpoint(environment_); }
    /// Administrators may have chosen another one since: see ProjectSettings::GetBackOfficeEnvironment.
    KestrowLib::BackOfficeEnvironment BackOfficeEnvironment() const { return backOfficeEnvironment_; }

protected:
    void OnAwake() override { version_ = Kestrow::SDK::Versioning::SemVer(versionText_); }

private:
    KestrowLib::Environment environment_ = KestrowLib::Environment::Android;
    KestrowLib::BackOfficeEnvironment backOfficeEnvironment_ = KestrowLib::BackOfficeEnvironment::Production;
    std::string gameName_;
    std::int32_t gameId_ = 0;
    std::string versionText_;
    Kestrow::SDK::Versioning::SemVer version_;
    std::int32_t gameVersion_ = 0;
    std::int32_t versionCode_ = 0;
    std::string bundleIdentifier_;
};

/// Where the game runs and what it is, for what takes its services from the container.
class IRuntimeSettingsProvider : public IOC::IService {
public:
    virtual KestrowLib::Environment Environment() const = 0;
    virtual std::string EnvironmentLabel() const = 0;
    virtual KestrowLib::BackOfficeEnvironment BackOfficeEnvironment() const = 0;
    virtual std::string GameName() const = 0;
};

class RuntimeSettingsAdapter : public IRuntimeSettingsProvider {
public:
    KestrowLib::Environment Environment() const override;
    std::string EnvironmentLabel() const override;
    KestrowLib::BackOfficeEnvironment BackOfficeEnvironment() const override;
    std::string GameName() const override;
};

}  // namespace KestrowLib
