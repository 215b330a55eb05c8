#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "client/base/util/text/string_extensions.h"

namespace KestrowLib::Settings {

/// The first record of this name in any case of letters; none for an empty name.
template <class T>
const T* FindByName(const std::vector<T>& records, const std::string& name, std::string T::*member = &T::Name) {
    if (name.empty()) return nullptr;
    const auto found = std::ranges::find_if(records, [&](const T& record) {
        return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(record.*member, name);
    });
    return found == records.end() ? nullptr : &*found;
}

}  // namespace KestrowLib::Settings
