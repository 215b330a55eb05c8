/*
 * Passes the game's measurements on to the cloud library, and fetches the ids by which outside
 * services know this installation. InitializeFeature turns collection on and then waits for the
 * device id, which goes out in "app_init" and as the user id. Events and ids are handed over
 * through RunOrEnqueue, in lambdas that first test whether this object still exists.
 */
#include "client/features/online/cloud/online_analytics.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/features/online/online_system_logger.h"
#include "client/shell/neighbours/i_device_services.h"

namespace Kestrow::SDK::Services::OnlineSystem {
namespace {

constexpr const char* InvalidId = "INVALID_ID";

}  // namespace

void OnlineSystemAnalytics::Describe(engine::ClassBuilder<OnlineSystemAnalytics>& type) {
    type.Inject(&OnlineSystemAnalytics::library_);
}

void OnlineSystemAnalytics::InitializeFeature() {
    library_->EnableCollection();
    // The way to the login may begin anew, but the program starts once.
    KestrowLib::ConnectionEvents::OnDeviceIdDataReady.AddListenerOnce<&OnlineSystemAnalytics::SetUserId>(this);
}

void OnlineSystemAnalytics::LogEvent(const std::string& name, const engine::Table& parameters) {
    engine::Table sent;  // the library knows no truths
    for (const auto& [key, value] : parameters) {
        const bool* const truth = value.If<bool>();
        // `truth` is null for anything but a boolean, so the test is for the type: true becomes 1,
        // false becomes 0, and other values pass unchanged.
        sent.Set(key, truth ? engine::Value(std::int64_t(*truth)) : value);
    }
    const engine::Ref<OnlineSystemAnalytics> self = this;
    // Name and parameters are captured as copies, since the caller's references may be gone when
    // the lambda runs.
    RunOrEnqueue([self, name, sent] {
        if (self) self->library_->LogEvent(name, sent);
    });
}

void OnlineSystemAnalytics::SetUserId(const std::string& deviceId) {
    LogEvent("app_init", {{"device_id", deviceId}, CreateSessionIdParameter()});
    const engine::Ref<OnlineSystemAnalytics> self = this;
    RunOrEnqueue([self, deviceId] {
        if (!self) return;
        self->library_->SetCrashReportData("device_id", deviceId);
        self->library_->SetUserId(deviceId);
    });
}

void CloudOutsideIds::Describe(engine::ClassBuilder<CloudOutsideIds>& type) { type.Inject(&CloudOutsideIds::library_); }

engine::Task<std::string> CloudOutsideIds::AppInstanceId() {
    try {
        co_return co_await library_->GetInstanceId();
    } catch (const std::exception& error) {
        OnlineSystemLogger::Analytics().Error()("The cloud library doesn't name this installation: {0}", error.what());
    }
    // Reached only after a caught failure, so the caller gets a fixed text instead of an
    // exception. What isn't a std::exception still reaches whoever awaits the task.
    co_return InvalidId;
}

engine::Task<std::string> CloudOutsideIds::AdvertisingId() {
    const auto service = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IAdvertisingIdService>();
    const std::string id = co_await service->RequestAdvertisingIdentifier("DeviceIdentification");
    // "0" is taken as no id and becomes an empty text. A failure of the service isn't caught here,
    // unlike in AppInstanceId.
    co_return id == "0" ? std::string() : id;
}

}  // namespace Kestrow::SDK::Services::OnlineSystem
