/*
 * Supplies the service used when none is registered: it reports success, so startup goes on.
 */
#include "client/base/core/neighbours/i_online_system_service.h"

namespace KestrowLib {
namespace {

class OnlineSystemNullService : public IOnlineSystemService {
public:
    void Init(engine::Delegate<void(bool success)> onReady) override { onReady(true); }
    void QueueAction(std::shared_ptr<IOnlineSystemAction> action) override {
        // Exactly one of the two runs, before QueueAction returns, and the action isn't kept
        // afterwards.
        action->CanProcess() ? action->Process() : action->Ignore();
    }
};

}  // namespace

void IOnlineSystemService::Describe(engine::ClassBuilder<IOnlineSystemService>& type) {
    type.With(IOC::ServiceAttribute().Null<OnlineSystemNullService>());
}

}  // namespace KestrowLib
