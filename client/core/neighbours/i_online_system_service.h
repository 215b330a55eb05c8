#pragma once

#include "client/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// The makers' services for messages, measurements and crash reports. The game starts once they have answered.
class IOnlineSystemService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IOnlineSystemService>& type);

    /// Answers once, however it went. Without such services at once.
    virtual void Init(engine::Delegate<void(bool success)> onReady) = 0;
};

}  // namespace KestrowLib
