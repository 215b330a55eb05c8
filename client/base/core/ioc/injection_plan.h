#pragma once

#include <vector>

#include "client/base/core/ioc/bucket.h"

namespace KestrowLib::IOC::Injection {

/// One member of a class that the container fills.
struct InjectionPoint {
    const engine::Member* member;
    const engine::Type* service;
    Qualifier qualifier;
    bool isLazy;
    /// Holds the service itself, as wrappers may, instead of a bridge or a component of its own.
    bool isPlainService;

    /// `value` is a bridge or a service. Throws when the member can't hold it.
    void Assign(engine::Tracked& instance, const std::shared_ptr<engine::Tracked>& value) const;
};

/// The injection points of a class and its bases, those of one service together. Worked out once for each class.
const std::vector<InjectionPoint>& InjectionPointsOf(const engine::Type& type);

/// The first constructor declared as injection point, or none.
const engine::Constructor* InjectionConstructorOf(const engine::Type& type);

/// A variable of a reference type (a bridge, a shared pointer) that holds the object.
std::shared_ptr<void> MakeReference(const engine::Type& type, const std::shared_ptr<engine::Tracked>& value);

}  // namespace KestrowLib::IOC::Injection
