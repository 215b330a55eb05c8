/*
 * Supplies the null implementation for a platform without online services, which reports failure
 * as its answer.
 */
#include "client/core/neighbours/i_online_system_service.h"

namespace KestrowLib {
namespace {

class NoOnlineSystem : public IOnlineSystemService {
public:
    // Answers before Init returns, so a start that waits for the answer isn't held up.
    void Init(engine::Delegate<void(bool success)> onReady) override { onReady(false); }
};

}  // namespace

void IOnlineSystemService::Describe(engine::ClassBuilder<IOnlineSystemService>& type) {
    type.With(IOC::ServiceAttribute().Null<NoOnlineSystem>());
}

}  // namespace KestrowLib
