#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "client/base/core/ioc/pair.h"
#include "client/base/core/ioc/service.h"

namespace KestrowLib::IOC {

/// What a service is registered under: the number of its interface and the qualifier, 0 without one.
using ServiceHashCode = Kestrow::SDK::Containers::Pair<std::int32_t, std::int32_t>;
using Qualifier = std::optional<std::int32_t>;

ServiceHashCode ResolveServiceHashCode(const engine::Type& service, Qualifier qualifier = {});
/// With the qualifier that the implementation declares.
ServiceHashCode ResolveServiceHashCode(const engine::Type& service, const engine::Type* implementation);

struct Registration {
    const engine::Type* service = nullptr;
    /// None only declares the service.
    const engine::Type* implementation = nullptr;
};

/// Registrations in the order in which their keys were first added. Fill it with a BucketBuilder.
class Bucket {
public:
    bool Contains(const ServiceHashCode& hashCode) const { return positions_.contains(hashCode); }
    /// False, and no change, for a key that is present when it has to be unique; else replaces in place.
    bool Add(const engine::Type& service, const engine::Type* implementation, bool unique);
    /// What stands under the key of these two; a registration of nothing when the key is free.
    Registration GetImplementations(const engine::Type& service, const engine::Type* implementation) const;

    auto begin() const { return registrations_.begin(); }
    auto end() const { return registrations_.end(); }

private:
    std::vector<Registration> registrations_;
    std::unordered_map<ServiceHashCode, std::size_t> positions_;
};

/// Collects a container's registrations:
///   BucketBuilder().Add<IDice, Dice>().Add<IBoard, ClassicBoard>().Create()
/// A registration that is not unique replaces the one under the same service and qualifier.
class BucketBuilder {
public:
    template <class Service, class Implementation>
    BucketBuilder& Add(bool unique = true) {
        static_assert(std::is_base_of_v<IService, Service>, "a service derives from IService");
        static_assert(std::is_base_of_v<Service, Implementation>, "the implementation derives from its service");
        return Add(engine::TypeOf<Service>(), engine::TypeOf<Implementation>(), unique);
    }
    BucketBuilder& Add(const engine::Type& service, const engine::Type& implementation, bool unique = true);

    const Bucket& Create() const { return bucket_; }

private:
    Bucket bucket_;
};

}  // namespace KestrowLib::IOC
