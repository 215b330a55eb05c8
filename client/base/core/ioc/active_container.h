#pragma once

#include <memory>
#include <optional>

#include "client/base/core/ioc/dependency_container.h"
#include "engine/math/vec.h"

namespace engine {
class SceneObject;
}

namespace KestrowLib::IOC {

/// The containers that answer right now: the root for the whole run, above it one for each match or other scope. The
/// newest is asked first; a service that it doesn't register comes from those below. What needs a container throws
/// NoActiveContainer while there is none.
class ActiveContainer {
public:
    /// ActiveContainer::Resolve<ISignalBus>()->Publish(…)
    template <class Service>
    static ServiceBridge<Service> Resolve(Qualifier qualifier = {}, bool isLazy = true) {
        return Container().Resolve<Service>(qualifier, isLazy);
    }
    /// A component service of the caller's own.
    template <class Service>
    static std::shared_ptr<Service> ResolveComponent(Qualifier qualifier = {}) {
        return Container().ResolveComponent<Service>(qualifier);
    }

    /// For objects that no container made: fills the members declared with ClassBuilder::Inject.
    template <class T>
    static T& ResolveInjectionPoints(T& instance) {
        engine::TypeOf<T>();
        Container().ResolveInjectionPoints(instance);
        return instance;
    }
    /// An object of any class with its constructor arguments and injection points filled.
    template <class T>
    static std::shared_ptr<T> CreateInstance() {
        return std::dynamic_pointer_cast<T>(CreateInstance(engine::TypeOf<T>()));
    }
    static std::shared_ptr<engine::Tracked> CreateInstance(const engine::Type& type) {
        return Container().CreateInstance(type);
    }
    /// A copy of a template or of another object, with the scale of the original below any parent. It wakes before it
    /// gets its parent and place; its components that are ISpawnable then hear of it. `newPos` is relative to the
    /// parent unless `localPos` is false.
    static engine::SceneObject& Instantiate(engine::Ref<const engine::SceneObject> original,
                                            engine::SceneObject* parent = nullptr,
                                            std::optional<engine::Vec3> newPos = {}, bool localPos = true,
                                            bool worldPositionStays = true);

    /// Adds registrations to the newest container.
    static void Inject(const Bucket& bucket) { Container().Inject(bucket); }
    /// Adds a complete object as the service.
    template <class Service, class Implementation>
    static void Inject(std::shared_ptr<Implementation> instance) {
        Container().Inject<Service>(std::move(instance));
    }

    /// The newest.
    static DependencyContainer& Container();
    static bool HasContainers();
    static void Push(std::shared_ptr<DependencyContainer> container);
    /// Ends the container's services, wherever it stands; false when it was not pushed.
    static bool Remove(const DependencyContainer& container);
    /// At the end of the program or of a test, while everything that services use is still there.
    static void RemoveAll();

private:
    friend class Injector;

    /// The newest container that registers exactly this key, or none. Answers are remembered.
    static std::shared_ptr<Injector> FindOwner(const ServiceHashCode& key);
    static void ForgetAnswers();
    /// Whoever got a null form keeps it. When the real service is registered later, the log says so.
    static void OnNullAnswer(const engine::Type& service);
    static void OnRegistered(const engine::Type& service, const engine::Type& implementation);
};

}  // namespace KestrowLib::IOC
