#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "client/base/core/ioc/bucket.h"
#include "client/base/core/ioc/service_bridge.h"
#include "engine/base/delegate.h"

namespace KestrowLib::IOC {

/// Registrations, the services made for them and their bridges. One instance serves each service and qualifier. The
/// containers on ActiveContainer answer one another's requests, the newest first. A failure raises one of the errors in
/// exceptions.h and changes nothing that was complete. Always held by a shared_ptr.
class Injector : public std::enable_shared_from_this<Injector> {
public:
    /// Gets each service that was made here, once, before its own injection points are filled.
    using ServiceCallback = engine::Delegate<void(const std::shared_ptr<engine::Tracked>&)>;

    /// For whoever replaces a service while the program runs, and for those that must then ask for it again. Nothing
    /// here raises it.
    using OnServiceChangedDelegate = engine::Delegate<void(const engine::Type& service)>;
    OnServiceChangedDelegate OnServiceChanged;

    struct Options {
        /// Tests at once that every registration can be resolved.
        bool verify = false;
        /// Never looks into the containers that are pushed.
        bool isolated = true;
        ServiceCallback onServiceInstantiated;
    };
    static std::shared_ptr<Injector> Create(const Bucket& bucket, Options options);
    static std::shared_ptr<Injector> Create(const Bucket& bucket = {}) { return Create(bucket, Options()); }
    virtual ~Injector();
    Injector(const Injector&) = delete;

    // Registrations. A key can be used once; replacing is done in the bucket.
    void Inject(const Bucket& bucket);
    void Inject(const engine::Type& service, const engine::Type& implementation, Qualifier qualifier = {});
    template <class Service, class Implementation>
    void Inject(Qualifier qualifier = {});
    /// A complete object: its injection points are left alone and no scope disposes it.
    template <class Service, class Implementation>
    void Inject(std::shared_ptr<Implementation> instance, Qualifier qualifier = {});
    /// Declares a service, with its null implementation if it names one.
    void Register(const engine::Type& service);

    /// A lazy bridge makes its service on first use. Empty for a component service that is not asked for lazily.
    template <class Service>
    ServiceBridge<Service> Resolve(Qualifier qualifier = {}, bool isLazy = true);
    /// A component service of the caller's own; of any other service the one instance.
    template <class Service>
    std::shared_ptr<Service> ResolveComponent(Qualifier qualifier = {});

    struct Resolved {
        std::shared_ptr<BaseBridge> bridge;        ///< none for a component that was made at once
        std::shared_ptr<engine::Tracked> service;  ///< none for a lazy request
        std::shared_ptr<Injector> owner;           ///< the container that answered
        bool isUsersOwn = false;                   ///< made for this request alone: nobody else keeps it
    };
    Resolved Resolve(const engine::Type& service, Qualifier qualifier, bool isLazy);

    /// Fills the members that the object's class declares with ClassBuilder::Inject.
    void ResolveInjectionPoints(engine::Tracked& instance, const std::vector<const engine::Type*>& dependencies = {});
    /// An object of any class with its constructor arguments and injection points filled.
    std::shared_ptr<engine::Tracked> CreateInstance(const engine::Type& type);

    /// The implementation registered here under exactly this key, or none.
    const engine::Type* TryGetInjection(const ServiceHashCode& key) const;
    /// Every key of the service, whatever its qualifier.
    std::vector<ServiceHashCode> TryGetInjectionsForService(const engine::Type& service) const;
    /// Ends all services made here; the registrations stay.
    void Clear();
    /// Bridges handed out here that hold a service of the other container resolve again on their next use.
    void InvalidateBridges(const Injector& injector);

protected:
    Injector(const Bucket& bucket, Options options);

private:
    struct Made {
        std::shared_ptr<engine::Tracked> instance;
        int number = 0;  ///< in order of creation
        bool isAnnounced = false;
    };
    struct Entry {
        const engine::Type* implementation = nullptr;
        std::shared_ptr<BaseBridge> bridge;
        std::shared_ptr<Made> made;
    };
    struct Answer {
        const engine::Type* implementation;
        std::shared_ptr<Injector> owner;
    };

    void InjectInstance(const engine::Type& service, const engine::Type& implementation,
                        std::shared_ptr<engine::Tracked> instance, Qualifier qualifier);
    void Verify();

    Resolved Resolve(const engine::Type& service, const ServiceHashCode& key, bool isLazy);
    Answer FindImplementation(const engine::Type& service, const ServiceHashCode& key);
    Resolved ShareBridge(const engine::Type& service, const ServiceHashCode& key);
    Resolved MakeForUser(const engine::Type& service, const engine::Type& implementation, bool isLazy, Qualifier);
    Resolved MakeOnce(const engine::Type& service, const engine::Type& implementation, const ServiceHashCode& key);

    std::shared_ptr<engine::Tracked> Construct(const engine::Type& type);
    std::shared_ptr<void> ResolveArgument(const engine::Parameter& parameter, bool isLazy);
    std::shared_ptr<Made> Keep(const engine::Type& type, std::shared_ptr<engine::Tracked> instance);
    void Fill(const std::shared_ptr<Made>& made, const std::vector<const engine::Type*>& dependencies);
    void Forget(const std::shared_ptr<Made>& made);
    /// False for an object of ours that has been filled, or is being filled.
    bool AnnounceOnce(const engine::Tracked& instance, const engine::Type& type);
    BaseBridge& BridgeOf(const engine::Type& service, const ServiceHashCode& key);

    std::unordered_map<ServiceHashCode, Entry> entries_;
    std::vector<const engine::Type*> services_;                              ///< in order of registration
    std::unordered_map<const engine::Type*, std::shared_ptr<Made>> latest_;  ///< of each implementation
    std::vector<const engine::Type*> resolveTrace_;                          ///< services being made right now
    ServiceCallback onServiceInstantiated_;
    int lastNumber_ = 0;
    bool isIsolated_;
};

template <class Service, class Implementation>
void Injector::Inject(Qualifier qualifier) {
    Inject(engine::TypeOf<Service>(), engine::TypeOf<Implementation>(), qualifier);
}

template <class Service, class Implementation>
void Injector::Inject(std::shared_ptr<Implementation> instance, Qualifier qualifier) {
    InjectInstance(engine::TypeOf<Service>(), engine::TypeOf<Implementation>(), std::move(instance), qualifier);
}

template <class Service>
ServiceBridge<Service> Injector::Resolve(Qualifier qualifier, bool isLazy) {
    ServiceBridge<Service> bridge;
    bridge.Connect(nullptr, Resolve(engine::TypeOf<Service>(), qualifier, isLazy).bridge);
    return bridge;
}

template <class Service>
std::shared_ptr<Service> Injector::ResolveComponent(Qualifier qualifier) {
    return std::dynamic_pointer_cast<Service>(Resolve(engine::TypeOf<Service>(), qualifier, false).service);
}

}  // namespace KestrowLib::IOC
