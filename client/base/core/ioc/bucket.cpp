#include "client/base/core/ioc/bucket.h"

#include "client/base/core/ioc/exceptions.h"

namespace KestrowLib::IOC {

ServiceHashCode ResolveServiceHashCode(const engine::Type& service, Qualifier qualifier) {
    return {service.Id(), qualifier.value_or(0)};
}

ServiceHashCode ResolveServiceHashCode(const engine::Type& service, const engine::Type* implementation) {
    const auto* declared = implementation ? implementation->FindAttribute<ServiceQualifierAttribute>() : nullptr;
    return {service.Id(), declared ? declared->QualifierHashCode : 0};
}

bool Bucket::Add(const engine::Type& service, const engine::Type* implementation, bool unique) {
    const auto [position, isNew] =
        positions_.try_emplace(ResolveServiceHashCode(service, implementation), registrations_.size());
    if (isNew)
        registrations_.push_back({&service, implementation});
    else if (unique)
        return false;
    else
        registrations_[position->second] = {&service, implementation};
    return true;
}

Registration Bucket::GetImplementations(const engine::Type& service, const engine::Type* implementation) const {
    const auto found = positions_.find(ResolveServiceHashCode(service, implementation));
    return found == positions_.end() ? Registration() : registrations_[found->second];
}

BucketBuilder& BucketBuilder::Add(const engine::Type& service, const engine::Type& implementation, bool unique) {
    if (!service.IsInterface() || !IsService(service)) throw Exceptions::NotAnInterface(service);
    if (implementation.IsInterface() || !implementation.IsAssignableTo(service))
        throw Exceptions::NotAServiceImplementation(service, implementation);
    if (!bucket_.Add(service, &implementation, unique))
        throw Exceptions::DuplicateServiceImplemenattion(
            service, implementation, *bucket_.GetImplementations(service, &implementation).implementation);
    return *this;
}

}  // namespace KestrowLib::IOC
