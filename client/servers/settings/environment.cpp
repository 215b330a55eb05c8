/*
 * Turns environments, devices and build settings into the texts and types that depend on them. One
 * table ties an environment to its device and its store; both lookups search it and throw an
 * UnknownPlatformException where it has no answer. The payment texts build on the payment lookup,
 * while the other texts are just the enum's name in capitals.
 */
#include "client/servers/settings/environment.h"

#include "client/base/util/collections/enum_extensions.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::EnumExtensions::ToString;

template <class T>
std::string ToUpper(T value) {
    // The invariant culture gives the same text whatever language the device uses. Turkish rules
    // would give the i of "Production" a dotted capital.
    return engine::Culture::Invariant().ToUpper(ToString(value));
}
template <class T>
std::string ToLower(T value) {
    return engine::Culture::Invariant().ToLower(ToString(value));
}

struct Store {
    Environment environment;
    DeviceType device;
    PaymentPlatform payment;
};
// WebGL has a row for its device although no store is fixed for it. Unsupported has none, so both
// lookups throw for it.
constexpr Store Stores[] = {
    {Environment::Android, DeviceType::Android, PaymentPlatform::PlayStore},
    {Environment::Amazon, DeviceType::Android, PaymentPlatform::Amazon},
    {Environment::Huawei, DeviceType::Android, PaymentPlatform::Huawei},
    {Environment::Ios, DeviceType::Ios, PaymentPlatform::Itunes},
    {Environment::WebGL, DeviceType::HTML5, PaymentPlatform::Unsupported},
    {Environment::Web, DeviceType::HTML5, PaymentPlatform::Web},
    {Environment::Facebook, DeviceType::HTML5, PaymentPlatform::Facebook},
};

const Store* Find(Environment environment) {
    for (const Store& store : Stores)
        if (store.environment == environment) return &store;
    return nullptr;
}

}  // namespace

// The pointer only selects the overload and is not read. The numbers repeat those of the enum in
// the header, so a new value has to be added in both places.
std::vector<engine::EnumValue> EnumNames(Environment*) {
    return {{"Unsupported", 1}, {"Android", 2}, {"Amazon", 5}, {"Huawei", 8},
            {"Ios", 16},        {"WebGL", 32},  {"Web", 96},   {"Facebook", 160}};
}
std::vector<engine::EnumValue> EnumNames(BackOfficeEnvironment*) {
    return {{"Production", 0}, {"Demo", 1}, {"Dev", 2}};
}
std::vector<engine::EnumValue> EnumNames(BuildType*) { return {{"Develop", 0}, {"Release", 1}}; }
std::vector<engine::EnumValue> EnumNames(DeviceType*) {
    return {{"Unsupported", -1}, {"Flash", 0}, {"Android", 1}, {"Ios", 2}, {"UWP", 3}, {"HTML5", 4}};
}
std::vector<engine::EnumValue> EnumNames(PaymentPlatform*) {
    return {{"Unsupported", 0}, {"PlayStore", 1}, {"Itunes", 2},  {"Huawei", 3},
            {"Amazon", 4},      {"Web", 5},       {"Facebook", 6}};
}

std::string EnvironmentUtils::ToPlatformString(Environment environment) { return ToUpper(environment); }

DeviceType EnvironmentUtils::GetDeviceType(Environment environment) {
    // Web is 96 = 64 + 32 and Facebook 160 = 128 + 32, so this bit catches both along with WebGL
    // before the table is searched. Amazon, 5, lacks it and gets Android from its row.
    if (std::int32_t(environment) & std::int32_t(Environment::WebGL)) return DeviceType::HTML5;
    if (const Store* store = Find(environment)) return store->device;
    throw UnknownPlatformException(ToString(environment) + " has no DeviceType set");
}

PaymentPlatform EnvironmentUtils::GetPaymentPlatform(Environment environment) {
    const Store* store = Find(environment);
    if (!store) throw UnknownPlatformException(ToString(environment) + " has no PaymentPlatform set");
    // Being found isn't enough, as a row may serve the device alone: WebGL passes the check above
    // and stops here.
    if (store->payment == PaymentPlatform::Unsupported)
        throw UnknownPlatformException(ToString(environment) +
                                       " does not have a fixed PaymentPlatform, you have to inject it else where");
    return store->payment;
}

std::string EnvironmentUtils::ToPaymentPlatformString(Environment environment) {
    return ToUpper(GetPaymentPlatform(environment));
}

std::string EnvironmentUtils::ToPaymentEndpoint(Environment environment) {
    // Android came first, before its store had a name of its own.
    const bool isAndroid = environment == Environment::Android;
    // Android gives "payment/android" where its platform would give "payment/playstore". Ios goes
    // by its platform and gives "payment/itunes".
    return "payment/" + (isAndroid ? ToLower(environment) : ToLower(GetPaymentPlatform(environment)));
}

std::string BackOfficeEnvironmentUtils::ToBackOfficeString(BackOfficeEnvironment environment) {
    return ToUpper(environment);
}

std::string DeviceTypeUtils::ToDeviceString(DeviceType device) { return ToUpper(device); }

}  // namespace KestrowLib
