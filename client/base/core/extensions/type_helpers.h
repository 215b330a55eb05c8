#pragma once

#include <vector>

#include "engine/types/type.h"

namespace Kestrow::SDK::Reflect::TypeHelpers {

/// The class itself, then its base, and so on up to the one without a base.
inline std::vector<const engine::Type*> GetInheritanceHierarchy(const engine::Type& type) {
    std::vector<const engine::Type*> hierarchy;
    for (const engine::Type* level = &type; level; level = level->Base()) hierarchy.push_back(level);
    return hierarchy;
}

}  // namespace Kestrow::SDK::Reflect::TypeHelpers
