/*
 * Keeps the pushed containers in a list whose back is the newest and answers for Container(). Push
 * and Remove also keep the injectors in InjectionsContainer in step with it, and a container may
 * be removed from any position, not just the top.
 */
#include "client/core/ioc/active_container.h"

#include <algorithm>

#include "client/core/ioc/exceptions.h"
#include "client/core/ioc/injections_container.h"

namespace KestrowLib::IOC {
namespace {

std::vector<std::shared_ptr<DependencyContainer>>& Containers() {
    // Built at first use, so it is ready even for callers that run during static initialization.
    static std::vector<std::shared_ptr<DependencyContainer>> containers;
    return containers;
}

}  // namespace

DependencyContainer& ActiveContainer::Container() {
    if (!HasContainers()) throw IOC::Container::NoActiveContainer();
    return *Containers().back();
}

bool ActiveContainer::HasContainers() { return !Containers().empty(); }

void ActiveContainer::Push(std::shared_ptr<DependencyContainer> container) {
    // Goes first because it throws for an injector that is already there; this list is then still
    // unchanged.
    Injection::InjectionsContainer::Push(container->injector_);
    Containers().push_back(std::move(container));
}

bool ActiveContainer::Remove(const DependencyContainer& container) {
    auto& containers = Containers();
    const auto found = std::find_if(containers.begin(), containers.end(),
                                    [&](const auto& pushed) { return pushed.get() == &container; });
    if (found == containers.end()) return false;
    // The list may hold the last reference, and both the argument and the injector used below
    // would die with the erase.
    const std::shared_ptr<DependencyContainer> removed = *found;
    // Erased before its services end, so code that runs while they are ended no longer gets this
    // container from Container().
    containers.erase(found);
    Injection::InjectionsContainer::Remove(*removed->injector_);
    return true;
}

}  // namespace KestrowLib::IOC
