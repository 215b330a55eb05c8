#pragma once

#include <functional>
#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_online_system_service.h"
#include "client/features/online/cloud/cloud_library.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// A part of the online system. What it is asked to do before the start waits for it, in order; where the library or
/// the part itself doesn't work, nothing is ever done.
class OnlineSystemFeature {
public:
    virtual ~OnlineSystemFeature() = default;

    /// The library is there.
    void Initialize(KestrowLib::IOnlineSystemService& systemService);
    /// The feature won't come.
    void GiveUp();
    bool IsReady() const { return state_ == State::Ready; }

protected:
    /// Throws when it can't start.
    virtual void InitializeFeature() = 0;
    void RunOrEnqueue(std::function<void()> action);
    /// The one that it is a part of; none before the start.
    KestrowLib::IOnlineSystemService* SystemService() const { return systemService_.Get(); }

    KestrowLib::IOC::ServiceBridge<Cloud::ICloudLibrary> library_;

private:
    enum class State { Waiting, Ready, Off } state_ = State::Waiting;
    engine::Ref<KestrowLib::IOnlineSystemService> systemService_;
    std::vector<std::function<void()>> waiting_;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
