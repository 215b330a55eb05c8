#pragma once

#include <functional>
#include <vector>

#include "client/core/ioc/service_bridge.h"
#include "client/online/cloud/cloud_library.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// A part of the online system. What it is asked to do before the start waits for it, in order; where the library
/// doesn't work nothing is ever done.
class OnlineSystemFeature {
public:
    virtual ~OnlineSystemFeature() = default;
    bool IsReady() const { return state_ == State::Ready; }
    void Initialize(bool isLibraryThere);

protected:
    virtual void InitializeFeature() = 0;
    void RunOrEnqueue(std::function<void()> action);

    KestrowLib::IOC::ServiceBridge<Cloud::ICloudLibrary> library_;

private:
    enum class State { Waiting, Ready, Off } state_ = State::Waiting;
    std::vector<std::function<void()>> waiting_;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
