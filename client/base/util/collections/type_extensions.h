#pragma once

#include <string>
#include <string_view>

#include "engine/types/type.h"

namespace Kestrow::SDK::Extensions::TypeExtensions {

/// The registered class with this name, none for an unknown one.
inline const engine::Type* AsType(std::string_view className) {
    return engine::TypeRegistry::Instance().Find(className);
}

/// "Grid" for Grid<Card>.
inline std::string GetNameWithoutGenericArity(const engine::Type& t) { return t.Name().substr(0, t.Name().find('<')); }

}  // namespace Kestrow::SDK::Extensions::TypeExtensions
