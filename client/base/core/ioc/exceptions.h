/*
 * Gives the ways of misusing the container a type each below ContainerException, so that a caller
 * can catch one case or the whole family. The constructors mostly take the types concerned and
 * leave the wording to the implementation file.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/errors.h"

namespace engine {
// A declaration is enough, because this header uses Type by reference and pointer only.
class Type;
}

/// Misuse of the service container. Nearly all of it shows at start-up; NotInjected is also an answer at run time.
namespace KestrowLib::IOC::Exceptions {

using engine::Type;
using TypeList = std::vector<const Type*>;

// Inheriting the constructors lets the derived errors pass on a finished message.
struct ContainerException : engine::EngineException {
    using EngineException::EngineException;
};

// Raised when a registration comes after a service was made for its key. A kept null service
// counts too, so register before the first request that isn't lazy.
struct AlreadyResolved : ContainerException {
    explicit AlreadyResolved(const Type& serviceType);
};
struct CanNotSpawnNullTemplate : ContainerException {
    using ContainerException::ContainerException;
};
struct CircularDependency : ContainerException {
    /// The trace begins with the service entered last.
    CircularDependency(const Type& serviceType, const TypeList& typeTrace);
};
struct ConstructorInjectionEmpty : ContainerException {
    explicit ConstructorInjectionEmpty(const Type& type);
};
// One service lists the same type twice among its own dependencies; DuplicateService is about
// registering a service twice.
struct DuplicateDependency : ContainerException {
    explicit DuplicateDependency(const Type& duplicateType);
};
struct DuplicateService : ContainerException {
    explicit DuplicateService(const Type& duplicateType);
};
struct DuplicateServiceImplemenattion : ContainerException {
    DuplicateServiceImplemenattion(const Type& serviceType, const Type& serviceImplType, const Type& duplicateType);
};
struct InjectionAlreadyAdded : ContainerException {
    explicit InjectionAlreadyAdded(const std::string& injector);
};
struct InvalidInjectionPointParam : ContainerException {
    InvalidInjectionPointParam(const std::string& parameter, const Type& injectionPoint);
};
struct InvalidNullService : ContainerException {
    InvalidNullService(const Type& serviceType, const Type& nullServiceType);
};
// A component made at once comes without a bridge, so a constructor parameter that is a bridge
// would stay empty.
struct InvalidServiceBridgeWithNonLazyComponent : ContainerException {
    explicit InvalidServiceBridgeWithNonLazyComponent(const Type& type);
};
struct LazyInjectionIsMissingInjector : ContainerException {
    explicit LazyInjectionIsMissingInjector(const std::string& service);
};
struct MissingDependency : ContainerException {
    explicit MissingDependency(const Type& missingType);
};
struct MissingInjectionPoints : ContainerException {
    MissingInjectionPoints(const Type& serviceImplType, const TypeList& missingInjectionPoints);
};
struct NoActiveContainer : ContainerException {
    NoActiveContainer();
};
struct NotAServiceImplementation : ContainerException {
    NotAServiceImplementation(const Type& tService, const Type& tServiceImpl);
};
struct NotAnInterface : ContainerException {
    explicit NotAnInterface(const Type& serviceType);
};
struct NotAnInterfaceParam : ContainerException {
    NotAnInterfaceParam(const std::string& parameter, const Type& serviceType);
};
// Raised for an implementation and for a declared null service alike.
struct NotAssignable : ContainerException {
    NotAssignable(const Type& serviceType, const Type& serviceImplType);
};
// Passes through the injector unchanged, so MissingType may be a dependency deep below the service
// that the caller asked for.
struct NotInjected : ContainerException {
    NotInjected(const Type& serviceType, std::int32_t qualifier);
    /// The service that could not be resolved.
    const Type& MissingType;
};

}  // namespace KestrowLib::IOC::Exceptions
