#pragma once

#include <memory>
#include <vector>

#include "client/core/ioc/bucket.h"

namespace KestrowLib::IOC {

class Injector;

namespace Injection {

/// The injectors of all pushed containers, through which a resolution made in any of them finds the newest
/// implementation. ActiveContainer keeps it.
class InjectionsContainer {
public:
    static void Push(std::shared_ptr<Injector> injector);
    /// Ends the services of the injector and makes all bridges to them resolve again.
    static void Remove(const Injector& injector);

    struct Found {
        const engine::Type* implementation = nullptr;
        std::shared_ptr<Injector> injector;
    };
    /// From the newest container that registers exactly this key; empty when none does.
    static Found TryGetInjection(const ServiceHashCode& key);
    /// To be called when a registered injector got further registrations.
    static void InvalidateCache();
    /// The newest, or none.
    static std::shared_ptr<Injector> Newest();
};

}  // namespace Injection
}  // namespace KestrowLib::IOC
