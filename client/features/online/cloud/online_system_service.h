#pragma once

#include <memory>
#include <vector>

#include "client/base/core/behaviour/update_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/base/core/neighbours/i_online_system_service.h"
#include "client/features/online/cloud/online_system_feature.h"
#include "client/features/online/push/push_messaging.h"
#include "client/shell/travel/scene_loader_service.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// Needs no start of its own: the measurements tell the crash reports who plays.
class CloudCrashReports : public OnlineSystemFeature {
protected:
    void InitializeFeature() override {}
};

/// Brings up the outside library, then measurements, push messages and crash reports on top of it. From then on it
/// handles what has come from outside, the oldest first, once the game is ready for it.
class OnlineSystemService : public KestrowLib::IOnlineSystemService {
public:
    /// The start of the game waits no longer than this for the library.
    static constexpr double MaxStartSeconds = 5;

    static void Describe(engine::ClassBuilder<OnlineSystemService>& type);

    void Init(engine::Delegate<void(bool success)> onReady) override { Start(std::move(onReady)); }
    void QueueAction(std::shared_ptr<KestrowLib::IOnlineSystemAction> action) override {
        actions_.push_back(std::move(action));
    }

private:
    engine::Task<> Start(engine::Delegate<void(bool success)> onReady);
    engine::Task<bool> IsLibraryThere();
    void OnLateFrame(float);

    KestrowLib::IOC::ServiceBridge<Cloud::ICloudLibrary> library_;
    KestrowLib::IOC::ServiceBridge<Time::IUpdateService> update_;
    KestrowLib::IOC::ServiceBridge<Scenes::ISceneLoaderService> scenes_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IOnlineSystemAnalytics> analytics_;
    KestrowLib::IOC::ServiceBridge<IOnlineSystemMessaging> messaging_;
    CloudCrashReports crashReports_;
    std::vector<std::shared_ptr<KestrowLib::IOnlineSystemAction>> actions_;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
