#pragma once

#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/features/online/cloud/online_system_feature.h"
#include "client/servers/connection/device_identification.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// Measures how players get through the game by the cloud library. What is logged before that is up waits for it.
class OnlineSystemAnalytics : public KestrowLib::IOnlineSystemAnalytics, public OnlineSystemFeature {
public:
    static void Describe(engine::ClassBuilder<OnlineSystemAnalytics>& type);

    void LogEvent(const std::string& name, const engine::Table& parameters = {}) override;
    /// Measurements and crash reports know the player by the device.
    void SetUserId(const std::string& deviceId);

protected:
    void InitializeFeature() override;
};

/// How the cloud library knows this installation, for the backend.
class CloudOutsideIds : public KestrowLib::IOutsideIds {
public:
    static void Describe(engine::ClassBuilder<CloudOutsideIds>& type);
    /// "INVALID_ID" when the library doesn't say it.
    engine::Task<std::string> AppInstanceId() override;
    engine::Task<std::string> AdvertisingId() override;

private:
    KestrowLib::IOC::ServiceBridge<Cloud::ICloudLibrary> library_;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
