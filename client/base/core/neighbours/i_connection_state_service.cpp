/*
 * Searches the game servers that GetAvailableHosts returns, and registers a null service that
 * leaves this list empty. HostItem asks the service through Current, which resolves it anew on
 * each call.
 */
#include "client/base/core/neighbours/i_connection_state_service.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"

namespace KestrowLib {
namespace {

class NoConnection : public IConnectionStateService {};

}  // namespace

std::vector<engine::EnumValue> EnumNames(LoginPlatform*) {
    return {{"None", -1}, {"Guest", 0}, {"Facebook", 1}, {"Apple", 2}, {"GooglePlay", 3}, {"Huawei", 4}};
}

bool HostItem::IsCurrentHost() const { return IConnectionStateService::Current().IsOnHost(*this); }

std::string HostItem::ToString() const {
    return Extensions::MiscExt::Fmt("{0}: [{1}] ({2}:{3})", Name, Id, Host, Port);
}

IConnectionStateService::~IConnectionStateService() = default;

IConnectionStateService& IConnectionStateService::Current() {
    return IOC::ActiveContainer::Resolve<IConnectionStateService>().Service();
}

// The first match wins if an id occurs twice.
std::optional<HostItem> IConnectionStateService::FindHostWithId(std::int32_t hostId) const {
    for (const HostItem& host : GetAvailableHosts())
        if (host.Id == hostId) return host;
    return std::nullopt;
}

// With hosts A, B and C, a player on B gets C, one on C gets A, and one on none of them A too. A
// single host gives none, even if the player isn't on it.
std::optional<HostItem> IConnectionStateService::GetNextAvailableHost() const {
    // Held in a local, as each call returns a new vector and the iterators below must belong to
    // the same one.
    const auto hosts = GetAvailableHosts();
    if (hosts.size() < 2) return std::nullopt;
    const auto current = std::find_if(hosts.begin(), hosts.end(), [this](const auto& host) { return IsOnHost(host); });
    const bool hasNext = current != hosts.end() && std::next(current) != hosts.end();
    return hasNext ? *std::next(current) : hosts.front();
}

void IConnectionStateService::Describe(engine::ClassBuilder<IConnectionStateService>& type) {
    type.With(IOC::ServiceAttribute().Null<NoConnection>());
}

}  // namespace KestrowLib
