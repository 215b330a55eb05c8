#pragma once

#include "client/core/ioc/service.h"
#include "client/core/neighbours/request_error.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Tells the player that the servers can't be used, and why.
class IConnectionIssueNotifier : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IConnectionIssueNotifier>& type);

    /// Calls back when the player has closed it: the time to try again. With `onIgnored` they may also go on as it is.
    virtual void NotifyError(const RequestError& error, engine::Delegate<void()> onClosed,
                             engine::Delegate<void()> onIgnored = {}) = 0;
};

}  // namespace KestrowLib
