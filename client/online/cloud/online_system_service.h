#pragma once

#include "client/core/ioc/service_bridge.h"
#include "client/core/neighbours/i_online_system_analytics.h"
#include "client/core/neighbours/i_online_system_service.h"
#include "client/online/cloud/cloud_library.h"
#include "client/online/push/push_messaging.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// Brings up the outside library, then measurements and push messages on top of it.
class OnlineSystemService : public KestrowLib::IOnlineSystemService {
public:
    /// The start of the game waits no longer than this for the library.
    static constexpr double MaxStartSeconds = 5;

    static void Describe(engine::ClassBuilder<OnlineSystemService>& type);
    void Init(engine::Delegate<void(bool success)> onReady) override { Start(std::move(onReady)); }

private:
    engine::Task<> Start(engine::Delegate<void(bool success)> onReady);
    engine::Task<bool> IsLibraryThere();

    KestrowLib::IOC::ServiceBridge<Cloud::ICloudLibrary> library_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IOnlineSystemAnalytics> analytics_;
    KestrowLib::IOC::ServiceBridge<IOnlineSystemMessaging> messaging_;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
