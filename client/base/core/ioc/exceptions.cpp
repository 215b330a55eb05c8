/*
 * Turns the types involved in a container error into its message at the moment the error is
 * constructed. Each constructor here hands one finished string to ContainerException; the two that
 * report a list of types put it together with JoinFullNames. NotInjected alone also keeps a
 * reference to its type, for handlers that need more than text.
 */
#include "client/base/core/ioc/exceptions.h"

#include "engine/types/type.h"

namespace KestrowLib::IOC::Exceptions {
namespace {

// The separator goes in front of a name once there is text, so none leads or trails: A and B
// joined with " => " give "A => B". An empty list gives an empty string. The pointers must not be
// null.
std::string JoinFullNames(const TypeList& types, const std::string& separator) {
    std::string names;
    for (const Type* type : types) {
        if (!names.empty()) names += separator;
        names += type->FullName();
    }
    return names;
}

}  // namespace

AlreadyResolved::AlreadyResolved(const Type& serviceType)
    : ContainerException("Service '" + serviceType.FullName() + "' has already been resolved") {}

// The trace is printed in the order given. If A is being made and asks for B, which asks for A
// again, Injector::Resolve passes B, A and the text ends in 'B => A'. A service that declares
// itself as its dependency is reported with an empty list.
CircularDependency::CircularDependency(const Type& serviceType, const TypeList& typeTrace)
    : ContainerException("Circular dependency detected for '" + serviceType.FullName() + "' in dependency list '" +
                         JoinFullNames(typeTrace, " => ") + "'") {}

ConstructorInjectionEmpty::ConstructorInjectionEmpty(const Type& type)
    : ContainerException("Service '" + type.Name() +
                         "' has an empty ctor but is defined as an injection point, this is not allowed!") {}

DuplicateDependency::DuplicateDependency(const Type& duplicateType)
    : ContainerException("Duplicate dependency detected for Type: " + duplicateType.FullName()) {}

DuplicateService::DuplicateService(const Type& duplicateType)
    : ContainerException("Duplicate service detected for Type: " + duplicateType.FullName()) {}

// The last argument is the implementation that holds the key already, the second the one refused:
// B registered after A under one key reads "with type 'B'. Already using 'A'".
DuplicateServiceImplemenattion::DuplicateServiceImplemenattion(const Type& serviceType, const Type& serviceImplType,
                                                               const Type& duplicateType)
    : ContainerException("Duplicate service implementation detected for service '" + serviceType.FullName() +
                         "' with type '" + serviceImplType.FullName() + "'. Already using '" +
                         duplicateType.FullName() + "'. Consider using qualifiers.") {}

InjectionAlreadyAdded::InjectionAlreadyAdded(const std::string& injector)
    : ContainerException(injector + " is already present in the injections list") {}

// Injector::ResolveArgument passes the type of the parameter itself as the injection point, so the
// text names that type and not the class whose constructor is being prepared.
InvalidInjectionPointParam::InvalidInjectionPointParam(const std::string& parameter, const Type& injectionPoint)
    : ContainerException("Param '" + parameter + "' of '" + injectionPoint.Name() +
                         "' must be a ServiceBridge<Interface> where Interface has to be an IService") {}

InvalidNullService::InvalidNullService(const Type& serviceType, const Type& nullServiceType)
    : ContainerException("Null Service '" + nullServiceType.FullName() + "' is not of type '" + serviceType.FullName() +
                         "'") {}

InvalidServiceBridgeWithNonLazyComponent::InvalidServiceBridgeWithNonLazyComponent(const Type& type)
    : ContainerException(type.FullName() +
                         " implements IComponent and is trying to get resolved as non-lazy. To do this you must "
                         "resolve it into its type directly and not into a ServiceBridge") {}

LazyInjectionIsMissingInjector::LazyInjectionIsMissingInjector(const std::string& service)
    : ContainerException("Service '" + service + "' can not be loaded because no container was found") {}

MissingDependency::MissingDependency(const Type& missingType)
    : ContainerException("Failed to verify dependency map because Type '" + missingType.FullName() +
                         "' is not registered") {}

// The missing services appear in the order in which the service declares its dependencies, since
// the injector only strikes out those that it found.
MissingInjectionPoints::MissingInjectionPoints(const Type& serviceImplType, const TypeList& missingInjectionPoints)
    : ContainerException(
          "Missing InjectionPoints detected for '" + serviceImplType.FullName() +
          "', declare injection points for the following services: " + JoinFullNames(missingInjectionPoints, ", ")) {}

NoActiveContainer::NoActiveContainer() : ContainerException("There is no active container") {}

// Both parameters are plain Types, so swapped arguments would compile unnoticed. The service comes
// first, although the text begins with the implementation; NotAssignable has the same order.
NotAServiceImplementation::NotAServiceImplementation(const Type& tService, const Type& tServiceImpl)
    : ContainerException("Type '" + tServiceImpl.FullName() + "' is not an implementation of an '" +
                         tService.FullName() + "'") {}

NotAnInterface::NotAnInterface(const Type& serviceType)
    : ContainerException("Can not register a service that is not an interface of IService: " + serviceType.FullName()) {
}

NotAnInterfaceParam::NotAnInterfaceParam(const std::string& parameter, const Type& serviceType)
    : ContainerException(
          "Param '" + parameter +
          "', can not register a service that is not an interface of IService: " + serviceType.FullName()) {}

NotAssignable::NotAssignable(const Type& serviceType, const Type& serviceImplType)
    : ContainerException("Service implementation '" + serviceImplType.FullName() + "' is not of type '" +
                         serviceType.FullName() + "'") {}

// MissingType is bound to the caller's object and not copied, so the Type must live at least as
// long as the error is handled. The number behind the colon is the argument as passed.
NotInjected::NotInjected(const Type& serviceType, std::int32_t qualifier)
    : ContainerException("No service implementation has been injected for service '" + serviceType.FullName() + ":" +
                         std::to_string(qualifier) + "' and the service does not provide a NullService."),
      MissingType(serviceType) {}

}  // namespace KestrowLib::IOC::Exceptions
