#pragma once

#include <memory>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Something that has come from outside and waits until the game has a place for it, such as a push message.
class IOnlineSystemAction {
public:
    virtual ~IOnlineSystemAction() = default;
    /// Asked in every frame until it is.
    virtual bool IsReady() = 0;
    /// Once it is ready: whether to process or to ignore it.
    virtual bool CanProcess() = 0;
    virtual void Process() = 0;
    virtual void Ignore() = 0;
};

/// The makers' services for messages, measurements and crash reports. The game starts once they have answered.
class IOnlineSystemService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IOnlineSystemService>& type);

    /// Answers once, however it went. Without such services at once.
    virtual void Init(engine::Delegate<void(bool success)> onReady) = 0;
    /// Handled in a later frame, as soon as there is a scene and the action is ready. Without such services at once.
    virtual void QueueAction(std::shared_ptr<IOnlineSystemAction> action) = 0;
};

}  // namespace KestrowLib
