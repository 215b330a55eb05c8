#pragma once

#include <memory>

#include "client/core/ioc/dependency_container.h"

namespace KestrowLib::IOC {

/// The containers that answer right now: the root for the whole run, above it one for each match or other scope. The
/// newest is asked first; a service that it doesn't register comes from those below. Everything but Push, Remove and
/// HasContainers throws NoActiveContainer while there is none.
class ActiveContainer {
public:
    /// The newest.
    static DependencyContainer& Container();
    static bool HasContainers();
    static void Push(std::shared_ptr<DependencyContainer> container);
    /// Ends the container's services; false when it was not pushed.
    static bool Remove(const DependencyContainer& container);

    /// ActiveContainer::Resolve<ISignalBus>()->Publish(…)
    template <class Service>
    static ServiceBridge<Service> Resolve(Qualifier qualifier = {}, bool isLazy = true) {
        return Container().Injector().Resolve<Service>(qualifier, isLazy);
    }
    template <class Service>
    static std::shared_ptr<Service> ResolveComponent(Qualifier qualifier = {}) {
        return Container().Injector().ResolveComponent<Service>(qualifier);
    }

    /// Adds registrations to the newest container.
    static void Inject(const Bucket& bucket) { Container().Injector().Inject(bucket); }
    /// Adds a complete object as the service.
    template <class Service, class Implementation>
    static void Inject(std::shared_ptr<Implementation> instance) {
        Container().Injector().Inject<Service>(std::move(instance));
    }

    /// For objects that no container made: fills the members declared with ClassBuilder::Inject.
    template <class T>
    static T& ResolveInjectionPoints(T& instance) {
        engine::TypeOf<T>();
        Container().Injector().ResolveInjectionPoints(instance);
        return instance;
    }
    /// An object of any class with its constructor arguments and injection points filled.
    template <class T>
    static std::shared_ptr<T> CreateInstance() {
        return std::dynamic_pointer_cast<T>(CreateInstance(engine::TypeOf<T>()));
    }
    static std::shared_ptr<engine::Tracked> CreateInstance(const engine::Type& type) {
        return Container().Injector().CreateInstance(type);
    }
};

}  // namespace KestrowLib::IOC
