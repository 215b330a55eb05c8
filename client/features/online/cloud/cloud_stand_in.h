#pragma once

#include <deque>
#include <set>

#include "client/base/core/behaviour/server_listeners.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/features/online/cloud/cloud_library.h"
#include "client/servers/connection/device_identification.h"

namespace Kestrow::SDK::Services::OnlineSystem::Cloud {

/// The library of a computer without one. Nothing leaves it: events are kept and logged, and push messages come from
/// the local servers, to whoever is logged in there.
class CloudStandIn : public ICloudLibrary, private KestrowLib::ServerListeners {
public:
    static constexpr std::size_t MaxEvents = 1'000;
    /// How the local servers hand over a message: {"id", "data", "opened"}.
    static constexpr const char* PushEvent = "sandbox.push";

    static void Describe(engine::ClassBuilder<CloudStandIn>& type);

    engine::Task<bool> CheckDependencies() override;
    engine::Task<> RequestPermission() override { return engine::Task<>::Done(); }
    engine::Task<> Subscribe(const std::string& topic) override;
    engine::Task<> UnSubscribe(const std::string& topic) override;

    void EnableCollection() override {}
    void SetUserId(const std::string&) override {}
    void SetCrashReportData(const std::string&, const std::string&) override {}
    void LogEvent(const std::string& name, const engine::Table& parameters) override;
    engine::Task<std::string> GetInstanceId() override;

    const std::deque<std::string>& Events() const { return events_; }

private:
    void OnPush(const engine::GameServerObject& message);

    KestrowLib::IOC::ServiceBridge<KestrowLib::IDeviceIdentification> device_;
    std::set<std::string> topics_;
    std::deque<std::string> events_;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem::Cloud
