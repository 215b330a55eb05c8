#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/types/type.h"

namespace Kestrow::SDK::Extensions::TypeExtensions {

/// The registered class with this name, none for an unknown one.
inline const engine::Type* AsType(std::string_view className) {
    return engine::TypeRegistry::Instance().Find(className);
}

/// Whether the object is a T; if strict, of exactly that class.
template <class T, class Object>
bool IsA(const Object& obj, bool strict = false) {
    if (strict) return typeid(obj) == typeid(T);
    if constexpr (std::is_base_of_v<T, Object>)
        return true;
    else
        return dynamic_cast<const T*>(&obj) != nullptr;
}

/// "Grid" for Grid<Card>.
inline std::string GetNameWithoutGenericArity(const engine::Type& t) { return t.Name().substr(0, t.Name().find('<')); }

}  // namespace Kestrow::SDK::Extensions::TypeExtensions
