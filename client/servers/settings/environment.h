#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/errors.h"
#include "engine/types/type.h"

namespace KestrowLib {

/// The platform and the store that the build was made for. Those of the web share a bit.
enum class Environment : std::int32_t {
    Unsupported = 1,
    Android = 2,
    Amazon = 5,
    Huawei = 8,
    Ios = 16,
    WebGL = 32,
    Web = 96,
    Facebook = 160
};
/// Whose servers the game talks to.
enum class BackOfficeEnvironment : std::int32_t { Production, Demo, Dev };
enum class BuildType : std::int32_t { Develop, Release };
enum class DeviceType : std::int32_t { Unsupported = -1, Flash, Android, Ios, UWP, HTML5 };
enum class PaymentPlatform : std::int32_t { Unsupported, PlayStore, Itunes, Huawei, Amazon, Web, Facebook };

std::vector<engine::EnumValue> EnumNames(Environment*);
std::vector<engine::EnumValue> EnumNames(BackOfficeEnvironment*);
std::vector<engine::EnumValue> EnumNames(BuildType*);
std::vector<engine::EnumValue> EnumNames(DeviceType*);
std::vector<engine::EnumValue> EnumNames(PaymentPlatform*);

/// The environment has no device type, or no payment platform of its own.
class UnknownPlatformException : public engine::EngineException {
public:
    using EngineException::EngineException;
};

// The texts below go into headers, paths and file names.

namespace EnvironmentUtils {
constexpr bool IsIos(Environment environment) { return environment == Environment::Ios; }
constexpr bool IsAmazon(Environment environment) { return environment == Environment::Amazon; }
constexpr bool IsFacebook(Environment environment) { return environment == Environment::Facebook; }

/// "ANDROID".
std::string ToPlatformString(Environment environment);

// These throw an UnknownPlatformException.
DeviceType GetDeviceType(Environment environment);
PaymentPlatform GetPaymentPlatform(Environment environment);
/// "PLAYSTORE".
std::string ToPaymentPlatformString(Environment environment);
/// "payment/android".
std::string ToPaymentEndpoint(Environment environment);
}  // namespace EnvironmentUtils

namespace BackOfficeEnvironmentUtils {
/// "PRODUCTION".
std::string ToBackOfficeString(BackOfficeEnvironment environment);
}  // namespace BackOfficeEnvironmentUtils

namespace DeviceTypeUtils {
constexpr bool IsIos(DeviceType device) { return device == DeviceType::Ios; }
/// "HTML5".
std::string ToDeviceString(DeviceType device);
}  // namespace DeviceTypeUtils

}  // namespace KestrowLib
