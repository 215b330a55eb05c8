#include "client/servers/connection/device_identification.h"

#include <openssl/rand.h>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"
#include "engine/files/files.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Converters::HexConverter::ToString;
using Kestrow::SDK::Extensions::CipherExt::GenerateSHA1;

constexpr const char* DeviceIdKey = "kestrowDeviceIdV2";
constexpr const char* AdvertisingIdKey = "kestrowIDFA";
constexpr const char* AppInstanceIdKey = "cloudAppInstanceId";
constexpr const char* InvalidId = "INVALID_ID";

/// As the game writes it. Files that a crash of the device has filled with something are the same on many devices.
bool IsNativeId(const std::string& text) {
    return text.size() == 32 && text.find_first_not_of("0123456789ABCDEF") == text.npos;
}

std::string MakeNativeId() {
    std::string bytes(16, '\0');
    return RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) == 1 ? ToString(bytes) : "";
}

/// Made at the first start, and kept in two files: whose id is lost is another guest, and can't go back. A file that
/// can't be read now may hold the id of a player with an account, and stays.
std::string LoadNativeId() {
    std::string id;
    std::vector<std::string> lacking;
    bool isOutOfReach = false;
    for (const char* const name : {"/device_id", "/device_id.copy"}) {
        const std::string file = engine::Application::Current().Settings().data + name;
        engine::FileProblem problem;
        const auto known = engine::ReadTextFile(file, &problem);
        const bool isWhole = known && IsNativeId(*known);
        if (isWhole && id.empty()) id = *known;
        if (known && !isWhole) ConnectionLogger::Service().Error()("The id of this device is damaged in {0}", name);
        if (problem) ConnectionLogger::Service().Error()("The id of this device can't be read: {0}", *problem);
        if (!isWhole && !problem) lacking.push_back(file);
        isOutOfReach = isOutOfReach || problem;
    }
    if (id.empty() && isOutOfReach) return {};
    if (id.empty()) id = MakeNativeId();
    if (id.empty()) return {};
    // Kept before the backend hears of it: an account whose id is lost can't be entered again.
    for (const std::string& file : lacking)
        if (const auto failure = engine::ReplaceFile(file, id))
            ConnectionLogger::Service().Warning()("The id of this device isn't kept: {0}", *failure);
    return id;
}

}  // namespace

IOutsideIds::~IOutsideIds() = default;

void IOutsideIds::Describe(engine::ClassBuilder<IOutsideIds>& type) {
    struct None : IOutsideIds {};
    type.With(IOC::ServiceAttribute().Null<None>());
}

void DeviceIdentification::Describe(engine::ClassBuilder<DeviceIdentification>& type) {
    type.Implements<IDeviceIdentification>().Inject(&DeviceIdentification::outside_);
}

std::string DeviceIdentification::NativeId() {
    if (nativeId_.empty()) nativeId_ = LoadNativeId();
    return nativeId_;
}

std::string DeviceIdentification::PublicTag() {
    const std::string id = NativeId();
    return id.empty() ? id : GenerateSHA1("device tag " + id).substr(0, 12);
}

engine::Task<std::string> DeviceIdentification::KestrowDeviceId() {
    if (kestrowDeviceId_.empty()) kestrowDeviceId_ = Prefs::Get(DeviceIdKey, "", true, true);
    if (kestrowDeviceId_.empty()) {
        if (advertisingId_.empty()) advertisingId_ = Prefs::Get(AdvertisingIdKey, "", true, true);
        co_await RefreshDeviceId();
    }
    co_return kestrowDeviceId_;
}

engine::Task<bool> DeviceIdentification::RefreshDeviceId() {
    const std::string native = NativeId();
    if (native.empty()) co_return false;
    engine::Table ids{{"androidId", GenerateSHA1("device id " + native)}};
    const std::pair<const char*, std::string> others[] = {
        {"idfa", advertisingId_}, {"appsflyer", outside_->InstallId()}, {"firebaseAppInstanceId", appInstanceId_}};
    for (const auto& [key, id] : others)
        if (!id.empty()) ids.Set(key, id);
    try {
        const engine::Table body{{"deviceIds", ids}};
        const auto answer = co_await Backend::Ask<engine::Table>("/device/refresh", body);
        const auto* device = answer["device"].If<engine::Table>();
        if (!device) co_return false;
        const std::string id =
            (*device)["id"].IsNothing() ? "" : Kestrow::SDK::Extensions::ConvertToText((*device)["id"]);
        if (id.empty()) {
            ConnectionLogger::Service().Error()("Error fetching Kestrow Device Id (invalid response data)");
            co_return false;
        }
        kestrowDeviceId_ = id;
        Prefs::Set(DeviceIdKey, id, true, true, true);
        co_return true;
    } catch (const engine::OperationCanceledException&) {
        throw;  // the program ends
    } catch (const std::exception& error) {
        ConnectionLogger::Service().Error()("Error fetching Kestrow Device Id (request error): {0}", error.what());
    }
    co_return false;
}

engine::Task<> DeviceIdentification::SendOutsideIds() {
    if (advertisingId_.empty()) advertisingId_ = Prefs::Get(AdvertisingIdKey, "", true, true);
    if (appInstanceId_.empty()) appInstanceId_ = Prefs::Get(AppInstanceIdKey, "", false, true);
    const std::string instance = co_await outside_->AppInstanceId();
    if (!instance.empty() && instance != InvalidId && instance != appInstanceId_) {
        appInstanceId_ = instance;
        const bool isTold = co_await RefreshDeviceId();
        if (isTold) Prefs::Set(AppInstanceIdKey, appInstanceId_, false, true, true);
    }
    const std::string advertising = co_await outside_->AdvertisingId();
    if (advertising.empty() || advertising == advertisingId_) co_return;
    advertisingId_ = advertising;
    Prefs::Set(AdvertisingIdKey, advertising, true, true, true);
    co_await RefreshDeviceId();
}

int DeviceIdentification::GetTestANIndex(int groups) const {
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    return groups < 1 || account < 1 ? 0 : int((account - 1) % groups);
}

}  // namespace KestrowLib
