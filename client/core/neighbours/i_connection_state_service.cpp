/*
 * Names the login platforms, looks up the current connection state service in the active
 * container, and sets what answers in its place when there is none.
 */
#include "client/core/neighbours/i_connection_state_service.h"

#include "client/core/extensions/misc_ext.h"
#include "client/core/ioc/active_container.h"

namespace KestrowLib {
namespace {

// Needs no code of its own, as the interface's defaults already answer: a migration reports false
// and a merge fails with MergeError, both within the call.
class NoConnection : public IConnectionStateService {};

}  // namespace

std::vector<engine::EnumValue> EnumNames(LoginPlatform*) {
    // The values are written out because they start at -1: Guest is second in the list, yet its
    // value is 0.
    return {{"None", -1}, {"Guest", 0}, {"Facebook", 1}, {"Apple", 2}, {"GooglePlay", 3}, {"Huawei", 4}};
}

bool HostItem::IsCurrentHost() const { return IConnectionStateService::Current().IsOnHost(*this); }

std::string HostItem::ToString() const {
    return Extensions::MiscExt::Fmt("{0}: [{1}] ({2}:{3})", Name, Id, Host, Port);
}

IConnectionStateService::~IConnectionStateService() = default;

IConnectionStateService& IConnectionStateService::Current() {
    // Resolved on each call, so a newly pushed container counts at once; throws NoActiveContainer
    // while none is pushed.
    return IOC::ActiveContainer::Resolve<IConnectionStateService>().Service();
}

void IConnectionStateService::Describe(engine::ClassBuilder<IConnectionStateService>& type) {
    type.With(IOC::ServiceAttribute().Null<NoConnection>());
}

}  // namespace KestrowLib
