/*
 * Finds which pushed injector implements a service key, asking the newest first, and remembers the
 * answers. The list of injectors and the remembered answers share one static registry. Any change
 * to the registrations must clear the answers, or an older implementation would go on hiding a
 * newer one.
 */
#include "client/core/ioc/injections_container.h"

#include <algorithm>

#include "client/core/ioc/exceptions.h"
#include "client/core/ioc/injector.h"

namespace KestrowLib::IOC::Injection {
namespace {

struct Registry {
    std::vector<std::shared_ptr<Injector>> injectors;
    // Holds hits only. Each entry shares ownership of its injector, so a stale one would also keep
    // a removed injector alive.
    std::unordered_map<ServiceHashCode, InjectionsContainer::Found> answers;
};

Registry& State() {
    static Registry registry;
    return registry;
}

auto Position(const Injector& injector) {
    auto& injectors = State().injectors;
    return std::find_if(injectors.begin(), injectors.end(),
                        [&](const std::shared_ptr<Injector>& pushed) { return pushed.get() == &injector; });
}

}  // namespace

void InjectionsContainer::Push(std::shared_ptr<Injector> injector) {
    // Checked before anything changes, so a second push of the same injector leaves the list and
    // the answers as they were.
    if (Position(*injector) != State().injectors.end()) throw Exceptions::InjectionAlreadyAdded("The container");
    State().injectors.push_back(std::move(injector));
    // If the root answered for a key and this injector registers it too, the remembered answer
    // would still name the root.
    InvalidateCache();
}

void InjectionsContainer::Remove(const Injector& injector) {
    const auto position = Position(injector);
    if (position == State().injectors.end()) return;
    // Keeps the injector alive past the erase, since it is still needed for the bridges and for
    // Clear.
    const std::shared_ptr<Injector> removed = *position;
    State().injectors.erase(position);
    // Has to come before the bridges are invalidated, so that a new resolution can't find the
    // removed injector among the answers.
    InvalidateCache();
    // A copy, so that the loop stays valid if invalidating a bridge leads to another push or
    // removal.
    const auto remaining = State().injectors;
    for (auto other = remaining.rbegin(); other != remaining.rend(); ++other) (*other)->InvalidateBridges(*removed);
    // Comes last, once the other injectors have been told to let go of their bridges to these
    // services.
    removed->Clear();
}

InjectionsContainer::Found InjectionsContainer::TryGetInjection(const ServiceHashCode& key) {
    Registry& registry = State();
    if (const auto known = registry.answers.find(key); known != registry.answers.end()) return known->second;
    for (auto injector = registry.injectors.rbegin(); injector != registry.injectors.rend(); ++injector)
        if (const engine::Type* implementation = (*injector)->TryGetInjection(key))
            return registry.answers[key] = {implementation, *injector};
    // A miss is not remembered, so the same key is searched for again in every injector next time.
    return {};
}

void InjectionsContainer::InvalidateCache() { State().answers.clear(); }

std::shared_ptr<Injector> InjectionsContainer::Newest() {
    return State().injectors.empty() ? nullptr : State().injectors.back();
}

}  // namespace KestrowLib::IOC::Injection
